import { share } from '@/platform/share';
import { textOf } from '@/utils/serverValues';

export const buildHomeOrderShareMessage = (link: string, storeName?: string | null): string =>
  [
    `Order food from ${textOf(storeName) || 'our restaurant'} — from your phone, from home!`,
    '',
    'Open this link, browse the menu, and place your order:',
    link,
    '',
    'Counter pickup · Takeaway · Dine-in',
    'Powered by TAVOLEX',
  ].join('\n');

/** Opens the share sheet. False when there is no link, or when the user shared it with nobody. */
export async function shareHomeOrderLink(
  link: string | null | undefined,
  storeName?: string | null,
): Promise<boolean> {
  const address = textOf(link);
  if (!address) return false;
  const message = buildHomeOrderShareMessage(address, storeName);
  return (await share.text({ title: 'Order from home', message })) !== 'dismissed';
}

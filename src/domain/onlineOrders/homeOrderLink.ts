import { share } from '@/platform/share';

export const buildHomeOrderShareMessage = (link: string, storeName: string): string =>
  [
    `Order food from ${storeName.trim() || 'our restaurant'} — from your phone, from home!`,
    '',
    'Open this link, browse the menu, and place your order:',
    link.trim(),
    '',
    'Counter pickup · Takeaway · Dine-in',
    'Powered by TAVOLEX',
  ].join('\n');

/** Opens the share sheet. False when there is no link, or when the user shared it with nobody. */
export async function shareHomeOrderLink(link: string, storeName: string): Promise<boolean> {
  if (!link.trim()) return false;
  const message = buildHomeOrderShareMessage(link, storeName);
  return (await share.text({ title: 'Order from home', message })) !== 'dismissed';
}

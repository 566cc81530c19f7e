import { dialogs } from '@/platform/dialogs';
import { formatSupportPhonesDisplay, SUPPORT_HERO_LINES, type SupportPhoneLine } from './contacts';

/** All numbers in one text, which breaks between two of them and not within one. */
export const supportNumbers = (): string =>
  formatSupportPhonesDisplay(SUPPORT_HERO_LINES).replace(/(\d) (?=\d)/g, '$1\u00a0');

/** Asks which line it shall be; the only one is chosen at once. Undefined when the user cancels. */
export async function chooseSupportLine(
  title: string,
  cancel: string,
): Promise<SupportPhoneLine | undefined> {
  if (SUPPORT_HERO_LINES.length === 1) return SUPPORT_HERO_LINES[0];
  const chosen = await dialogs.choose(title, supportNumbers(), [
    ...SUPPORT_HERO_LINES.map(({ display }) => ({ text: display })),
    { text: cancel, style: 'cancel' },
  ]);
  return SUPPORT_HERO_LINES[chosen];
}

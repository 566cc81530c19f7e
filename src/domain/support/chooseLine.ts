import { dialogs } from '@/platform/dialogs';
import { formatSupportPhonesDisplay, SUPPORT_HERO_LINES, type SupportPhoneLine } from './contacts';

/** All numbers in one text, which breaks between two of them and not within one. */
export const supportNumbers = (lines: readonly SupportPhoneLine[]): string =>
  formatSupportPhonesDisplay(lines).replace(/(\d) (?=\d)/g, '$1\u00a0');

/** Asks which line it shall be; the only one is chosen at once. Undefined when the user cancels. */
export async function chooseSupportLine(
  title: string,
  cancel: string,
  lines: readonly SupportPhoneLine[] = SUPPORT_HERO_LINES,
): Promise<SupportPhoneLine | undefined> {
  if (lines.length === 1) return lines[0];
  const chosen = await dialogs.choose(title, supportNumbers(lines), [
    ...lines.map(({ display }) => ({ text: display })),
    { text: cancel, style: 'cancel' },
  ]);
  return lines[chosen];
}

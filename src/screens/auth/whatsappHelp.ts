import {
  formatSupportPhonesDisplay,
  SUPPORT_HERO_LINES,
  type SupportPhoneLine,
} from '@/domain/support/contacts';
import { whatsappChatLink } from '@/domain/support/whatsappChat';
import type { TranslationTable } from '@/i18n';
import { dialogs } from '@/platform/dialogs';
import { links } from '@/platform/links';

const GREETING = 'Hi Tavolex team, I need help with my account.';

/** Opens a chat with the support team; with several lines the user chooses one. */
export async function openWhatsAppHelp(
  t: TranslationTable,
  lines: readonly SupportPhoneLine[] = SUPPORT_HERO_LINES,
): Promise<void> {
  const [onlyLine] = lines.length === 1 ? lines : [await chooseLine(t, lines)];
  if (!onlyLine) return;
  try {
    await links.open(whatsappChatLink(onlyLine.e164, GREETING));
  } catch {
    await dialogs.alert(t.helpErrorTitle, t.helpCallNotSupported, [{ text: t.ok }]);
  }
}

async function chooseLine(t: TranslationTable, lines: readonly SupportPhoneLine[]) {
  // A line breaks between two numbers, not within one.
  const numbers = formatSupportPhonesDisplay(lines).replace(/(\d) (?=\d)/g, '$1\u00a0');
  const chosen = await dialogs.choose(t.helpWhatsappHero, numbers, [
    ...lines.map(({ display }) => ({ text: display })),
    { text: t.cancel, style: 'cancel' as const },
  ]);
  return lines[chosen];
}

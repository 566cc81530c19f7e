import { chooseSupportLine } from '@/domain/support/chooseLine';
import { whatsappChatLink } from '@/domain/support/whatsApp';
import type { TranslationTable } from '@/i18n';
import { dialogs } from '@/platform/dialogs';
import { links } from '@/platform/links';

const GREETING = 'Hi Tavolex team, I need help with my account.';

/** Opens a chat with the support team; with several lines the user chooses one. */
export async function openWhatsAppHelp(t: TranslationTable): Promise<void> {
  const line = await chooseSupportLine(t.helpWhatsappHero, t.cancel);
  if (!line) return;
  try {
    await links.open(whatsappChatLink(line.e164, GREETING));
  } catch {
    await dialogs.alert(t.helpErrorTitle, t.helpCallNotSupported, [{ text: t.ok }]);
  }
}

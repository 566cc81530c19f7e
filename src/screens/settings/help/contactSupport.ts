/*
 * Reaches support through the phone, WhatsApp or mail app, and shows an alert when the app can't
 * be opened. The exported functions start the haptic without waiting for it, then wait for the
 * opener's answer. A falsy answer leads to `tellFailure`, whose alert is awaited too.
 */
import { showToastDone } from '@/domain/notifications/toastStore';
import { SUPPORT_EMAIL } from '@/domain/support/contacts';
import { openLink, openWhatsAppWithMessage } from '@/domain/support/whatsApp';
import { currentTexts } from '@/i18n/currentTexts';
import { dialogs } from '@/platform/dialogs';
import { triggerHaptic } from '@/platform/triggerHaptic';

function tellFailure(text: string): Promise<void> {
  const t = currentTexts();
  return dialogs.alert(t.helpErrorTitle, text, [{ text: t.ok }]);
}

/** `e164` is the number in digits, with its country code. */
export async function callSupport(e164: string): Promise<void> {
  void triggerHaptic('medium');
  if (await openLink(`tel:+${e164}`)) showToastDone({ title: 'Opening phone…' });
  else await tellFailure(currentTexts().helpCallNotSupported);
}

export async function writeToSupport(e164: string, department?: string): Promise<void> {
  void triggerHaptic('medium');
  const { whatsappPrefill, helpWhatsAppNotSupported } = currentTexts();
  const about = department ? `Hi! I need help with ${department} — ` : '';
  if (!(await openWhatsAppWithMessage(e164, `${about}${whatsappPrefill}`))) {
    await tellFailure(helpWhatsAppNotSupported);
  }
}

export async function emailSupport(): Promise<void> {
  void triggerHaptic('light');
  const subject = encodeURIComponent('Tavolex POS support');
  if (!(await openLink(`mailto:${SUPPORT_EMAIL}?subject=${subject}`))) {
    await tellFailure('No email app found on this device.');
  }
}

import { useNotificationPreferencesStore } from '@/domain/notifications/notificationPreferencesStore';
import { usePrinterPrefsStore } from '@/domain/printers/printerPrefsStore';
import type { AppLanguage } from '@/i18n/translations';
import { useAuthStore } from '@/server/session/authStore';
import { forgetAfter } from '@/server/session/lifetimes';
import { isKitchenStaffUser } from '@/server/session/roles';
import type { AuthUser } from '@/server/session/user';

/** What the owner has set for this cook. The device's switches begin with it. */
export function applyKitchenSettings({ printerAutoPrint, voiceNotification }: AuthUser): void {
  const { setKitchenAutoPrint, setKitchenVoiceNotification } = usePrinterPrefsStore.getState();
  setKitchenAutoPrint(printerAutoPrint !== false);
  setKitchenVoiceNotification(voiceNotification !== false);
}

/**
 * Turns the spoken announcements on or off, also those of the background worker. `language`: the app's, for a device whose
 * voice somebody has switched off.
 */
export function setKitchenVoice(isOn: boolean, language: AppLanguage): void {
  usePrinterPrefsStore.getState().setKitchenVoiceNotification(isOn);
  useNotificationPreferencesStore.getState().setOwnVoice(isOn, language);
}

/** What a cook chose for herself ends with her session: the next cashier on a shared tablet must hear the guests' orders. */
export function endVoiceWithCook(): void {
  const { endOwnVoice } = useNotificationPreferencesStore.getState();
  forgetAfter('session', endOwnVoice);
  // A session may also have ended while the app was closed.
  useAuthStore.subscribe(({ user }) => {
    if (user && !isKitchenStaffUser(user)) endOwnVoice();
  });
}

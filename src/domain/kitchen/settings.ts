import { useNotificationPreferencesStore } from '@/domain/notifications/notificationPreferencesStore';
import { usePrinterPrefsStore } from '@/domain/printers/printerPrefsStore';
import { syncNativeQrKotConfig } from '@/domain/printing/nativeQrKotConfig';
import type { AuthUser } from '@/server/session/user';

/** What the owner has set for this cook. The device's switches begin with it. */
export function applyKitchenSettings({ printerAutoPrint, voiceNotification }: AuthUser): void {
  const { setKitchenAutoPrint, setKitchenVoiceNotification } = usePrinterPrefsStore.getState();
  setKitchenAutoPrint(printerAutoPrint !== false);
  setKitchenVoiceNotification(voiceNotification !== false);
}

/** Turns the spoken announcements on or off, also those of the background worker. */
export function setKitchenVoice(isOn: boolean): void {
  usePrinterPrefsStore.getState().setKitchenVoiceNotification(isOn);
  useNotificationPreferencesStore.getState().setQrVoiceAnnouncements(isOn);
  void syncNativeQrKotConfig();
}

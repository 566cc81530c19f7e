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

/**
 * Turns the spoken announcements on or off, also those of the background worker. A cook has no other switch to end a mute that
 * somebody else has left on the device.
 */
export function setKitchenVoice(isOn: boolean): void {
  usePrinterPrefsStore.getState().setKitchenVoiceNotification(isOn);
  const { mode, setMode, unmuteAll, setQrVoiceAnnouncements } = useNotificationPreferencesStore.getState();
  setQrVoiceAnnouncements(isOn);
  if (isOn) unmuteAll();
  if (isOn && mode === 'silent') setMode('important');
  void syncNativeQrKotConfig();
}

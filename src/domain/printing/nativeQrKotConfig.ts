import {
  nativeFeedbackMutedPayload,
  onWorkerPreferencesChange,
  useNotificationPreferencesStore,
} from '@/domain/notifications/notificationPreferencesStore';
import { isNativeAvailable, PrinterBridge } from '@/domain/printers/bridge';
import { paperWidthChars, resolveKitchenAddress } from '@/domain/printers/choice';
import { printerConnection } from '@/domain/printers/connection';
import { usePrinterPrefsStore } from '@/domain/printers/printerPrefsStore';
import type { QrKotNativeConfig } from '@/domain/printers/types';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { getNativeDeviceId } from '@/platform/deviceId';
import { getApiBaseURL } from '@/server/http/baseUrl';
import { AuthSessionManager } from '@/server/session/AuthSessionManager';
import { isKotPrintingOn } from './tickets/deviceRules';

function nativeConfig(deviceId: string): QrKotNativeConfig {
  // First, for it clears a timed mute that has run out.
  const qrVoiceMuted = nativeFeedbackMutedPayload();
  const preferences = useNotificationPreferencesStore.getState();
  // When the device is silent for another reason too, the end of the timed mute must not end that silence.
  const hasEnd = preferences.mode !== 'silent' && !preferences.qrVoiceMuted;
  const isSignedIn = AuthSessionManager.isAuthenticated();
  return {
    apiBaseUrl: getApiBaseURL(),
    accessToken: (isSignedIn && AuthSessionManager.getAccessToken()) || '',
    sessionGeneration: isSignedIn ? AuthSessionManager.getGeneration() : 0,
    sessionId: (isSignedIn && AuthSessionManager.getSessionId()) || '',
    printerAddress: resolveKitchenAddress() ?? '',
    paperWidth: paperWidthChars(),
    enabled: isSignedIn && isKotPrintingOn(),
    qrVoiceMuted,
    muteUntil: (hasEnd && preferences.muteUntil) || 0,
    soundAlerts: preferences.soundAlerts,
    vibrationsEnabled: preferences.vibrations,
    qrVoiceAnnouncements:
      preferences.mode !== 'silent' &&
      preferences.voiceLanguage !== 'off' &&
      preferences.qrVoiceAnnouncements,
    repeatQrVoiceOnce: preferences.repeatQrAnnouncementOnce,
    deviceId,
  };
}

/** Whether the device has told who is signed in. Until then the worker goes on with what the app told it last. */
const isSessionKnown = () => AuthSessionManager.isReady() && AuthSessionManager.getState() !== 'FAILED';

/** Tells the background worker whether to print at this moment, and how to alert. Never fails. */
export async function syncNativeQrKotConfig(): Promise<void> {
  if (!isNativeAvailable() || !isSessionKnown()) return;
  const deviceId = await getNativeDeviceId().catch(() => '');
  await PrinterBridge.saveQrKotNativeConfig(nativeConfig(deviceId));
}

/** While the app is in front, the background worker stays silent. */
export async function setNativeAppForeground(isInFront: boolean): Promise<void> {
  await PrinterBridge.setAppForeground(isInFront);
}

/** Keeps the worker's copy up to date with the settings. The session's changes come through the start-up slots. */
export function followWorkerSettings(): void {
  const send = () => void syncNativeQrKotConfig();
  onWorkerPreferencesChange(send);
  usePosSettingsStore.subscribe((now, before) => {
    if (now.kotEnabled !== before.kotEnabled || now.paperSize !== before.paperSize) send();
  });
  let address = resolveKitchenAddress();
  const sendNewAddress = () => {
    if (resolveKitchenAddress() === address) return;
    address = resolveKitchenAddress();
    send();
  };
  usePrinterPrefsStore.subscribe(sendNewAddress);
  printerConnection.subscribe(sendNewAddress);
}

import { canVibrateForNotification } from '@/domain/notifications/notificationPreferencesStore';
import { haptics } from '@/platform/haptics';
import { dailyOnce } from './dailyOnce';

const VIBRATION_MS = [0, 200, 80, 160, 80, 200];

const alerted = dailyOnce('tavolex-guest-qr-alert-dedupe-v1');

/**
 * Vibrates for something that a guest has sent, once for each key; without a key every time. False when it was held back:
 * while vibration is off nothing is remembered, so that the key can alert later.
 */
export async function playGuestQrIncomingAlert({ dedupeKey }: { dedupeKey?: string } = {}): Promise<boolean> {
  if (!canVibrateForNotification()) return false;
  const key = dedupeKey?.trim();
  if (key && !(await alerted.claim(key))) return false;
  haptics.notify('warning');
  haptics.vibrate(VIBRATION_MS);
  return true;
}

/** Whether the key has alerted within the last 24 hours. */
export async function hasGuestQrAlertFired(key: string): Promise<boolean> {
  await alerted.load();
  return alerted.isClaimed(key.trim());
}

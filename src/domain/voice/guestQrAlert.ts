import { canVibrateForNotification } from '@/domain/notifications/notificationPreferencesStore';
import { haptics } from '@/platform/haptics';
import { dailyOnce } from './dailyOnce';

const VIBRATION_MS = [0, 200, 80, 160, 80, 200];

const alerted = dailyOnce('tavolex-guest-qr-alert-dedupe-v1');

/** A new order is told under its id when it arrives, and under that of its ticket once somebody has accepted it. */
const subjectOf = (key: string): string => key.trim().replace(/^order:|^qr-kot:(?=.*:NEW$)|:NEW$/g, '');

/**
 * Vibrates for something that a guest has sent, once for each key; without a key every time. False when it was held back:
 * while vibration is off nothing is remembered, so that the key can alert later.
 */
export async function playGuestQrIncomingAlert({ dedupeKey }: { dedupeKey?: string } = {}): Promise<boolean> {
  if (!canVibrateForNotification()) return false;
  const key = subjectOf(dedupeKey ?? '');
  if (key && !(await alerted.claim(key))) return false;
  haptics.notify('warning');
  haptics.vibrate(VIBRATION_MS);
  return true;
}

/** Whether the key has alerted within the last 24 hours. */
export async function hasGuestQrAlertFired(key: string): Promise<boolean> {
  await alerted.load();
  return alerted.isClaimed(subjectOf(key));
}

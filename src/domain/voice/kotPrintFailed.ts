/*
 * Tells staff by vibration and by voice that a kitchen ticket failed to print, each as far as the
 * preferences allow, and shares one time across calls to space out unforced warnings.
 */
import {
  canPlayVoiceAnnouncement,
  canVibrateForNotification,
} from '@/domain/notifications/notificationPreferencesStore';
import { haptics } from '@/platform/haptics';
import { msSince } from '@/utils/msSince';
import { speak, spokenLanguage } from './speaking';

const VIBRATION_MS = [0, 300, 120, 300, 120, 300];
const SHORTEST_GAP_MS = 12_000;

const WARNINGS = {
  hi: 'के ओ टी प्रिंट नहीं हुआ। कृपया किचन प्रिंटर जांचें।',
  en: 'K O T print failed. Please check the kitchen printer.',
};

let lastAt = Number.NEGATIVE_INFINITY;

/** Warns that a kitchen ticket did not print; at most every 12 s unless somebody waits for the ticket (`force`). */
export async function announceKotPrintFailed({ force = false }: { force?: boolean } = {}): Promise<void> {
  if (!force && msSince(lastAt) < SHORTEST_GAP_MS) return;
  // Set before the preferences are asked, so a forced or muted warning starts the 12 s as well: an
  // unforced one 5 s later is dropped.
  lastAt = Date.now();
  if (canVibrateForNotification()) {
    haptics.notify('error');
    haptics.vibrate(VIBRATION_MS);
  }
  const language = spokenLanguage();
  if (language && canPlayVoiceAnnouncement()) speak(WARNINGS[language], language);
}

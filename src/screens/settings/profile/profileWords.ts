/*
 * Shortens a name to initials and a business date to a label, with a fallback text where either is
 * absent.
 */
import { isYmd } from '@/utils/calendar';
import { firstLetters } from '@/utils/firstLetters';
import { formatDate } from '@/utils/timeFormatter';

export function getInitials(name?: string, email?: string): string {
  const text = (name || email || '').trim();
  const words = text.split(/\s+/);
  const letters =
    words.length > 1 ? words.slice(0, 2).map((word) => firstLetters(word, 1)) : [firstLetters(text, 2)];
  return letters.join('').toUpperCase() || '?';
}

/** "17 Dec" for the date of a business day. */
export function shiftDateLabel(ymd: string | null): string {
  if (!ymd) return 'No active shift';
  if (!isYmd(ymd)) return ymd;
  // Built from parts in local time: parsing the text itself would mean midnight UTC, which is
  // still the 16th west of Greenwich for 2026-12-17.
  const [year = 0, month = 1, day = 1] = ymd.split('-').map(Number);
  return formatDate(new Date(year, month - 1, day), 'en-IN', { day: 'numeric', month: 'short' });
}

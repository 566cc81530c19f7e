/*
 * Sorts stock movements into calendar days of India, for a history with headings and for today's
 * totals. Both functions rely on `movement.day`, which `readMovement` has made with the same key
 * function and time zone as `dayOf`, so the keys can be compared as text. `now` comes from the
 * caller, which lets tests fix the time.
 */
import { formatDate, getCalendarDayKey } from '@/utils/timeFormatter';
import type { StockTransaction } from './readMovement';

const DAY_MS = 86_400_000;
const dayOf = (ms: number) => getCalendarDayKey(new Date(ms), 'Asia/Kolkata');

export interface MovementDay {
  /** "2027-03-05"; '' for movements without a time. */
  key: string;
  label: string;
  items: StockTransaction[];
}

function dayLabel(day: string, now: number): string {
  if (!day) return 'Earlier';
  if (day === dayOf(now)) return 'Today';
  // Going back 24 hours always lands on the day before, since India has no daylight saving time.
  if (day === dayOf(now - DAY_MS)) return 'Yesterday';
  // Noon in UTC, formatted in UTC: the date can't slip to a neighbouring day on any device.
  const noon = new Date(`${day}T12:00:00Z`);
  return formatDate(noon, 'en-IN', { timeZone: 'UTC', weekday: 'short', day: 'numeric', month: 'short' });
}

export function groupTransactionsByDay(movements: readonly StockTransaction[], now: number): MovementDay[] {
  const days = new Map<string, StockTransaction[]>();
  for (const movement of movements) {
    const items = days.get(movement.day);
    if (items) items.push(movement);
    else days.set(movement.day, [movement]);
  }
  // Newest day first; '' is smaller than any date and comes last. Map keys are unique, so no tie
  // arises. Within a day the given order stays.
  return [...days]
    .sort(([one], [other]) => (one < other ? 1 : -1))
    .map(([key, items]) => ({ key, label: dayLabel(key, now), items }));
}

export interface TodayTotals {
  added: number;
  consumed: number;
  net: number;
}

/** What came in and went out today, among the given movements. */
export function computeTodayTimeline(movements: readonly StockTransaction[], now: number): TodayTotals {
  const today = dayOf(now);
  let [added, consumed] = [0, 0];
  for (const { day, change } of movements) {
    if (day !== today) continue;
    if (change < 0) consumed -= change;
    else added += change;
  }
  return { added: toGram(added), consumed: toGram(consumed), net: toGram(added - consumed) };
}

/**
 * Three decimals, a gram where the unit is kilograms. Adding 0 turns −0 into 0.
 */
const toGram = (amount: number) => Math.round(amount * 1000) / 1000 + 0;

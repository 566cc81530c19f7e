import { serverNow } from '@/server/session/serverClock';
import { localYmd } from '@/utils/calendar';
import { formatDate } from '@/utils/timeFormatter';

/*
 * When a pre-order must be ready, on a 12-hour clock in quarter hours. It is the server's clock that tells which day is today:
 * a tablet may be dated a day ahead.
 */

export interface DayOption {
  /** "2026-03-05". */
  key: string;
  label: string;
  /** Midnight, when the day begins. */
  date: Date;
}

export interface ScheduleChoice {
  /** '' while no day is chosen. */
  dayKey: string;
  /** 1 to 12. */
  hour: number;
  minute: number;
  period: 'AM' | 'PM';
}

export const SCHEDULE_HOURS = [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12] as const;
export const SCHEDULE_MINUTES = [0, 15, 30, 45] as const;
export const SCHEDULE_PERIODS = ['AM', 'PM'] as const;

const AHEAD_MS = 30 * 60_000;
const SOONEST_MS = 60_000;

/** Today and the days that follow. */
export function buildDayOptions(count = 14, now = new Date(serverNow())): DayOption[] {
  return Array.from({ length: count }, (_, i) => {
    const date = new Date(now.getFullYear(), now.getMonth(), now.getDate() + i);
    const label =
      ['Today', 'Tomorrow'][i] ??
      formatDate(date, 'en-IN', { weekday: 'short', day: 'numeric', month: 'short' });
    return { key: localYmd(date), label, date };
  });
}

/** The quarter hour to begin with: that of the present value, else one in half an hour. Null for a value that is no time. */
export function presetSchedule(
  valueIso: string | null | undefined,
  now = new Date(serverNow()),
): ScheduleChoice | null {
  const start = valueIso ? new Date(valueIso) : new Date(now.getTime() + AHEAD_MS);
  if (Number.isNaN(start.getTime())) return null;
  const hours = start.getHours();
  return {
    dayKey: localYmd(start),
    hour: hours % 12 || 12,
    minute: Math.floor(start.getMinutes() / 15) * 15,
    period: hours >= 12 ? 'PM' : 'AM',
  };
}

/** Null while the day isn't among the options. */
export function chosenTime(options: readonly DayOption[], choice: ScheduleChoice): Date | null {
  const day = options.find(({ key }) => key === choice.dayKey)?.date;
  if (!day) return null;
  const hours = (choice.hour % 12) + (choice.period === 'PM' ? 12 : 0);
  return new Date(day.getFullYear(), day.getMonth(), day.getDate(), hours, choice.minute);
}

/** What the choice means for the order: never a time that has passed. */
export const confirmedTimeIso = (time: Date, now = new Date(serverNow())): string =>
  (time < now ? new Date(now.getTime() + SOONEST_MS) : time).toISOString();

/** "Thu, 5 Mar, 5:30 pm" */
export const formatSchedule = (time: Date): string =>
  formatDate(time, 'en-IN', {
    weekday: 'short',
    day: 'numeric',
    month: 'short',
    hour: 'numeric',
    minute: '2-digit',
  });

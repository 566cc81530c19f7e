import { serverNow } from '@/server/session/serverClock';
import { addDaysYmd, isYmd, localYmd } from '@/utils/calendar';
import { formatDate } from '@/utils/timeFormatter';

/** The server dates orders and bills, and a tablet's own clock may show another day. */
export const dateNow = (): Date => new Date(serverNow());

/**
 * A day or moment as the server and the forms write it. Null for what somebody typed otherwise: "05/03/2026" may be in
 * March or in May.
 */
export function readDay(text: string): Date | null {
  if (!/^\d{4}-\d\d-\d\d(T|$)/.test(text) || (text.length === 10 && !isYmd(text))) return null;
  const date = new Date(text.length === 10 ? `${text}T00:00:00` : text);
  return Number.isNaN(date.getTime()) ? null : date;
}

const DAY = { day: 'numeric', month: 'short' } as const;
const written = (text: string, options: Intl.DateTimeFormatOptions) => {
  const date = readDay(text);
  return date && formatDate(date, 'en-IN', options);
};

/** "5 Mar 2026"; "—" without a date. */
export const formatPoDate = (text: string): string => written(text, { ...DAY, year: 'numeric' }) ?? '—';

/** "Today", "5 Mar". */
export function formatPoDateShort(text: string): string {
  const date = readDay(text);
  return date && isSameDay(date, dateNow()) ? 'Today' : (written(text, DAY) ?? '—');
}

/** "5 Mar 2026, 02:05 pm". */
export const formatPoTime = (text: string): string =>
  written(text, { ...DAY, year: 'numeric', hour: '2-digit', minute: '2-digit' }) ?? '—';

/** The date of a bill. One that `readDay` can't read stays as it was typed. */
export const formatTypedDate = (text: string): string =>
  readDay(text) ? formatPoDate(text) : text.trim() || '—';

export const isSameDay = (date: Date, reference: Date): boolean => localYmd(date) === localYmd(reference);

/** Today and the six days before it; later dates pass too. */
export const isWithinWeek = (date: Date, reference: Date): boolean =>
  localYmd(date) >= addDaysYmd(localYmd(reference), -6);

/** The restaurants' zone, Asia/Kolkata: no summer time, so a fixed offset is exact. */
const offsetMs = 5.5 * 60 * 60 * 1000;

export const minuteMs = 60 * 1000;
export const hourMs = 60 * minuteMs;
export const dayMs = 24 * hourMs;

export const isoTime = (atMs: number): string => new Date(atMs).toISOString();

/** Compares two ISO texts, earlier first. `localeCompare` would cost 15 ms when it is first used. */
export const compareTimes = (one: string, other: string): number => (one < other ? -1 : Number(one > other));

/** The calendar date in the restaurants' zone, "YYYY-MM-DD". */
export const localDate = (at: number | string): string =>
  isoTime(new Date(at).getTime() + offsetMs).slice(0, 10);

export const localHour = (atMs: number): number => new Date(atMs + offsetMs).getUTCHours();

/** The moment at which a calendar date, or a time "HH:MM" of it, begins in the restaurants' zone. */
export const localMoment = (date: string, time = '00:00'): number =>
  Date.parse(`${date}T${time}:00.000Z`) - offsetMs;

export const addDays = (date: string, days: number): string =>
  isoTime(Date.parse(`${date}T00:00:00.000Z`) + days * dayMs).slice(0, 10);

/** Whether the calendar has this date: "2026-02-31" isn't one. */
export function isCalendarDate(text: string): boolean {
  const atMs = /^\d{4}-\d{2}-\d{2}$/.test(text) ? Date.parse(`${text}T00:00:00.000Z`) : Number.NaN;
  return !Number.isNaN(atMs) && isoTime(atMs).startsWith(text);
}

/** A time as clients send it, ISO text or milliseconds; undefined when it is neither. */
export function readTime(value: unknown): number | undefined {
  const text = typeof value === 'number' ? value : String(value ?? '').trim();
  if (text === '') return undefined;
  const atMs = Number.isFinite(Number(text)) ? Number(text) : Date.parse(String(text));
  // Beyond this a Date can't hold it.
  return Math.abs(atMs) <= 8.64e15 ? atMs : undefined;
}

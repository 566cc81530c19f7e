const SECOND = 1_000;
const MINUTE = 60 * SECOND;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;
const WEEK = 7 * DAY;
const MONTH = 30 * DAY;
const YEAR = 365 * DAY;

const LOCALE = 'en-IN';
/** Where the restaurants are. A tablet can be set to any other zone. */
export const TIME_ZONE = 'Asia/Kolkata';

/** The words of the default language; `timeWords` of the texts has those of the others. */
export const englishTimeWords = {
  justNow: 'Just now',
  today: 'Today',
  yesterday: 'Yesterday',
  tomorrow: 'Tomorrow',
  ago: 'ago',
  left: 'left',
  in: 'In',
  startsIn: 'Starts in',
  sec: 'sec',
  secs: 'secs',
  min: 'min',
  mins: 'mins',
  hr: 'hr',
  hrs: 'hrs',
  day: 'day',
  days: 'days',
  week: 'week',
  weeks: 'weeks',
  month: 'month',
  months: 'months',
  year: 'year',
  years: 'years',
  compact: { sec: 's', min: 'm', hr: 'h', day: 'd', week: 'w', month: 'mo', year: 'y' },
};

export type TimeFormatterStrings = typeof englishTimeWords;

/** An instant, milliseconds since the epoch, or a date text as the server sends it. */
export type TimeValue = Date | number | string | null | undefined;

export function parseTimestamp(value: TimeValue): Date | null {
  if (value === null || value === undefined || value === '') return null;
  const date = value instanceof Date || typeof value === 'number' ? new Date(value) : new Date(String(value));
  return Number.isNaN(date.getTime()) ? null : date;
}

// ------------------------------------------------------------------------------------------------- calendar and clock

/** Building a formatter takes milliseconds on a phone, using one microseconds. */
const formatters = new Map<string, Intl.DateTimeFormat>();

function formatterOf(locale: string | undefined, options: Intl.DateTimeFormatOptions): Intl.DateTimeFormat {
  const key = `${locale}:${JSON.stringify(options)}`;
  let formatter = formatters.get(key);
  if (!formatter) {
    formatter = new Intl.DateTimeFormat(locale, options);
    formatters.set(key, formatter);
  }
  return formatter;
}

/** The one place where dates become text. Without a time zone in the options it is the device's. */
export const formatDate = (date: Date, locale: string | undefined, options: Intl.DateTimeFormatOptions) =>
  // Engines write a plain, a no-break or a narrow no-break space before "am" and "pm".
  formatterOf(locale, options)
    .format(date)
    .replace(/[\u00a0\u202f]/g, ' ');

/** "2025-05-15", put together here: no locale writes it so on every device. */
export function getCalendarDayKey(instant: Date, timeZone: string): string {
  const options = { timeZone, year: 'numeric', month: '2-digit', day: '2-digit' } as const;
  const parts = formatterOf('en-US', options).formatToParts(instant);
  const part = (type: string) => parts.find((one) => one.type === type)?.value;
  return `${part('year')}-${part('month')}-${part('day')}`;
}

type CalendarRelation = 'same' | 'yesterday' | 'tomorrow' | 'other';

export function getCalendarRelation(date: Date, now: Date, timeZone: string): CalendarRelation {
  const day = getCalendarDayKey(date, timeZone);
  const dayAt = (offsetMs: number) => getCalendarDayKey(new Date(now.getTime() + offsetMs), timeZone);
  if (day === dayAt(0)) return 'same';
  if (day === dayAt(-DAY)) return 'yesterday';
  return day === dayAt(DAY) ? 'tomorrow' : 'other';
}

interface ClockOptions {
  locale?: string;
  timezone?: string;
  hour12?: boolean;
}

/** The time of day, such as "2:05 pm". */
export function formatTimeOnly(value: TimeValue, options: ClockOptions = {}): string {
  const { locale = LOCALE, timezone = TIME_ZONE, hour12 = true } = options;
  const date = parseTimestamp(value);
  if (!date) return '';
  // "hour12: false" alone writes midnight as 24:00 in some locales.
  const clock = hour12 ? { hour12 } : { hourCycle: 'h23' as const };
  return formatDate(date, locale, { timeZone: timezone, hour: 'numeric', minute: '2-digit', ...clock });
}

/** The time of day as the device's owner writes it, in the device's time zone. */
export function formatDeviceTime(value: TimeValue): string {
  const date = parseTimestamp(value);
  return date ? formatDate(date, undefined, { hour: 'numeric', minute: '2-digit' }) : '';
}

interface AbsoluteOptions extends ClockOptions {
  strings?: TimeFormatterStrings;
  now?: Date | number;
  includeTime?: boolean;
}

/** "Today", "Yesterday", "Tomorrow", or a date such as "5 Mar 2025". */
export function formatAbsolute(value: TimeValue, options: AbsoluteOptions = {}): string {
  const {
    locale = LOCALE,
    timezone = TIME_ZONE,
    strings = englishTimeWords,
    now = Date.now(),
    includeTime = false,
  } = options;
  const date = parseTimestamp(value);
  if (!date) return '';
  const relation = getCalendarRelation(date, new Date(now), timezone);
  const day =
    relation === 'other'
      ? formatDate(date, locale, { timeZone: timezone, day: 'numeric', month: 'short', year: 'numeric' })
      : strings[relation === 'same' ? 'today' : relation];
  return includeTime ? `${day}, ${formatTimeOnly(date, options)}` : day;
}

// ------------------------------------------------------------------------------------------------------------- spans

export function breakdownElapsed(ms: number) {
  const whole = (unit: number) => Math.floor(ms / unit);
  return {
    totalSeconds: whole(SECOND),
    totalMinutes: whole(MINUTE),
    totalHours: whole(HOUR),
    totalDays: whole(DAY),
    totalWeeks: whole(WEEK),
    totalMonths: whole(MONTH),
    totalYears: whole(YEAR),
    seconds: whole(SECOND) % 60,
    minutes: whole(MINUTE) % 60,
    hours: whole(HOUR) % 24,
    months: whole(MONTH) % 12,
  };
}

export const pluralize = (count: number, singular: string, plural: string) =>
  count === 1 ? singular : plural;

type Unit = keyof TimeFormatterStrings['compact'];
type Mode = 'full' | 'compact';

function unitLabel(
  count: number,
  unit: Unit,
  strings: TimeFormatterStrings,
  mode: Mode,
  singularHour = false,
) {
  if (mode === 'compact') return `${count}${strings.compact[unit]}`;
  const invariable = unit === 'sec' || unit === 'min' || (unit === 'hr' && singularHour);
  return `${count} ${invariable ? strings[unit] : pluralize(count, strings[unit], strings[`${unit}s`])}`;
}

interface DurationOptions {
  strings?: TimeFormatterStrings;
  maxUnits?: number;
  /** Adds "left". */
  suffix?: boolean;
}

/** The largest whole unit and the next one: "2 hr 5 min". */
export function formatDuration(ms: number, options: DurationOptions = {}): string {
  const { strings = englishTimeWords, maxUnits = 2, suffix = false } = options;
  if (!Number.isFinite(ms) || ms < 0) return '';
  const parts = largestUnits(ms)
    .filter(([count], index) => index === 0 || count > 0)
    .slice(0, maxUnits)
    .map(([count, unit]) => unitLabel(count, unit, strings, 'full', true));
  return [...parts, ...(suffix ? [strings.left] : [])].join(' ');
}

function largestUnits(ms: number): [count: number, unit: Unit][] {
  const span = breakdownElapsed(ms);
  if (span.totalYears)
    return [
      [span.totalYears, 'year'],
      [span.months, 'month'],
    ];
  if (span.totalMonths)
    return [
      [span.totalMonths, 'month'],
      [span.totalDays % 30, 'day'],
    ];
  if (span.totalDays)
    return [
      [span.totalDays, 'day'],
      [span.hours, 'hr'],
    ];
  if (span.totalHours)
    return [
      [span.totalHours, 'hr'],
      [span.minutes, 'min'],
    ];
  if (span.totalMinutes)
    return [
      [span.totalMinutes, 'min'],
      [span.seconds, 'sec'],
    ];
  return [[Math.max(1, span.totalSeconds), 'sec']];
}

/** The time that is left: "5 min 30 sec left"; empty once it has run out. */
export const formatCountdown = (ms: number, options: DurationOptions = {}) =>
  ms > 0 ? formatDuration(ms, { ...options, suffix: true }) : '';

/** How long ago, in up to two units. */
export function formatElapsedSince(
  value: TimeValue,
  {
    now = Date.now(),
    strings = englishTimeWords,
  }: { now?: Date | number; strings?: TimeFormatterStrings } = {},
): string {
  const date = parseTimestamp(value);
  if (!date) return '';
  const elapsedMs = Number(now) - date.getTime();
  return elapsedMs <= 5 * SECOND ? strings.justNow : formatDuration(elapsedMs, { strings });
}

/** Like a stopwatch: "01:05", "1:02:03". */
export function formatClockDuration(ms: number): string {
  if (!Number.isFinite(ms) || ms < 0) return '00:00';
  const { totalHours, minutes, seconds } = breakdownElapsed(ms);
  const twoDigits = (value: number) => String(value).padStart(2, '0');
  const clock = `${twoDigits(minutes)}:${twoDigits(seconds)}`;
  return totalHours > 0 ? `${totalHours}:${clock}` : clock;
}

// ------------------------------------------------------------------------------------------------------ relative times

interface RelativeOptions {
  strings?: TimeFormatterStrings;
  now?: Date | number;
  mode?: Mode;
  includeAgo?: boolean;
  timezone?: string;
  locale?: string;
}

/** "5 min ago", "Yesterday", "In 3 days". The calendar is only looked at from 24 hours on. */
export function formatRelative(value: TimeValue, options: RelativeOptions = {}): string {
  const {
    strings = englishTimeWords,
    now = Date.now(),
    mode = 'full',
    includeAgo = true,
    timezone = TIME_ZONE,
  } = options;
  const date = parseTimestamp(value);
  if (!date) return '';
  const elapsedMs = Number(now) - date.getTime();
  const ahead = elapsedMs < 0;
  const span = breakdownElapsed(Math.abs(elapsedMs));
  if (span.totalSeconds <= 5) return strings.justNow;

  const label = (count: number, unit: Unit, before = strings.in) => {
    const text = unitLabel(count, unit, strings, mode);
    if (ahead) return `${before} ${text}`;
    return includeAgo ? `${text} ${strings.ago}` : text;
  };
  const soon = mode === 'full' ? strings.startsIn : strings.in;
  if (span.totalMinutes === 0) return label(span.totalSeconds, 'sec', soon);
  if (span.totalHours === 0) return label(span.totalMinutes, 'min', soon);
  if (span.totalDays === 0) return label(span.totalHours, 'hr', soon);
  if (span.totalDays < 7) {
    const nextDay = ahead ? 'tomorrow' : 'yesterday';
    const isNextDay =
      span.totalDays === 1 || (timezone && getCalendarRelation(date, new Date(now), timezone) === nextDay);
    return isNextDay ? strings[nextDay] : label(span.totalDays, 'day');
  }
  if (span.totalMonths === 0) return label(span.totalWeeks, 'week');
  if (span.totalYears === 0) return label(span.totalMonths, 'month');
  return label(span.totalYears, 'year');
}

/**
 * The same for what has happened: at the earliest "Just now". A screen's time can be a minute old, and what it has just read
 * newer.
 */
export function formatAgo(value: TimeValue, now: Date | number = Date.now()): string {
  const newestMs = Math.max(Number(now), parseTimestamp(value)?.getTime() ?? 0);
  return formatRelative(value, { now: newestMs });
}

/** "5m ago". */
export const formatCompact = (value: TimeValue, options: Omit<RelativeOptions, 'mode'> = {}) =>
  formatRelative(value, { ...options, mode: 'compact' });

/** How often a relative label of this instant can change, so that a screen redraws it no more often. */
export function getRelativeUpdateInterval(value: TimeValue, now: Date | number = Date.now()): number {
  const date = parseTimestamp(value);
  if (!date) return MINUTE;
  const distanceMs = Math.abs(Number(now) - date.getTime());
  if (distanceMs < MINUTE) return 5 * SECOND;
  if (distanceMs < HOUR) return 30 * SECOND;
  if (distanceMs < DAY) return MINUTE;
  return distanceMs < WEEK ? 5 * MINUTE : HOUR;
}

const MAX_CACHED = 500;
const cache = new Map<string, string>();

/** `formatRelative` for labels that are drawn often: the text changes once per update interval at most. */
export function formatRelativeCached(value: TimeValue, options: RelativeOptions = {}): string {
  const date = parseTimestamp(value);
  if (!date) return '';
  const {
    now = Date.now(),
    mode = 'full',
    locale = LOCALE,
    strings = englishTimeWords,
    includeAgo = true,
    timezone,
  } = options;
  const bucket = Math.floor(Number(now) / getRelativeUpdateInterval(date, now));
  // Everything that the text depends on, or a Hindi label would come back in English.
  const key = [date.getTime(), mode, bucket, locale, strings.justNow, includeAgo, timezone].join(':');
  const known = cache.get(key);
  if (known !== undefined) return known;

  const text = formatRelative(date, { ...options, now });
  const [oldest] = cache.keys();
  if (cache.size >= MAX_CACHED && oldest !== undefined) cache.delete(oldest);
  cache.set(key, text);
  return text;
}

export const clearTimeFormatterCache = () => cache.clear();

export const TimeFormatter = {
  formatRelative,
  formatDuration,
  formatAbsolute,
  formatCountdown,
  formatCompact,
  formatElapsedSince,
  formatClockDuration,
  formatTimeOnly,
  formatRelativeCached,
  getRelativeUpdateInterval,
  parseTimestamp,
  clearTimeFormatterCache,
};

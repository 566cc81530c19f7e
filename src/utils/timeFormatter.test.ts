/*
 * Checks the wording of ages, spans, countdowns and dates in English and Hindi. Nearly every call
 * gets a fixed `now`, so results do not depend on when the tests run. Dates are checked under
 * several device time zones, and the cached labels last, starting from an emptied cache.
 */
import { runInThisContext } from 'node:vm';
import { timeWords } from '@/i18n/timeWords';
import {
  clearTimeFormatterCache,
  formatAbsolute,
  formatAgo,
  formatClockDuration,
  formatCompact,
  formatCountdown,
  formatDeviceTime,
  formatDuration,
  formatElapsedSince,
  formatRelative,
  formatRelativeCached,
  formatTimeOnly,
  getRelativeUpdateInterval,
  parseTimestamp,
} from './timeFormatter';

const SEC = 1_000;
const MIN = 60 * SEC;
const HOUR = 60 * MIN;
const DAY = 24 * HOUR;

/** 5 March 2025, 14:05 in India. */
const now = Date.parse('2025-03-05T08:35:00Z');
const hindi = timeWords.hi;

// Positive ages lie in the past, negative ones ahead. "Yesterday" means 24 to 48 hours ago here,
// not the calendar day: 23 hours before 14:05 is the day before, yet reads "23 hrs ago". Months
// count 30 days, so 364 days make 12 months and the year comes later.
test.each([
  [3 * SEC, 'Just now', 'Just now', 'अभी'],
  [5_999, 'Just now', 'Just now', 'अभी'],
  [6 * SEC, '6 sec ago', '6s ago', '6 सेकंड पहले'],
  [MIN - 1, '59 sec ago', '59s ago', '59 सेकंड पहले'],
  [MIN, '1 min ago', '1m ago', '1 मिनट पहले'],
  [70 * MIN, '1 hr ago', '1h ago', '1 घंटा पहले'],
  [3 * HOUR, '3 hrs ago', '3h ago', '3 घंटे पहले'],
  [23 * HOUR, '23 hrs ago', '23h ago', '23 घंटे पहले'],
  [DAY, 'Yesterday', 'Yesterday', 'कल'],
  [2 * DAY - 1, 'Yesterday', 'Yesterday', 'कल'],
  [3 * DAY, '3 days ago', '3d ago', '3 दिन पहले'],
  [10 * DAY, '1 week ago', '1w ago', '1 सप्ताह पहले'],
  [29 * DAY, '4 weeks ago', '4w ago', '4 सप्ताह पहले'],
  [30 * DAY, '1 month ago', '1mo ago', '1 महीना पहले'],
  [364 * DAY, '12 months ago', '12mo ago', '12 महीने पहले'],
  [400 * DAY, '1 year ago', '1y ago', '1 साल पहले'],
  [-3 * SEC, 'Just now', 'Just now', 'अभी'],
  [-42 * SEC, 'Starts in 42 sec', 'In 42s', 'शुरू होगा 42 सेकंड'],
  [-30 * HOUR, 'Tomorrow', 'Tomorrow', 'कल'],
  [-3 * DAY, 'In 3 days', 'In 3d', 'में 3 दिन'],
])('an age of %d ms reads "%s", "%s", "%s"', (age, full, compact, inHindi) => {
  const value = now - age;
  expect(formatRelative(value, { now })).toBe(full);
  expect(formatCompact(value, { now })).toBe(compact);
  expect(formatRelative(value, { now, strings: hindi })).toBe(inHindi);
});

test('what has happened never lies ahead', () => {
  const ages = [-42 * SEC, 6 * SEC, undefined];
  // The `&&` hands undefined on as it is, which gives an empty text; a moment 42 seconds ahead
  // reads as just now.
  expect(ages.map((age) => formatAgo(age && now - age, now))).toEqual(['Just now', '6 sec ago', '']);
});

// At most two units are shown and the rest is dropped: 400 days are a year of 365, a month of 30
// and 5 days that go unsaid. Zero still reads as one second, while a negative span gives no text.
test.each([
  [0, '1 sec', '1 सेकंड'],
  [60 * SEC, '1 min', '1 मिनट'],
  [5 * MIN + 30 * SEC, '5 min 30 sec', '5 मिनट 30 सेकंड'],
  [3 * HOUR, '3 hr', '3 घंटा'],
  [29 * HOUR, '1 day 5 hr', '1 दिन 5 घंटा'],
  [40 * DAY, '1 month 10 days', '1 महीना 10 दिन'],
  [400 * DAY, '1 year 1 month', '1 साल 1 महीना'],
  [730 * DAY, '2 years', '2 साल'],
  [-1, '', ''],
  [Number.NaN, '', ''],
])('a span of %d ms reads "%s", "%s"', (ms, english, inHindi) => {
  expect(formatDuration(ms)).toBe(english);
  expect(formatDuration(ms, { strings: hindi })).toBe(inHindi);
});

test('countdowns, elapsed times and stopwatches', () => {
  expect(formatDuration(2 * HOUR + 5 * MIN, { maxUnits: 1 })).toBe('2 hr');
  expect(formatCountdown(5 * MIN + 30 * SEC)).toBe('5 min 30 sec left');
  expect(formatCountdown(0)).toBe('');
  expect(formatElapsedSince(now - 5 * SEC, { now })).toBe('Just now');
  // One millisecond past five seconds ends "Just now" here, whereas formatRelative keeps it up to
  // 5,999 ms.
  expect(formatElapsedSince(now - 5_001, { now })).toBe('5 sec');
  // Hours appear only when there are any and do not wrap into days; a negative span stands at
  // zero.
  expect([65 * SEC, HOUR + 123 * SEC, 100 * HOUR, -5].map(formatClockDuration)).toEqual([
    '01:05',
    '1:02:03',
    '100:00:00',
    '00:00',
  ]);
});

// The offsets have the sign of getTimezoneOffset, which is negative east of Greenwich: India, 5
// hours 30 minutes ahead, gives -330.
describe.each([
  ['Asia/Kolkata', -330],
  ['America/Los_Angeles', 480],
  ['Pacific/Kiritimati', -840],
])('on a device in %s', (zone, offsetMinutes) => {
  // The tests' own `process` is a copy; only the real one moves the clock's time zone.
  const { env } = runInThisContext('process') as NodeJS.Process;
  // Read while the tests are being collected, before a hook has changed it.
  const homeZone = env.TZ;
  beforeAll(() => {
    env.TZ = zone;
  });
  afterAll(() => {
    // Assigning undefined would store the text "undefined" as the zone, so a variable that was not
    // set has to be deleted.
    if (homeZone === undefined) delete env.TZ;
    else env.TZ = homeZone;
  });

  test('dates and clock times are those of the restaurant', () => {
    // Makes sure that the zone has really changed; otherwise the checks below would prove nothing
    // about other devices.
    expect(new Date(now).getTimezoneOffset()).toBe(offsetMinutes);
    const at = (text: string) => formatAbsolute(text, { now, includeTime: true });
    // 18:30 UTC is midnight in India, so this moment opens 5 March there, though in Los Angeles it
    // is still the morning of 4 March. A minute earlier belongs to yesterday.
    expect(at('2025-03-04T18:30:00Z')).toBe('Today, 12:00 am');
    expect(at('2025-03-04T18:29:00Z')).toBe('Yesterday, 11:59 pm');
    expect(at('2025-03-05T18:30:00Z')).toBe('Tomorrow, 12:00 am');
    expect(at('2025-02-26T08:35:00Z')).toBe('26 Feb 2025, 2:05 pm');
    expect(formatAbsolute(now, { now, strings: hindi })).toBe('आज');
    // With a 24-hour clock midnight reads 00:00, not 24:00.
    expect(formatTimeOnly('2025-03-04T18:30:00Z', { hour12: false })).toBe('00:00');
  });
});

test('what cannot be read gives no text', () => {
  for (const value of [null, undefined, '', 'soon', Number.POSITIVE_INFINITY, new Date(Number.NaN)]) {
    expect(parseTimestamp(value)).toBeNull();
    // Joined together, the three texts are empty only if each of them is.
    expect(formatRelative(value) + formatAbsolute(value) + formatTimeOnly(value)).toBe('');
    expect(formatDeviceTime(value)).toBe('');
    // A value without a readable time still gets an interval, one minute.
    expect(getRelativeUpdateInterval(value)).toBe(MIN);
  }
});

test('a cached label changes once per interval, and with everything it depends on', () => {
  clearTimeFormatterCache();
  // Rounded up to a full half minute, so that 5 seconds later is still the same interval and 30
  // seconds later is the next.
  const start = Math.ceil(now / (30 * SEC)) * 30 * SEC;
  // One second short of two minutes, so the true label changes almost at once.
  const value = start - 119 * SEC;
  expect(formatRelativeCached(value, { now: start })).toBe('1 min ago');
  // The age is now 124 seconds, which would read "2 min ago"; the label kept for this interval is
  // given instead.
  expect(formatRelativeCached(value, { now: start + 5 * SEC })).toBe('1 min ago');
  // Other strings have a label of their own, worked out afresh from the 124 seconds.
  expect(formatRelativeCached(value, { now: start + 5 * SEC, strings: hindi })).toBe('2 मिनट पहले');
  expect(formatRelativeCached(value, { now: start + 30 * SEC })).toBe('2 min ago');

  // Fills the cache with 500 other moments, so that the first label does not survive.
  for (let other = 1; other <= 500; other += 1) formatRelativeCached(value - other * DAY, { now: start });
  // The same question as before the filling now gives 2 minutes, which shows that the old label is
  // gone and was worked out again.
  expect(formatRelativeCached(value, { now: start + 5 * SEC })).toBe('2 min ago');
});

/*
 * Checks moving from day to day over the ends of months and years, the device's own date, and
 * which texts name a real day. An impossible day rolls on: 2026-02-30 becomes 2 March and no
 * longer equals its text.
 */
import { addDaysYmd, isYmd, localYmd } from './calendar';

test.each([
  ['2026-03-01', -1, '2026-02-28'],
  ['2025-12-31', 1, '2026-01-01'],
  ['2028-02-28', 1, '2028-02-29'],
  // A day of 23 hours where the clocks are changed.
  ['2026-03-29', 1, '2026-03-30'],
])('%s and %i days give %s', (day, days, result) => expect(addDaysYmd(day, days)).toBe(result));

test('the day is that of the device, also shortly after its midnight', () => {
  // Months count from 0 here, so 2 is March.
  expect(localYmd(new Date(2026, 2, 5, 0, 1))).toBe('2026-03-05');
});

test.each([
  ['2026-03-05', true],
  ['2028-02-29', true],
  ['2026-02-30', false],
  ['2026-13-01', false],
  ['2026-00-10', false],
  ['5.3.2026', false],
  ['2026-3-5', false],
  ['', false],
])('"%s" is a day: %p', (text, isDay) => expect(isYmd(text)).toBe(isDay));

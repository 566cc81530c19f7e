/*
 * Checks that serverNow follows the server's time while the tablet runs a day ahead, and still
 * does when its clock is corrected.
 */
import { tokenIssuedAt } from '@/testing/tokenIssuedAt';
import { learnServerTime, serverNow } from './serverClock';

const HOUR = 3_600_000;
const DAY = 24 * HOUR;

beforeAll(() => void jest.useFakeTimers());

test('a tablet that was a day ahead and is set right dates sales by the right day at once', () => {
  const nowMs = Date.parse('2027-01-02T20:00:00+05:30');
  jest.setSystemTime(nowMs + DAY);
  learnServerTime(tokenIssuedAt(nowMs));
  jest.setSystemTime(nowMs + DAY + HOUR);
  expect(serverNow()).toBe(nowMs + HOUR);
  // The clock falls by 24 h since the last reading, which takes the known lead from 24 h to 0.
  jest.setSystemTime(nowMs + HOUR);
  expect(serverNow()).toBe(nowMs + HOUR);
  jest.setSystemTime(nowMs + 2 * HOUR);
  expect(serverNow()).toBe(nowMs + 2 * HOUR);
});

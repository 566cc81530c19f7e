import type { PosOrder } from '@/domain/orders/types';
import { learnServerTime } from '@/server/session/serverClock';
import { tokenIssuedAt } from '@/testing/tokenIssuedAt';
import { isListedFor } from './listedHours';

const hoursAgo = (hours: number) => new Date(Date.now() - hours * 3_600_000).toISOString();
const unpaid: PosOrder = { _id: 'a', orderType: 'takeaway', status: 'confirmed', createdBy: 'u' };
const waiting: PosOrder = { _id: 'b', onlineOrder: true, status: 'pending', isPaid: true };

test.each<[string, PosOrder, number, boolean]>([
  ['an order of today', { isPaid: true, createdAt: hoursAgo(20) }, 24, true],
  ['a paid one of yesterday', { isPaid: true, createdAt: hoursAgo(30) }, 24, false],
  ['what nobody has paid', { ...unpaid, createdAt: hoursAgo(160) }, 24, true],
  ['the same, among fewer hours', { ...unpaid, createdAt: hoursAgo(30) }, 12, false],
  ['a regular who pays at the end of the month', { ...unpaid, createdAt: hoursAgo(31 * 24) }, 24, true],
  ['one who never pays', { ...unpaid, createdAt: hoursAgo(41 * 24) }, 24, false],
  ['a guest who never came', { ...unpaid, createdBy: null, createdAt: hoursAgo(170) }, 24, false],
  ['what was called off', { ...unpaid, status: 'cancelled', createdAt: hoursAgo(30) }, 24, false],
  ['a guest who has paid and waits', { ...waiting, createdAt: hoursAgo(30) }, 24, true],
  [
    'what was made ahead for today',
    { isPaid: true, createdAt: hoursAgo(90), scheduledAt: hoursAgo(2) },
    6,
    true,
  ],
])('%s', (_name, order, hours, isListed) => {
  expect(isListedFor(order, hours)).toBe(isListed);
});

test('the last hours are those of the server, also on a tablet that is dated a day ahead', () => {
  const order = { isPaid: true, createdAt: hoursAgo(24.1) };
  expect(isListedFor(order, 3)).toBe(false);
  learnServerTime(tokenIssuedAt(Date.now() - 24 * 3_600_000));
  expect(isListedFor(order, 3)).toBe(true);
});

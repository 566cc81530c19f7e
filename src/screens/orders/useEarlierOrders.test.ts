import type { OrdersTabBundle } from '@/domain/orders/types';
import { lacksEndedOrders, withEarlierOrders } from './useEarlierOrders';

test('a list tells that it lacks ended orders only when the server has held some back', () => {
  const made = (count: number, hoursAgo: number) =>
    Array.from({ length: count }, () => ({
      createdAt: new Date(Date.now() - hoursAgo * 3_600_000).toISOString(),
    }));
  const lacks = (total: number, listed: { createdAt: string }[], hours = 24) =>
    lacksEndedOrders({ hoursAgo: 24, counts: { total } } as OrdersTabBundle, listed, hours);
  expect(lacks(235, made(223, 1))).toBe(true);
  // Unpaid ones of last week are listed too.
  expect(lacks(201, [...made(200, 1), ...made(30, 90)])).toBe(true);
  expect(lacks(223, made(223, 1))).toBe(false);
  // The first of the day have left the last 24 hours since the server counted.
  expect(lacks(150, [...made(140, 1), ...made(10, 25)])).toBe(false);
  // All of the last three hours are there.
  const evening = [...made(150, 1), ...made(50, 5)];
  expect([lacks(235, evening), lacks(235, evening, 3)]).toEqual([true, false]);
});

test('an old copy of an order neither takes the place of the newest nor shows it as unpaid again', () => {
  const paid = { _id: 'a', status: 'completed', isPaid: true };
  const ended = { ...paid, _id: 'c' };
  expect(withEarlierOrders([paid], [{ _id: 'a' }, { _id: 'b' }, ended])).toEqual([paid, ended]);
});

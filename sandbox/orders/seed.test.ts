import { normalizeSourceKey } from '@/domain/orders/rules/channels';
import { filterOrdersByPrimaryTab } from '@/domain/orders/rules/tabs';
import type { PosOrder } from '@/domain/orders/types';
import { prepareSampleAccounts } from '../accounts/seed';
import { resetWorld } from '../core/seed';
import { mainRestaurantId } from '../core/seeding';
import { localDate, localMoment } from '../core/time';
import { World } from '../core/world';
import { openBench } from '../testing/bench';

beforeAll(() => prepareSampleAccounts());

afterEach(() => {
  jest.useRealTimers();
});

function worldAt(date: string, time: string): World {
  jest.useFakeTimers({ now: localMoment(date, time) });
  const world = new World();
  resetWorld(world);
  return world;
}

const numbersFrom = (first: number, last: number) => (one: { orderNumber: string }) =>
  Number(one.orderNumber) >= first && Number(one.orderNumber) <= last;

test('the running orders have the amounts that their lines make', () => {
  const orders = worldAt('2026-03-05', '14:30').orders.all(mainRestaurantId);
  const totals = (first: number, last: number) =>
    orders.filter(numbersFrom(first, last)).map((one) => one.totalAmount);
  expect(totals(693, 699)).toEqual([4040, 325.5, 691.95, 1575, 546, 829.5, 305.55]);
  expect(totals(1044, 1062)).toEqual([
    410, 890, 575, 275.5, 570, 560, 300, 315, 420, 242.55, 588, 157.5, 420, 283.5, 399, 735, 1165.5, 2940,
    294,
  ]);
});

test('the days before have their trade, and today what has happened so far', () => {
  const orders = worldAt('2026-03-05', '23:59').orders.all(mainRestaurantId);
  const count = (first: number, last: number, isRight = (_date: string) => true) =>
    orders.filter((one) => numbersFrom(first, last)(one) && isRight(one.businessDate)).length;
  expect(count(701, 1043, (date) => date >= '2026-02-13' && date <= '2026-03-04')).toBe(343);
  expect(count(194, 669, (date) => date >= '2026-01-16' && date <= '2026-02-12')).toBe(476);
  expect(count(670, 692, (date) => date === '2026-03-05')).toBe(23);
  expect(count(134, 193, (date) => date <= '2025-12-03')).toBe(60);
  expect(orders.filter(numbersFrom(134, 692)).every((one) => one.payment?.amount === one.totalAmount)).toBe(
    true,
  );
  expect(new Set(orders.map((one) => one.billNumber).filter(Boolean)).size).toBe(
    orders.filter((one) => one.billNumber).length,
  );
});

test('right after midnight the orders of today are still of today', () => {
  const world = worldAt('2026-03-05', '00:02');
  const today = world.orders.all(mainRestaurantId).filter((one) => one.businessDate === '2026-03-05');
  expect(today).toHaveLength(22);
  expect(today.every((one) => localDate(one.createdAt) === '2026-03-05')).toBe(true);
});

test.each([
  ['2026-03-05', '14:30'],
  ['2026-03-09', '00:10'],
  ['2027-01-03', '23:30'],
])(
  'at %s %s every movement of the stock continues the one before and leads to the stock of today',
  (date, time) => {
    const world = worldAt(date, time);
    const movements = world.movements.all(mainRestaurantId);
    expect(new Set(movements.map((one) => one.type)).size).toBe(4);
    for (const material of world.materials.all(mainRestaurantId)) {
      const own = movements.filter((one) => one.rawMaterial._id === material._id);
      own.forEach((one, index) => {
        expect(one.previousStock).toBeGreaterThanOrEqual(0);
        expect(Math.abs(one.newStock - one.previousStock)).toBeCloseTo(one.quantity, 6);
        expect(one.newStock).toBe(own[index + 1]?.previousStock ?? material.currentStock);
      });
    }
  },
);

test('every reset lays the same data', () => {
  const records = (world: World) => JSON.stringify([world.orders.everything(), world.movements.everything()]);
  expect(records(worldAt('2026-03-05', '14:30'))).toBe(records(worldAt('2026-03-05', '14:30')));
});

test('every filter of the screens finds an order', async () => {
  const bench = await openBench();
  await bench.nobody.post('/__sandbox/reset', { now: '2026-03-05T09:00:00Z' });
  const read = async (path: string) => (await bench.as(5).get(path)).body;
  const numbers = (orders: PosOrder[]) => orders.map((order) => order.orderNumber);

  const { categories } = await read('/orders/list/tab?hoursAgo=3&limit=200');
  const running: PosOrder[] = Object.values<{ data: PosOrder[] }>(categories).flatMap(({ data }) => data);
  expect(numbers(filterOrdersByPrimaryTab(running, 'ready'))).toEqual(['695']);
  for (const tab of ['active', 'completed']) expect(filterOrdersByPrimaryTab(running, tab)).not.toEqual([]);
  const sources = new Set(running.map(normalizeSourceKey));
  expect([...sources]).toEqual(expect.arrayContaining(['dine-in', 'counter', 'qr']));

  const filters = [
    ...['new', 'cooking', 'packed', 'cancelled'].map((status) => `status=${status}`),
    ...['qr-table', 'qr-global', 'takeaway', 'delivery', 'pre-order', 'dine-in', 'counter'].map(
      (channel) => `channel=${channel}`,
    ),
  ];
  for (const filter of filters) {
    const { data } = await read(`/online-orders?hoursAgo=24&${filter}`);
    expect([filter, data.length > 0]).toEqual([filter, true]);
  }
});

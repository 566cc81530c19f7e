import { prepareSampleAccounts } from '../accounts/seed';
import { resetWorld } from '../core/seed';
import { mainRestaurantId } from '../core/seeding';
import { localDate, localMoment } from '../core/time';
import { World } from '../core/world';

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

test('the running orders have the amounts that their lines make', () => {
  const orders = worldAt('2026-03-05', '14:30').orders.all(mainRestaurantId);
  const totals = orders.filter((one) => Number(one.orderNumber) > 1043).map((one) => one.totalAmount);
  expect(totals).toEqual([
    410, 890, 575, 275.5, 570, 560, 300, 315, 420, 242.55, 588, 157.5, 420, 283.5, 399, 735, 1165.5, 2940,
    294,
  ]);
  const history = orders.filter((one) => Number(one.orderNumber) > 700 && Number(one.orderNumber) < 1044);
  expect(history).toHaveLength(343);
  expect(history.every((one) => one.payment?.amount === one.totalAmount && one.businessDayId)).toBe(true);
});

test('right after midnight the orders of today are still of today', () => {
  const world = worldAt('2026-03-05', '00:02');
  const today = world.orders.all(mainRestaurantId).filter((one) => one.businessDate === '2026-03-05');
  expect(today).toHaveLength(16);
  expect(today.every((one) => localDate(one.createdAt) === '2026-03-05')).toBe(true);
});

test('every movement of the stock continues the one before and leads to the stock of today', () => {
  const world = worldAt('2026-03-05', '14:30');
  const movements = world.movements.all(mainRestaurantId);
  expect(movements.filter((one) => one.type === 'DEDUCTION')).toHaveLength(20);
  for (const material of world.materials.all(mainRestaurantId)) {
    const own = movements.filter((one) => one.rawMaterial._id === material._id);
    own.forEach((one, index) => {
      expect(one.previousStock).toBeGreaterThanOrEqual(0);
      expect(Math.abs(one.newStock - one.previousStock)).toBeCloseTo(one.quantity, 6);
      expect(one.newStock).toBe(own[index + 1]?.previousStock ?? material.currentStock);
    });
  }
});

test('every reset lays the same data', () => {
  const records = (world: World) => JSON.stringify([world.orders.everything(), world.movements.everything()]);
  expect(records(worldAt('2026-03-05', '14:30'))).toBe(records(worldAt('2026-03-05', '14:30')));
});

import { mainRestaurantId, seedId } from '../core/seeding';
import { localDate, localMoment, minuteMs } from '../core/time';
import type { World } from '../core/world';
import { guestOf } from '../customers/people';
import { blankTable } from '../tables/blankTable';
import { placedByGuest, type Sample, sampleOrder } from './samples';
import { accept } from './transitions';
import type { Order } from './types';

const firstNumber = 2001;
const firstTable = 201;

const lines = '1/Fullx1 13x4 7x1 21x2 57/Halfx2 18x1 24x2 41/Fullx1 27x3 60x2 33x1 69/Jugx1'.split(' ');

function layTable(world: World, place: number): number {
  const number = firstTable + place;
  const tableNumber = `M${place + 1}`;
  world.tables.insert({
    ...blankTable,
    _id: seedId('tables', number),
    restaurantId: mainRestaurantId,
    tableNumber,
    name: `Table ${tableNumber}`,
    capacity: 4,
  });
  return number;
}

/** Accepted, unpaid orders of the last 3 hours, for screens on a busy evening. */
export function seedOpenOrders(world: World, count: number): void {
  const { settings } = world.restaurants.get(mainRestaurantId, mainRestaurantId);
  const now = world.now();
  const earliestMs = Math.min(now, localMoment(localDate(now), '00:01'));
  const fromGuest = (sample: Sample): Order => {
    const order = accept(placedByGuest(sampleOrder(world, sample)), settings);
    return { ...order, lastPrintedItems: order.items };
  };
  let tables = 0;
  for (let index = 0; index < count; index += 1) {
    const number = firstNumber + index;
    const atMs = Math.max(earliestMs, now - ((index * 7) % 180) * minuteMs);
    const start = index % lines.length;
    const own = [...lines.slice(start), ...lines.slice(0, start)].slice(0, 1 + (index % 12));
    const notes = index % 3 === 0 ? { 13: 'Well done', 7: 'Less spicy' } : undefined;
    const common = {
      number,
      atMs,
      lines: own.join(' '),
      notes,
      kot: number,
      more: guestOf(10 + (index % 200)),
    };
    const place = index % 4;
    const table = place < 2 ? layTable(world, tables) : undefined;
    if (table) tables += 1;
    const orders: (() => Order)[] = [
      () => sampleOrder(world, { ...common, orderType: 'dine-in', table, staff: 6 }),
      () => fromGuest({ ...common, orderType: 'dine-in', table }),
      () => sampleOrder(world, { ...common, orderType: 'counter', staff: 5 }),
      () =>
        fromGuest({ ...common, orderType: 'takeaway', more: { ...common.more, tokenNumber: `A${number}` } }),
    ];
    world.orders.insert(orders[place]!());
  }
}

import { mainRestaurantId, seedId } from '../core/seeding';
import { isoTime, minuteMs } from '../core/time';
import type { World } from '../core/world';
import { stationTicketPrefix } from '../orders/kitchen';
import type { Order } from '../orders/types';
import { repeatsDue } from './repeats';
import { guestTicketKey, type NewTicket, queueTicket } from './tickets';
import type { PrintJob } from './types';

/** Tickets that nobody has printed. */
export function seedPrintJobs(world: World): void {
  const insert = (
    number: number,
    order: Order,
    ticket: Pick<NewTicket, 'dispatchKey' | 'lines'>,
    more: Partial<PrintJob> = {},
  ) => {
    const { version } = order;
    const { createdAt = order.createdAt } = more;
    const actorUserId = seedId('users', 6);
    const job = queueTicket(world, order, { kotType: 'NEW', version, actorUserId, ...ticket });
    const repeatsSent = repeatsDue(world.now() - Date.parse(createdAt));
    world.printJobs.remove(job);
    const _id = seedId('printJobs', number);
    world.printJobs.insert({ ...job, ...more, _id, createdAt, updatedAt: createdAt, repeatsSent });
  };
  const orderOf = (number: number) => world.orders.get(mainRestaurantId, seedId('orders', number));

  // The guest order at table 10 was accepted, but no device has done the rest.
  const guests = orderOf(1049);
  insert(1, guests, { dispatchKey: guestTicketKey(guests._id, 'NEW', guests.version), lines: guests.items });

  /** The sweets have a station, but no device: their tickets stay until somebody looks into it. */
  const forSweets = (number: number, order: Order, more?: Partial<PrintJob>) => {
    const dispatchKey = `${stationTicketPrefix(order, 'dessert')}${order.version}`;
    const lines = order.items.filter((line) => line.kitchenStation === 'dessert');
    insert(number, order, { dispatchKey, lines }, more);
  };
  forSweets(2, orderOf(693));
  forSweets(3, orderOf(695), { state: 'FAILED', retryCount: 3, failureReason: 'PRINTER_OFFLINE' });
  // A pre-order of yesterday that the kitchen has just got.
  forSweets(4, orderOf(698), { orderNumber: '', createdAt: isoTime(world.now() - 5 * minuteMs) });
}

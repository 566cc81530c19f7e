import { mainRestaurantId, seedId } from '../core/seeding';
import type { World } from '../core/world';
import { repeatsDue } from './repeats';
import { guestTicketKey, queueTicket } from './tickets';

/** The guest order at table 10 was accepted, but no device has printed its ticket. */
export function seedPrintJobs(world: World): void {
  const order = world.orders.get(mainRestaurantId, seedId('orders', 1049));
  const job = queueTicket(world, order, {
    kotType: 'NEW',
    dispatchKey: guestTicketKey(order._id, 'NEW', order.version),
    version: order.version,
    lines: order.items,
    actorUserId: seedId('users', 6),
  });
  const { createdAt } = order;
  const repeatsSent = repeatsDue(world.now() - Date.parse(createdAt));
  world.printJobs.remove(job);
  world.printJobs.insert({
    ...job,
    _id: seedId('printJobs', 1),
    createdAt,
    updatedAt: createdAt,
    repeatsSent,
  });
}

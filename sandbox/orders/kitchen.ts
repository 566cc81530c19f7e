import type { KitchenStation, PersonRef } from '../accounts/types';
import type { World } from '../core/world';
import { isOnline } from '../devices/online';
import { queueTicket } from '../printJobs/tickets';
import { placeLabel } from './rules';
import type { Order, OrderLine } from './types';

function hasCookOnline(world: World, restaurantId: string, station: string): boolean {
  return world.devices.all(restaurantId).some((device) => {
    const user = world.users.find(restaurantId, device.userId);
    const isCook = user?.staffRole.toUpperCase() === 'COOK' && user.kitchenStation === station;
    return isCook && isOnline(world, device);
  });
}

/** The version of the order follows: each time that lines reach the station it gets a ticket of its own. */
export const stationTicketPrefix = (order: Pick<Order, '_id'>, station: string): string =>
  `staff-kot:${order._id}:${station}:`;

/**
 * Tells each station of the lines it has to cook. Lines that staff sent have a ticket for the station's own printer;
 * it waits only where a cook's device is on. Tickets of guests' orders are printed by the devices at the counter.
 */
export function sendToStations(
  world: World,
  order: Order,
  lines: OrderLine[],
  { by, hasStationTickets }: { by: PersonRef | null; hasStationTickets: boolean },
): void {
  const { restaurantId, _id, orderNumber, orderType, createdAt, version } = order;
  const actorUserId = by?._id ?? null;
  const stations = new Set(lines.map((line) => line.kitchenStation as KitchenStation));
  for (const station of stations) {
    const items = lines.filter((line) => line.kitchenStation === station);
    const dispatchKey = hasStationTickets ? `${stationTicketPrefix(order, station)}${version}` : undefined;
    const job =
      dispatchKey && hasCookOnline(world, restaurantId, station)
        ? queueTicket(world, order, {
            kotType: version === 1 ? 'NEW' : 'ADD',
            dispatchKey,
            version,
            lines: items,
            actorUserId,
          })
        : undefined;
    const kitchen = world.kitchens.all(restaurantId).find((one) => one.station === station);
    world.events.toRestaurant(restaurantId, 'kitchen:new-order', {
      orderId: _id,
      orderNumber,
      tableNumber: order.table?.tableNumber ?? null,
      tableName: placeLabel(order),
      orderType,
      createdAt,
      kitchenStation: station,
      kitchenId: kitchen?._id ?? null,
      kitchenName: kitchen?.name ?? null,
      dispatchKey,
      printJobId: job?._id ?? null,
      items,
      actorUserId,
      createdBy: order.createdBy?._id ?? null,
    });
  }
}

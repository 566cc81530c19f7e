import { notesOf } from '@/domain/orders/rules/notes';
import { isCook } from '../accounts/rights';
import type { PersonRef, User } from '../accounts/types';
import { isoTime, minuteMs } from '../core/time';
import type { World } from '../core/world';
import { announceTicket } from '../printJobs/announce';
import { isGuestTicket, isOnPaper, queueTicket } from '../printJobs/tickets';
import type { PrintJob } from '../printJobs/types';
import type { Restaurant } from '../restaurant/types';
import { hasEnded, kitchenLines, placeLabel } from './rules';
import { type Staffed, stationOf } from './stations';
import type { Order, OrderLine } from './types';

const cooksOf = (world: World, restaurantId: string): User[] =>
  world.users.all(restaurantId).filter((user) => user.isActive && isCook(user));

export const stationsWithCook = (world: World, restaurantId: string): Staffed =>
  new Set(cooksOf(world, restaurantId).map((user) => user.kitchenStation));

const isCookThere = (world: World, restaurantId: string, station: string): boolean =>
  cooksOf(world, restaurantId).some(
    (user) =>
      user.kitchenStation === station &&
      world.sessions.ofUser(user._id).some((session) => world.presence.isThere(session)),
  );

/** A first cook must not find on his board what was sold, and eaten, before he came. */
export function beginBoards(world: World, restaurant: Restaurant): void {
  world.restaurants.patch(restaurant, { hasHadCook: true });
  for (const order of world.orders.all(restaurant._id)) {
    if (dueMs(world, order) > world.now()) continue;
    order.offBoard = Object.fromEntries(kitchenLines(order).map(({ _id }) => [_id, 'forGood']));
  }
}

/** A pre-order comes to the boards when it's time to cook it, everything else at once. */
export function dueMs(world: World, { restaurantId, orderType, scheduledAt }: Order): number {
  if (orderType !== 'pre-order' || !scheduledAt) return Number.NEGATIVE_INFINITY;
  const { defaultPrepTime } = world.restaurants.get(restaurantId, restaurantId);
  return Date.parse(scheduledAt) - defaultPrepTime * minuteMs;
}

/** From when on the boards count the time of an order. */
export const boardTime = (world: World, order: Order): string =>
  isoTime(Math.max(Date.parse(order.createdAt), dueMs(world, order)));

/** Sends the pre-orders to the boards that have become due since the last tick. */
export function sendDueOrders(world: World): void {
  for (const order of world.orders.everything()) {
    if (hasEnded(order) || order.status === 'served') continue;
    const atMs = dueMs(world, order);
    if (atMs <= world.tickedAtMs || atMs > world.now()) continue;
    const tickets = world.printJobs.all(order.restaurantId);
    const atCounter = new Set(
      tickets
        .filter((job) => job.orderId === order._id && isGuestTicket(job))
        .flatMap((job) => job.ownItems.map(({ _id }) => _id)),
    );
    for (const hasStationTickets of [true, false]) {
      const lines = kitchenLines(order).filter(({ _id }) => atCounter.has(_id) !== hasStationTickets);
      sendToStations(world, order, lines, { by: null, hasStationTickets });
    }
  }
}

/** The order's version is added to this: each time that lines reach the station, it gets a new ticket. */
export const stationTicketPrefix = (order: Pick<Order, '_id'>, station: string): string =>
  `staff-kot:${order._id}:${station}:`;

/** Lines that the station's own printer has printed are taken back by a ticket of that printer. */
export function callBackFromStations(
  world: World,
  order: Order,
  gone: OrderLine[],
  by: PersonRef | null,
): void {
  const { restaurantId, _id, version } = order;
  const printed = new Map<string, Set<string>>();
  for (const job of world.printJobs.all(restaurantId)) {
    if (job.orderId !== _id || job.kotType === 'CANCEL' || isGuestTicket(job) || !isOnPaper(world, job))
      continue;
    const [, , station = ''] = job.dispatchKey.split(':');
    const ids = job.ownItems.map((line) => line._id);
    printed.set(station, new Set([...(printed.get(station) ?? []), ...ids]));
  }
  for (const [station, ids] of printed) {
    const lines = gone.filter((line) => ids.has(line._id));
    const dispatchKey = `${stationTicketPrefix(order, station)}${version}:CANCEL`;
    const ticket = { kotType: 'CANCEL', dispatchKey, version, lines, actorUserId: by?._id ?? null } as const;
    if (lines.length > 0) announceTicket(world, queueTicket(world, order, ticket));
  }
}

/**
 * Tells each station of the lines it has to cook. Lines that staff sent have a ticket for the station's own printer;
 * it waits only where a cook is there. Tickets of guests' orders are printed by the devices at the counter.
 */
export function sendToStations(
  world: World,
  order: Order,
  lines: OrderLine[],
  {
    by,
    hasStationTickets,
    orderedAt,
    kotPrinter,
    kotPrinted,
  }: {
    by: PersonRef | null;
    hasStationTickets: boolean;
    orderedAt?: string;
  } & Pick<PrintJob, 'kotPrinter' | 'kotPrinted'>,
): void {
  const { restaurantId, _id, orderNumber, orderType, version } = order;
  const actorUserId = by?._id ?? null;
  const isWhole = lines.length === kitchenLines(order).length;
  const staffed = stationsWithCook(world, restaurantId);
  const stations = new Set(lines.map((line) => stationOf(line, staffed)));
  for (const station of stations) {
    const items = lines.filter((line) => stationOf(line, staffed) === station);
    const dispatchKey = hasStationTickets ? `${stationTicketPrefix(order, station)}${version}` : undefined;
    const job =
      dispatchKey && isCookThere(world, restaurantId, station)
        ? queueTicket(world, order, {
            kotType: isWhole ? 'NEW' : 'ADD',
            dispatchKey,
            version,
            lines: items,
            actorUserId,
            createdAt: orderedAt,
            kotPrinter,
            kotPrinted,
          })
        : undefined;
    const kitchen = world.kitchens.all(restaurantId).find((one) => one.station === station);
    world.events.toRestaurant(restaurantId, 'kitchen:new-order', {
      orderId: _id,
      orderNumber,
      tableNumber: order.table?.tableNumber ?? null,
      tableName: placeLabel(order),
      orderType,
      createdAt: boardTime(world, order),
      kitchenStation: station,
      kitchenId: kitchen?._id ?? null,
      kitchenName: kitchen?.name ?? null,
      dispatchKey,
      printJobId: job?._id ?? null,
      items,
      customerNotes: notesOf(order),
      actorUserId,
      createdBy: order.createdBy?._id ?? null,
    });
  }
}

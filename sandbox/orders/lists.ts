import { type Static, Type } from '@sinclair/typebox';
import { isCook } from '../accounts/rights';
import type { User } from '../accounts/types';
import { salesOf, sumOf } from '../businessDay/sales';
import { newestFirst } from '../core/store';
import { hourMs } from '../core/time';
import type { World } from '../core/world';
import { stationTicketPrefix } from './kitchen';
import { orderView } from './record';
import { awaitsAcceptance, hasEnded, isGuestOrder, isPaid } from './rules';
import type { Order } from './types';

const Text = Type.Optional(Type.String());

export const DayQuery = Type.Object({ scope: Text, businessDayId: Text, businessDate: Text });

export const ListQuery = Type.Composite([
  DayQuery,
  Type.Object({
    hoursAgo: Type.Optional(Type.Number({ minimum: 0 })),
    /** Several statuses with commas between them. */
    status: Text,
    source: Text,
    limit: Type.Optional(Type.Integer({ minimum: 1 })),
    page: Type.Optional(Type.Integer({ minimum: 1 })),
    includeTotal: Type.Optional(Type.Boolean()),
  }),
]);

const longest = 200;
export const pageSize = (limit: number | undefined, usual: number): number =>
  Math.min(limit ?? usual, longest);

/** A pre-order belongs to the time it is made for as well. */
export function isWithin(order: Order, hoursAgo: number | undefined, nowMs: number): boolean {
  if (hoursAgo === undefined) return true;
  const startMs = nowMs - hoursAgo * hourMs;
  const isAhead = order.orderType === 'pre-order' && Date.parse(order.scheduledAt ?? '') > startMs;
  return Date.parse(order.createdAt) >= startMs || isAhead;
}

const isOfDay = (
  one: Pick<Order, 'businessDayId' | 'businessDate'>,
  { businessDayId, businessDate }: Static<typeof DayQuery>,
) =>
  (!businessDayId || one.businessDayId === businessDayId) &&
  (!businessDate || one.businessDate === businessDate);

export function findOrders(world: World, restaurantId: string, query: Static<typeof ListQuery>): Order[] {
  const statuses = query.status?.toLowerCase().match(/[^\s,]+/g);
  const fitting = world.orders
    .all(restaurantId)
    .filter(
      (order) =>
        (!statuses || statuses.includes(order.status)) &&
        (query.source !== 'qr' || isGuestOrder(order)) &&
        (query.source !== 'preorder' || order.orderType === 'pre-order') &&
        isOfDay(order, query) &&
        isWithin(order, query.hoursAgo, world.now()),
    );
  return newestFirst(fitting);
}

/**
 * The orders as this user may see them. A cook sees what his station has to cook: of an order that nobody has accepted
 * nothing, of one to which a guest wants to add lines everything else.
 */
export function ordersFor(world: World, user: User, orders: Order[]) {
  if (!isCook(user)) return orders.map(orderView);
  const { kitchenStation: station, restaurantId } = user;
  const jobs = world.printJobs.all(restaurantId);
  return orders.flatMap((order) => {
    const items = order.items.filter(
      (line) => line.kitchenStation === station && !line.awaitingGuestQrAddonAccept,
    );
    if (items.length === 0 || awaitsAcceptance(order)) return [];
    const prefix = stationTicketPrefix(order, station);
    const dispatchKey = jobs.findLast((job) => job.dispatchKey.startsWith(prefix))?.dispatchKey;
    return [{ ...orderView(order), items, dispatchKey: dispatchKey ?? null }];
  });
}

type Category = 'dine-in' | 'counter' | 'qr';

/** Guests' orders from a code stand under "qr" while they run, and nowhere afterwards. */
function categoryOf(order: Order): Category | undefined {
  const isFromCode = order.customerTableQrOrder || order.globalQrOrder;
  if (isFromCode) return isPaid(order) || hasEnded(order) ? undefined : 'qr';
  if (order.status === 'cancelled') return undefined;
  return order.table ? 'dine-in' : 'counter';
}

export function ordersByCategory(orders: Order[], limit: number) {
  const list = (category: Category) => {
    const fitting = orders.filter((order) => categoryOf(order) === category);
    return { data: fitting.slice(0, limit).map(orderView), count: fitting.length };
  };
  const categories = { 'dine-in': list('dine-in'), counter: list('counter'), qr: list('qr') };
  const { 'dine-in': dineIn, counter, qr } = categories;
  const counts = {
    'dine-in': dineIn.count,
    counter: counter.count,
    qr: qr.count,
    total: dineIn.count + counter.count + qr.count,
  };
  return { counts, categories };
}

/** The orders filed under a day, or all, and the money that came in on it. */
export function summaryOf(world: World, restaurantId: string, query: Static<typeof DayQuery>) {
  const orders = findOrders(world, restaurantId, query);
  const countOf = (test: (order: Order) => boolean) => orders.filter(test).length;
  return {
    totalOrders: orders.length,
    totalSales: sumOf(salesOf(world, restaurantId).filter((sale) => isOfDay(sale, query))),
    pendingOrders: countOf((order) => !hasEnded(order)),
    completedOrders: countOf((order) => order.status === 'completed'),
    cancelledOrders: countOf((order) => order.status === 'cancelled'),
  };
}

/*
 * Picks stored orders by status, source, day and age, and shapes them for staff lists, the cook's
 * board, the orders tab and the day's summary. The plain list, the board and the summary share one
 * search, which sorts newest first and leaves paging to its caller. The board then works out
 * status and time anew for one station, so it filters by status and sorts a second time. Nothing
 * here changes an order.
 */
import { type Static, Type } from '@sinclair/typebox';
import { isCook } from '../accounts/rights';
import type { User } from '../accounts/types';
import { salesOf, sumOf } from '../businessDay/sales';
import { newestFirst } from '../core/store';
import { compareTimes, hourMs } from '../core/time';
import type { World } from '../core/world';
import { boardTime, dueMs, stationsWithCook, stationTicketPrefix } from './kitchen';
import { orderView } from './record';
import { awaitsAcceptance, hasEnded, isGuestOrder } from './rules';
import { stationLines, stationStatus } from './stations';
import type { Order } from './types';

const Text = Type.Optional(Type.String());

export const DayQuery = Type.Object({ scope: Text, businessDayId: Text, businessDate: Text });

/**
 * Fractions of an hour are allowed, while limit and page must be whole numbers from 1.
 */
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
/**
 * The cap holds for the usual size too: with a usual size of 50, no limit gives 50 and a limit of
 * 500 gives 200.
 */
export const pageSize = (limit: number | undefined, usual: number): number =>
  Math.min(limit ?? usual, longest);

/** A pre-order is also listed at the time it is made for. */
export function isWithin(order: Order, hoursAgo: number | undefined, nowMs: number): boolean {
  if (hoursAgo === undefined) return true;
  const startMs = nowMs - hoursAgo * hourMs;
  // A pre-order without a time parses to NaN, which is never greater, so only its creation time
  // counts. With a start at 06:00, an order made yesterday for 18:00 today is listed, but one made
  // yesterday for 05:00 is not.
  const isAhead = order.orderType === 'pre-order' && Date.parse(order.scheduledAt ?? '') > startMs;
  return Date.parse(order.createdAt) >= startMs || isAhead;
}

/**
 * Takes sales as well as orders. A filter that is not given lets everything pass, and if both are
 * given, both must fit.
 */
const isOfDay = (
  one: Pick<Order, 'businessDayId' | 'businessDate'>,
  { businessDayId, businessDate }: Static<typeof DayQuery>,
) =>
  (!businessDayId || one.businessDayId === businessDayId) &&
  (!businessDate || one.businessDate === businessDate);

function hasStatus({ status }: Pick<Order, 'status'>, { status: wanted }: Static<typeof ListQuery>): boolean {
  // "Served, cancelled" becomes served and cancelled. Text with nothing but commas or spaces gives
  // no match at all, which counts as no filter. Only the wanted text is lowercased, not the
  // order's status.
  const statuses = wanted?.toLowerCase().match(/[^\s,]+/g);
  return !statuses || statuses.includes(status);
}

/**
 * A source other than qr or preorder narrows nothing. The limit and page of the query are not
 * applied here.
 */
export function findOrders(world: World, restaurantId: string, query: Static<typeof ListQuery>): Order[] {
  const fitting = world.orders
    .all(restaurantId)
    .filter(
      (order) =>
        hasStatus(order, query) &&
        (query.source !== 'qr' || isGuestOrder(order)) &&
        (query.source !== 'preorder' || order.orderType === 'pre-order') &&
        isOfDay(order, query) &&
        isWithin(order, query.hoursAgo, world.now()),
    );
  return newestFirst(fitting);
}

/**
 * The orders as this user may see them, newest first. A cook sees only the lines that his station has to cook, and how far
 * it is. An order that nobody has accepted is hidden from him, and so are lines that a guest wants to add.
 */
export function ordersFor(world: World, user: User, query: Static<typeof ListQuery>) {
  const { kitchenStation: station, restaurantId } = user;
  if (!isCook(user)) return findOrders(world, restaurantId, query).map(orderView);
  // The wanted status is left out because a cook's row gets the status of his own lines, which can
  // differ from that of the whole order. It is applied once the rows are built.
  const orders = findOrders(world, restaurantId, { ...query, status: undefined });
  // Without this, a cancellation slip could be taken for the station's latest ticket.
  const jobs = world.printJobs.all(restaurantId).filter((job) => job.kotType !== 'CANCEL');
  const staffed = stationsWithCook(world, restaurantId);
  const rows = orders.flatMap((order) => {
    const items = stationLines(order, station, staffed);
    // An order is also held back until it is due, and it appears at exactly that moment.
    if (items.length === 0 || awaitsAcceptance(order) || dueMs(world, order) > world.now()) return [];
    const prefix = stationTicketPrefix(order, station);
    const dispatchKey = jobs.findLast((job) => job.dispatchKey.startsWith(prefix))?.dispatchKey;
    const status = stationStatus(order, items, world.now());
    const createdAt = boardTime(world, order);
    // The order of the spread matters: the station's values must come after the view to replace
    // the whole order's.
    return [{ ...orderView(order), status, createdAt, items, dispatchKey: dispatchKey ?? null }];
  });
  const fitting = rows.filter((row) => hasStatus(row, query));
  // The board time has replaced the creation time, so the order from the search may no longer
  // hold.
  return fitting.sort((a, b) => compareTimes(b.createdAt, a.createdAt));
}

type Category = 'dine-in' | 'counter' | 'qr';

/**
 * The guest flags are checked first, or a QR order placed at a table would count as dine-in.
 */
function categoryOf(order: Order): Category {
  if (order.customerTableQrOrder || order.globalQrOrder) return 'qr';
  return order.table ? 'dine-in' : 'counter';
}

/**
 * The limit cuts each category on its own, while the counts are taken before the cut: five qr
 * orders with a limit of 2 give two rows and a count of 5. Each order falls into one category, so
 * the three counts add up to the total.
 */
export function ordersByCategory(orders: Order[], limit: number) {
  const list = (category: Category) => {
    const fitting = orders.filter((order) => categoryOf(order) === category);
    return { data: fitting.slice(0, limit).map(orderView), count: fitting.length };
  };
  const categories = { 'dine-in': list('dine-in'), counter: list('counter'), qr: list('qr') };
  const { 'dine-in': dineIn, counter, qr } = categories;
  const counts = { 'dine-in': dineIn.count, counter: counter.count, qr: qr.count, total: orders.length };
  return { counts, categories };
}

/** The orders filed under a day, or all, and the money that came in on it. */
export function summaryOf(world: World, restaurantId: string, query: Static<typeof DayQuery>) {
  // Orders are matched by their own day, and the money below by the day of the sale, so the two
  // can cover different orders.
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

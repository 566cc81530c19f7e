import type { Static } from '@sinclair/typebox';
import { round2 } from '@/utils/money';
import { personRef } from '../accounts/people';
import { openTodaysDay } from '../businessDay/days';
import { ApiError, invalid } from '../core/errors';
import type { Call } from '../core/route';
import { dayMs, isoTime, readTime } from '../core/time';
import type { World } from '../core/world';
import type { Restaurant } from '../restaurant/types';
import { blocksForStock, materialNeeds, stockShortages } from '../stock/recipes';
import type { Table } from '../tables/types';
import { addOrder } from './changes';
import type { NewOrder, SentLine } from './input';
import { dishOf, orderLine, portionsOf } from './lines';
import { orderTotals } from './money';
import { newRecord, tableRef } from './newRecord';
import { awaitsAcceptance, isOpen } from './rules';
import { linesCookedBefore } from './stations';
import type { Order, OrderLine } from './types';

/** The time that the device has sent with the sale, unless its clock is plainly wrong. */
export function saleTime(sent: unknown, nowMs: number): number {
  const atMs = readTime(sent);
  return atMs !== undefined && atMs <= nowMs && nowMs - atMs <= 7 * dayMs ? atMs : nowMs;
}

/** The table that the guests sit down at. */
function tableToOpen(world: World, restaurant: Restaurant, tableId: string | undefined): Table {
  const { _id, settings } = restaurant;
  const table = world.tables.find(_id, tableId);
  if (!table) throw invalid('Choose a table for this order.');
  const isDayOpen = world.businessDays.all(_id).some((day) => day.status === 'open');
  if (settings.businessDayEnabled && !isDayOpen) {
    throw new ApiError(422, 'BUSINESS_DAY_CLOSED', 'Business day is not open.');
  }
  const isTaken = world.orders
    .all(_id)
    .some((order) => order.table?._id === tableId && isOpen(order) && !awaitsAcceptance(order));
  if (isTaken && settings.qrOrderMode !== 'SHARED_SEATING') {
    throw new ApiError(409, 'TABLE_HAS_OPEN_ORDER', 'This table already has an open order.');
  }
  return table;
}

function refuseMissing(world: World, restaurant: Restaurant, sent: SentLine[], items: OrderLine[]): void {
  const { _id, settings } = restaurant;
  const gone = sent.map((line) => dishOf(world, _id, line)).find((dish) => dish?.isAvailable === false);
  if (gone) throw new ApiError(422, 'ITEM_UNAVAILABLE', `${gone.name} is not available`);
  if (!blocksForStock(settings)) return;
  const needs = materialNeeds(portionsOf(items), world.mappings.all(_id));
  const errors = stockShortages(needs, world.materials.all(_id));
  if (errors.length > 0) {
    throw new ApiError(422, 'INSUFFICIENT_STOCK', 'There is not enough stock for this order.', { errors });
  }
}

export const findByClientId = (world: World, restaurantId: string, clientOrderId: string) =>
  world.orders.all(restaurantId).find((order) => order.clientOrderId === clientOrderId);

/** An order made by staff. A known `clientOrderId` gives the order that is there. */
export function createOrder({ world, restaurant, user, body }: Call<Static<typeof NewOrder>>): Order {
  const known = body.clientOrderId && findByClientId(world, restaurant._id, body.clientOrderId);
  if (known) return known;

  // What is left in `members` is stored as it was sent.
  const { items: sent, tableId, createdAt, scheduledAt, kotPrinter, kotPrinted, ...rest } = body;
  const { paymentStatus, totalAmount, discountAmount = 0, skipStockDeduction, ...members } = rest;
  const { orderType } = members;
  const table = orderType === 'dine-in' ? tableToOpen(world, restaurant, tableId) : null;
  const items = sent.map((line) => orderLine(world, restaurant._id, line));
  const deductsStock = skipStockDeduction !== true;
  if (deductsStock) refuseMissing(world, restaurant, sent, items);

  const isPaid = paymentStatus === 'paid';
  const createdAtMs = saleTime(createdAt, world.now());
  if (!table) openTodaysDay(world, restaurant, user, createdAtMs);
  const scheduledAtMs = readTime(scheduledAt);
  const by = personRef(user);
  const record: Order = {
    ...newRecord(world, restaurant, { orderType, createdAtMs, isPaid }),
    gstEnabled: true,
    ...members,
    table: table && tableRef(table),
    createdBy: by,
    items,
    // The device that sends lines prints them itself.
    lastPrintedItems: items,
    offBoard: linesCookedBefore(
      items,
      world.now() - ((orderType === 'pre-order' && scheduledAtMs) || createdAtMs),
      kotPrinted,
    ),
    deductsStock,
    discountAmount: round2(discountAmount),
    // No `orderSource` here: clients take an order that has one for a pre-order by a guest.
    ...(orderType === 'pre-order' && { preOrderStatus: isPaid ? 'SCHEDULED' : 'PAYMENT_PENDING' }),
    scheduledAt: scheduledAtMs === undefined ? null : isoTime(scheduledAtMs),
  };
  const totals = orderTotals(record, restaurant.settings, totalAmount);
  // The amount that the cashier has charged counts. At a table nothing is charged yet.
  const amount = table ? totals.totalAmount : round2(totalAmount ?? totals.totalAmount);
  const payment = { clientPaymentId: null, method: record.paymentMethod, amount, at: record.createdAt, by };
  const order = { ...record, ...totals, totalAmount: amount, payment: isPaid ? payment : null };
  return addOrder(world, order, {
    by,
    newLines: 'staff',
    orderedAt: scheduledAtMs ? undefined : record.createdAt,
    kotPrinter,
    kotPrinted,
  });
}

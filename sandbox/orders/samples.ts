import { personRef } from '../accounts/people';
import { partId, seedId } from '../core/seeding';
import { isoTime, localDate, minuteMs } from '../core/time';
import type { World } from '../core/world';
import { orderLine } from './lines';
import { orderTotals } from './money';
import { tableRef } from './newRecord';
import { billNumberText } from './numbers';
import { blankOrder } from './record';
import type { Order, OrderLine, OrderType, PaymentMethod } from './types';

export interface Sample {
  restaurantId: string;
  number: number;
  atMs: number;
  orderType: OrderType;
  /** Dishes by their numbers, and how many: "1x2 14x4". */
  lines: string;
  /** Number of the kitchen ticket on that day. */
  kot: number;
  table?: number;
  /** Who of the staff made the order. */
  staff?: number;
  paid?: PaymentMethod;
  more?: Partial<Order>;
}

/** Lines with ids that are the same after every reset. */
export const sampleLines = (
  world: World,
  { restaurantId, number, lines }: Pick<Sample, 'restaurantId' | 'number' | 'lines'>,
  firstLine = 1,
): OrderLine[] =>
  lines.split(' ').map((text, index) => {
    const [dish = 0, quantity = 0] = text.split('x').map(Number);
    const line = orderLine(world, restaurantId, { menuItem: seedId('dishes', dish), quantity });
    return { ...line, _id: partId('orders', number, firstLine + index) };
  });

/** An order with its amounts by the usual rules, on a bill with the order's own number. */
export function sampleOrder(world: World, sample: Sample): Order {
  const { restaurantId, number, atMs, orderType, kot, table, staff, paid = null, more } = sample;
  const { settings } = world.restaurants.get(restaurantId, restaurantId);
  const at = isoTime(atMs);
  const businessDate = localDate(atMs);
  const day = world.businessDays.all(restaurantId).find((one) => one.businessDate === businessDate);
  const user = staff ? world.users.get(restaurantId, seedId('users', staff)) : null;
  const by = user && personRef(user);
  const isBilled = paid !== null || ['counter', 'takeaway', 'pre-order'].includes(orderType);
  const items = sampleLines(world, sample);
  const priced = { orderType, customerTableQrOrder: false, gstEnabled: true, discountAmount: 0, items };
  const totals = orderTotals({ ...priced, ...more }, settings);
  const members: Partial<Order> = {
    _id: seedId('orders', number),
    restaurantId,
    createdAt: at,
    updatedAt: at,
    orderNumber: String(number),
    kotNumber: `${settings.kotPrefix}-${String(kot).padStart(4, '0')}`,
    billNumber: isBilled ? billNumberText(settings, number, atMs) : null,
    businessDayId: day?._id ?? null,
    businessDate,
    orderType,
    table: table ? tableRef(world.tables.get(restaurantId, seedId('tables', table))) : null,
    createdBy: by,
    items,
    lastPrintedItems: by ? items : [],
    paymentStatus: paid ? 'paid' : 'pending',
    paymentMethod: paid,
    payment: paid && { clientPaymentId: null, method: paid, amount: totals.totalAmount, at, by },
  };
  // Hundreds are made at each reset: on an object this wide, spreading takes 30 times as long.
  return Object.assign(blankOrder(), members, more, totals) as Order;
}

/** The same order, but a guest has just placed it and nobody has looked at it. */
export function placedByGuest(order: Order): Order {
  const isAtTable = order.table !== null;
  const { items, createdAt, customerName } = order;
  return {
    ...order,
    status: 'pending',
    sendToKitchen: false,
    customerTableQrOrder: isAtTable,
    onlineOrder: !isAtTable,
    globalQrOrder: !isAtTable,
    orderSource: isAtTable ? 'table_qr' : 'global_qr',
    tableQrAcceptanceDeadlineAt: isAtTable ? isoTime(Date.parse(createdAt) + 10 * minuteMs) : null,
    qrOrderSegments: [
      { kind: 'initial', version: 1, extensionNo: 0, items, createdAt, pendingAccept: false, customerName },
    ],
  };
}

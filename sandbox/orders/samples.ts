import { personRef } from '../accounts/people';
import { mainRestaurantId, partId, seedId } from '../core/seeding';
import { isoTime, localDate, minuteMs } from '../core/time';
import type { World } from '../core/world';
import type { SentLine } from './input';
import { orderLine } from './lines';
import { orderTotals } from './money';
import { tableRef } from './newRecord';
import { billNumberText } from './numbers';
import { blankOrder } from './record';
import { cookedLines } from './stations';
import type { Order, OrderLine, OrderType, PaymentMethod } from './types';

export interface Sample {
  restaurantId?: string;
  number: number;
  atMs: number;
  orderType: OrderType;
  /** Dishes by their numbers, and how many: "1x2 8/Halfx1". */
  lines: string;
  /** A line typed by hand. */
  typed?: [name: string, price: number];
  /** Notes on lines, by the dish. */
  notes?: Record<number, string>;
  /** Number of the kitchen ticket on that day. */
  kot: number;
  table?: number;
  /** Who of the staff made the order. */
  staff?: number;
  paid?: PaymentMethod;
  more?: Partial<Order>;
}

type SampleLines = Pick<Sample, 'restaurantId' | 'number' | 'lines' | 'typed' | 'notes'>;

/** Lines with ids that are the same after every reset. */
export function sampleLines(world: World, sample: SampleLines, firstLine = 1): OrderLine[] {
  const { restaurantId = mainRestaurantId, number, lines, typed, notes = {} } = sample;
  const sent = lines.split(' ').map((text): SentLine => {
    const [, dish, size, quantity] = /^(\d+)(?:\/(\w+))?x(\d+)$/.exec(text)!;
    const line = {
      menuItem: seedId('dishes', Number(dish)),
      quantity: Number(quantity),
      notes: notes[Number(dish)],
    };
    if (!size) return line;
    const { name, variants } = world.dishes.get(restaurantId, line.menuItem);
    return { ...line, name: `${name} (${size})`, price: variants.find((one) => one.name === size)!.price };
  });
  if (typed) {
    const [name, price] = typed;
    sent.push({ menuItem: `custom-${seedId('orders', number)}`, customName: name, price, quantity: 1 });
  }
  return sent.map((line, index) => ({
    ...orderLine(world, restaurantId, line),
    _id: partId('orders', number, firstLine + index),
  }));
}

/** An order with its amounts by the usual rules, on a bill with the order's own number. */
export function sampleOrder(world: World, sample: Sample): Order {
  const {
    restaurantId = mainRestaurantId,
    number,
    atMs,
    orderType,
    kot,
    table,
    staff,
    paid = null,
    more,
  } = sample;
  const { settings } = world.restaurants.get(restaurantId, restaurantId);
  const at = isoTime(atMs);
  const businessDate = localDate(atMs);
  const day = world.businessDays.all(restaurantId).find((one) => one.businessDate === businessDate);
  const user = staff ? world.users.get(restaurantId, seedId('users', staff)) : null;
  const by = user && personRef(user);
  const isBilled = paid !== null || ['counter', 'takeaway', 'pre-order'].includes(orderType);
  const items = cookedLines(sampleLines(world, sample), more?.status ?? 'confirmed');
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
  // Hundreds of orders are made at each reset. On an object with so many members, spreading takes 30 times as long.
  return Object.assign(blankOrder(), members, more, totals) as Order;
}

/** The same order, but a guest has just placed it and nobody has looked at it. */
export function placedByGuest(order: Order): Order {
  const isAtTable = order.table !== null;
  const { items, createdAt, customerName, orderType } = order;
  return {
    ...order,
    status: 'pending',
    sendToKitchen: false,
    customerTableQrOrder: isAtTable,
    onlineOrder: !isAtTable,
    globalQrOrder: !isAtTable,
    orderSource: isAtTable ? 'table_qr' : orderType === 'pre-order' ? 'pre_order' : 'global_qr',
    tableQrAcceptanceDeadlineAt: isAtTable ? isoTime(Date.parse(createdAt) + 10 * minuteMs) : null,
    qrOrderSegments: [
      { kind: 'initial', version: 1, extensionNo: 0, items, createdAt, pendingAccept: false, customerName },
    ],
  };
}

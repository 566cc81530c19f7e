import { type Static, Type } from '@sinclair/typebox';
import { conflict, invalid, notFound } from '../core/errors';
import { type ControlDefinition, control } from '../core/route';
import { FilledText, OneOf } from '../core/schemas';
import { mainRestaurantId } from '../core/seeding';
import { newId } from '../core/store';
import { isSameText } from '../core/texts';
import { isoTime, minuteMs, readTime } from '../core/time';
import type { World } from '../core/world';
import type { Restaurant } from '../restaurant/types';
import { addOrder, changeOrder } from './changes';
import { orderLine } from './lines';
import { addMessage } from './messages';
import { deliveryChargeOf, orderTotals } from './money';
import { newRecord, tableRef } from './newRecord';
import { orderView } from './record';
import { isOpen, withNote } from './rules';
import { accept, addGuestLines } from './transitions';
import type { CustomerRequest, Order, OrderLine, RequestedChange } from './types';

/* What guests do on their own phones. The public ordering site is no part of the sandbox, so tests play the guests. */

const GuestLines = Type.Array(
  Type.Object({
    /** The dish by its name or by its id. */
    name: Type.Optional(FilledText),
    menuItem: Type.Optional(FilledText),
    /** Such as "Half". */
    size: Type.Optional(FilledText),
    quantity: Type.Number({ exclusiveMinimum: 0 }),
    notes: Type.Optional(Type.String()),
  }),
  { minItems: 1 },
);

const GuestOrder = Type.Object({
  via: OneOf('table', 'store', 'counter'),
  restaurantId: Type.Optional(Type.String()),
  tableNumber: Type.Optional(Type.String()),
  orderType: Type.Optional(OneOf('dine-in', 'counter', 'takeaway', 'pre-order', 'delivery')),
  customerName: FilledText,
  customerPhone: Type.Optional(Type.String()),
  customerNotes: Type.Optional(Type.String()),
  deliveryAddress: Type.Optional(Type.String()),
  scheduledAt: Type.Optional(Type.Union([Type.String(), Type.Number()])),
  preOrderFulfillmentType: Type.Optional(Type.String()),
  items: GuestLines,
  paid: Type.Optional(Type.Boolean()),
});

/** A line at the menu's price. A size stands in brackets behind its dish: "Butter Chicken (Half)". */
export function menuLine(world: World, restaurantId: string, name: string, quantity: number): OrderLine {
  for (const dish of world.dishes.all(restaurantId)) {
    if (isSameText(dish.name, name)) return orderLine(world, restaurantId, { menuItem: dish._id, quantity });
    const size = dish.variants.find((one) => isSameText(`${dish.name} (${one.name})`, name));
    if (!size) continue;
    const line = { menuItem: dish._id, name: `${dish.name} (${size.name})`, price: size.price, quantity };
    return orderLine(world, restaurantId, line);
  }
  throw invalid(`"${name}" is not on the menu.`);
}

const guestLines = (world: World, restaurantId: string, lines: Static<typeof GuestLines>): OrderLine[] =>
  lines.map(({ name, menuItem, size, quantity, notes = '' }) => {
    const dish = name ?? world.dishes.get(restaurantId, menuItem ?? '').name;
    return { ...menuLine(world, restaurantId, size ? `${dish} (${size})` : dish, quantity), notes };
  });

function findOrder(world: World, orderId: string): Order {
  const order = world.orders.everything().find(({ _id }) => _id === orderId);
  if (!order) throw notFound('Order not found.');
  return order;
}

function addOn(
  world: World,
  order: Order,
  lines: Static<typeof GuestLines>,
  { customerName, customerNotes }: Pick<Static<typeof GuestOrder>, 'customerName' | 'customerNotes'>,
): Order {
  if (!isOpen(order) || !order.table) throw conflict('Nothing can be added to this order.');
  const added = guestLines(world, order.restaurantId, lines);
  const next = addGuestLines(order, added, customerName, isoTime(world.now()));
  return changeOrder(world, order, withNote(next, customerNotes), { by: null });
}

function placeOrder(world: World, restaurant: Restaurant, body: Static<typeof GuestOrder>): Order {
  const { via, customerName, customerPhone = '', paid: isPaid = false } = body;
  const { customerNotes = '', deliveryAddress = '', preOrderFulfillmentType } = body;
  const scheduledAtMs = readTime(body.scheduledAt);
  if (body.scheduledAt !== undefined && scheduledAtMs === undefined) {
    throw invalid('"scheduledAt" must be a time.');
  }
  const table = world.tables.all(restaurant._id).find((one) => one.tableNumber === body.tableNumber);
  const isAtTable = via === 'table';
  if (isAtTable && !table) throw invalid(`No table "${body.tableNumber ?? ''}".`);

  // Guests who share a table share its order, unless the restaurant gives each of them an order. What is paid already isn't
  // added to.
  const running = world.orders
    .all(restaurant._id)
    .findLast((order) => table && order.table?._id === table._id && isOpen(order));
  if (isAtTable && running && !isPaid && restaurant.settings.qrOrderMode === 'SINGLE_ORDER_PER_TABLE') {
    return addOn(world, running, body.items, { customerName, customerNotes });
  }

  const orderType = isAtTable ? 'dine-in' : (body.orderType ?? 'takeaway');
  const createdAtMs = world.now();
  const hasToken = !isAtTable && ['counter', 'takeaway', 'delivery'].includes(orderType);
  const record = newRecord(world, restaurant, { orderType, createdAtMs, isPaid, hasToken });
  const items = guestLines(world, restaurant._id, body.items);
  const waiting: Order = {
    ...record,
    status: 'pending',
    sendToKitchen: false,
    customerTableQrOrder: isAtTable,
    onlineOrder: !isAtTable,
    globalQrOrder: !isAtTable,
    orderSource: isAtTable ? 'table_qr' : orderType === 'pre-order' ? 'pre_order' : 'global_qr',
    nameOnlyDineIn: !isAtTable && orderType === 'dine-in',
    tableQrAcceptanceDeadlineAt: isAtTable ? isoTime(createdAtMs + 10 * minuteMs) : null,
    table: isAtTable && table ? tableRef(table) : null,
    customerName,
    customerPhone,
    customerNotes,
    deliveryAddress,
    deliveryCharge: deliveryChargeOf({ orderType, preOrderFulfillmentType, items }, restaurant.delivery),
    scheduledAt: scheduledAtMs === undefined ? null : isoTime(scheduledAtMs),
    preOrderFulfillmentType,
    items,
    qrOrderSegments: [
      {
        kind: 'initial',
        version: 1,
        extensionNo: 0,
        items,
        createdAt: record.createdAt,
        pendingAccept: false,
        customerName,
      },
    ],
    gstEnabled: true,
    paymentMethod: isPaid ? 'upi' : null,
    ...(orderType === 'pre-order' && { preOrderStatus: isPaid ? 'SCHEDULED' : 'PAYMENT_PENDING' }),
  };
  const totals = orderTotals(waiting, restaurant.settings);
  const { totalAmount } = totals;
  const payment = {
    clientPaymentId: null,
    method: 'upi',
    amount: totalAmount,
    at: record.createdAt,
    by: null,
  } as const;
  const priced: Order = { ...waiting, ...totals, payment: isPaid ? payment : null };
  const isAccepted = !isAtTable && restaurant.store.settings.autoConfirmOrders;
  const order = isAccepted ? accept(priced, restaurant.settings) : priced;
  return addOrder(world, order, { by: null, newLines: 'guest', isFromCounterCode: via === 'counter' });
}

/** Devices get a guest's request as what it changes, dish by dish. */
function requestOf(
  world: World,
  order: Order,
  type: CustomerRequest['type'],
  wishes: { name: string; quantity: number }[],
): CustomerRequest {
  const changes = wishes.map(({ name: wanted, quantity }): RequestedChange => {
    const ordered = order.items.filter((line) => isSameText(line.snapshotName, wanted));
    const name = ordered[0]?.snapshotName ?? menuLine(world, order.restaurantId, wanted, 1).snapshotName;
    const previousQuantity = ordered.reduce((sum, line) => sum + line.quantity, 0);
    return { name, previousQuantity, requestedQuantity: quantity, delta: quantity - previousQuantity };
  });
  const real = changes.filter((change) => change.delta !== 0);
  return {
    requestId: newId(),
    type,
    status: 'pending',
    requestedAt: isoTime(world.now()),
    addedItems: real.filter((change) => change.previousQuantity === 0),
    removedItems: real.filter((change) => change.requestedQuantity === 0),
    quantityChanges: real.filter((change) => change.previousQuantity > 0 && change.requestedQuantity > 0),
  };
}

export const guestControls: ControlDefinition[] = [
  control({
    method: 'POST',
    path: '/guest/order',
    body: GuestOrder,
    handle({ world, body }) {
      const { restaurantId = mainRestaurantId } = body;
      return orderView(placeOrder(world, world.restaurants.get(restaurantId, restaurantId), body));
    },
  }),
  control({
    method: 'POST',
    path: '/guest/add-on',
    body: Type.Object({
      orderId: Type.String(),
      items: GuestLines,
      customerNotes: Type.Optional(Type.String()),
    }),
    handle({ world, body }) {
      const order = findOrder(world, body.orderId);
      const { customerName } = order;
      return orderView(addOn(world, order, body.items, { customerName, customerNotes: body.customerNotes }));
    },
  }),
  control({
    method: 'POST',
    path: '/guest/request',
    body: Type.Object({
      orderId: Type.String(),
      type: OneOf('modify', 'cancel'),
      changes: Type.Optional(
        Type.Array(Type.Object({ name: FilledText, quantity: Type.Number({ minimum: 0 }) })),
      ),
    }),
    handle({ world, body }) {
      const order = findOrder(world, body.orderId);
      if (!isOpen(order)) throw conflict('This order can not be changed any more.');
      const request = requestOf(world, order, body.type, body.changes ?? []);
      changeOrder(world, order, { ...order, pendingCustomerRequest: request }, { by: null });
      const { requestId, type, addedItems, removedItems, quantityChanges } = request;
      world.events.toRestaurant(order.restaurantId, 'customerOrderRequest', {
        request: { _id: requestId, type, addedItems, removedItems, quantityChanges },
        order: orderView(order),
      });
      return orderView(order);
    },
  }),
  control({
    method: 'POST',
    path: '/guest/message',
    body: Type.Object({ orderId: Type.String(), message: FilledText }),
    handle: ({ world, body }) => addMessage(world, findOrder(world, body.orderId), 'customer', body.message),
  }),
];

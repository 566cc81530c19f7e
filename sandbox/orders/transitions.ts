import { conflict } from '../core/errors';
import { newId } from '../core/store';
import type { RestaurantSettings } from '../restaurant/types';
import { orderTotals } from './money';
import {
  addOnWaits,
  awaitsAcceptance,
  hasEnded,
  isGuestOrder,
  isOnlineOrder,
  isOpen,
  isPaid,
  linesBeyond,
} from './rules';
import { cookedLines, isForBoards, type Staffed, stationLines, stationOf } from './stations';
import type {
  CustomerRequest,
  FulfillmentStage,
  Order,
  OrderLine,
  OrderStatus,
  Payment,
  QrOrderSegment,
} from './types';

/*
 * What can happen to an order, as pure functions from one order to the next. Nothing here changes a record in place:
 * `changeOrder` stores the result and tells everybody.
 */

const sequence: OrderStatus[] = ['pending', 'confirmed', 'preparing', 'ready', 'served', 'completed'];

const stages: Partial<Record<OrderStatus, FulfillmentStage>> = {
  confirmed: 'accepted',
  preparing: 'cooking',
  ready: 'packed',
  served: 'packed',
  completed: 'packed',
  cancelled: 'cancelled',
};

/** Clients take a served order for one that has nothing left to accept: lines that wait on it would never be seen. */
const statusWithAddOn = (status: OrderStatus): OrderStatus => (status === 'served' ? 'ready' : status);

function withStatus(order: Order, wanted: OrderStatus): Order {
  const status = order.guestQrAddOnPending ? statusWithAddOn(wanted) : wanted;
  const hasStage = isOnlineOrder(order) || order.fulfillmentStage !== undefined;
  return {
    ...order,
    status,
    fulfillmentStage: hasStage ? stages[status] : undefined,
    pendingCustomerRequest: hasEnded({ status }) ? null : order.pendingCustomerRequest,
  };
}

/** New lines have to be cooked, so an order that was ready comes back to the kitchen. */
const reopened = (order: Order): Order =>
  order.status === 'ready' || order.status === 'served' ? withStatus(order, 'confirmed') : order;

const withTotals = (order: Order, settings: RestaurantSettings): Order => ({
  ...order,
  ...orderTotals(order, settings),
});

const withoutMark = ({ awaitingGuestQrAddonAccept, ...line }: OrderLine): OrderLine => line;

/** An order that staff made at a table counts as a guest's only while a guest's lines wait in it. */
const addOnSettled = (order: Order): Order => ({
  ...order,
  guestQrAddOnPending: false,
  customerTableQrOrder: order.customerTableQrOrder && isGuestOrder(order),
});

function acceptAddOn(order: Order): Order {
  // Devices tell the tickets of one order apart by the version in their keys, and know the newer one by it. So this ticket
  // needs the highest version.
  const newest = Math.max(
    ...order.qrOrderSegments.filter((one) => one.pendingAccept).map((one) => one.version),
  );
  const version = order.version > newest ? order.version + 1 : order.version;
  const accepted = (segment: QrOrderSegment): QrOrderSegment => ({
    ...segment,
    pendingAccept: false,
    items: segment.items.map(withoutMark),
    ...(segment.version === newest && { version, extensionNo: version - 1 }),
  });
  return addOnSettled({
    ...order,
    version,
    items: order.items.map(withoutMark),
    qrOrderSegments: order.qrOrderSegments.map((one) => (one.pendingAccept ? accepted(one) : one)),
  });
}

/** The order, and with `withAddOn` the lines that a guest added to it. Unchanged when nothing of that waits. */
export function accept(order: Order, settings: RestaurantSettings, { withAddOn = false } = {}): Order {
  const takesAddOn = withAddOn && addOnWaits(order);
  if (!awaitsAcceptance(order) && !takesAddOn) return order;
  const settled = takesAddOn ? withTotals(acceptAddOn(order), settings) : order;
  return { ...withStatus(settled, 'confirmed'), sendToKitchen: true, tableQrAcceptanceDeadlineAt: null };
}

/**
 * Drops the lines that a guest wanted to add. The reason stands in their segment alone: on the order it would hide every
 * later add-on.
 */
function refuseAddOn(order: Order, reason: string): Order {
  if (!order.guestQrAddOnPending) return order;
  const refused = (segment: QrOrderSegment): QrOrderSegment => ({
    ...segment,
    pendingAccept: false,
    items: [],
    rejectionReason: reason,
  });
  return addOnSettled({
    ...order,
    items: order.items.filter((line) => !line.awaitingGuestQrAddonAccept),
    qrOrderSegments: order.qrOrderSegments.map((one) => (one.pendingAccept ? refused(one) : one)),
  });
}

export function cancel(order: Order, reason = ''): Order {
  if (order.status === 'cancelled') return order;
  // Packed food that nobody has paid for may never be fetched: such an order can still be cancelled.
  if (isPaid(order) && (order.status === 'completed' || !isGuestOrder(order))) {
    throw conflict('This order is paid. It can not be cancelled.');
  }
  return {
    ...withStatus(refuseAddOn(order, reason), 'cancelled'),
    // The ticket that tells the kitchen needs a version of its own.
    version: order.version + 1,
    tableQrAcceptanceDeadlineAt: null,
    qrRejectionReason: reason || null,
    ...(order.orderType === 'pre-order' && { preOrderStatus: 'CANCELLED' }),
    payment: order.payment && { ...order.payment, refundDue: true },
  };
}

/** Refuses what waits: the whole order, or only the lines that a guest added to a running one. */
export const refuse = (order: Order, reason: string): Order =>
  addOnWaits(order) && !awaitsAcceptance(order) ? refuseAddOn(order, reason) : cancel(order, reason);

const isBehind = (status: OrderStatus, other: OrderStatus): boolean =>
  sequence.indexOf(status) < sequence.indexOf(other);

/** A status only moves forward: one that was reached or passed before changes nothing. A new one counts for all lines. */
export function advance(order: Order, status: OrderStatus): Order {
  if (order.status === 'cancelled') throw conflict('This order is cancelled.');
  // A completed order would free the table, and its bill would be lost: so it is only served.
  const isUnpaidAtTable = order.table !== null && !isPaid(order);
  const wanted = status === 'completed' && isUnpaidAtTable ? 'served' : status;
  const next = isBehind(wanted, order.status)
    ? order
    : {
        ...(isBehind(order.status, wanted) ? withStatus(order, wanted) : order),
        items: cookedLines(order.items, wanted),
      };
  return wanted === status || hasEnded(order) ? next : { ...next, fulfillmentStage: 'packed' };
}

/**
 * A station begins its lines or has them ready. The order is on its way from the first station on, and ready after the
 * last of those that have a cook.
 */
export function cook(order: Order, status: 'preparing' | 'ready', station: string, staffed: Staffed): Order {
  if (order.status === 'cancelled') throw conflict('This order is cancelled.');
  if (stationLines(order, station, staffed).length === 0) return order;
  const items = cookedLines(order.items, status, (line) => stationOf(line, staffed) === station);
  const awaited = items.filter((line) => isForBoards(order, line) && staffed.has(stationOf(line, staffed)));
  const reached = awaited.every((line) => line.status === 'ready') ? 'ready' : 'preparing';
  return { ...(isBehind(order.status, reached) ? withStatus(order, reached) : order), items };
}

export function pay(order: Order, payment: Payment, billNumber: string): Order {
  const settled = refuseAddOn(order, 'ORDER_PAID');
  const paid: Order = {
    ...settled,
    payment,
    billNumber,
    paymentStatus: 'paid',
    paymentMethod: payment.method,
    // What a guest still wished can't change a bill that is paid.
    pendingCustomerRequest: null,
  };
  if (order.table) return withStatus(paid, 'completed');
  if (order.orderType !== 'pre-order') return paid;
  return { ...paid, preOrderStatus: order.preOrderStatus === 'COMPLETED' ? 'COMPLETED' : 'SCHEDULED' };
}

export function addStaffLines(order: Order, lines: OrderLine[], settings: RestaurantSettings): Order {
  if (!isOpen(order)) throw conflict('This order is closed. Start a new one.');
  const longer = {
    ...reopened(order),
    version: order.version + 1,
    items: [...order.items, ...lines],
    // The device that sends lines prints them itself, so they count as printed.
    lastPrintedItems: [...order.lastPrintedItems, ...lines],
  };
  return withTotals(longer, settings);
}

/** Lines that a guest adds to a running order; they cost nothing until staff accept them. */
export function addGuestLines(order: Order, added: OrderLine[], customerName: string, at: string): Order {
  const version = order.version + 1;
  const items = added.map((line) => ({ ...line, awaitingGuestQrAddonAccept: true }));
  const segment: QrOrderSegment = {
    kind: 'addon',
    version,
    extensionNo: version - 1,
    items,
    createdAt: at,
    pendingAccept: true,
    customerName,
  };
  return {
    ...order,
    version,
    guestQrAddOnPending: true,
    customerTableQrOrder: true,
    status: statusWithAddOn(order.status),
    items: [...order.items, ...items],
    qrOrderSegments: [...order.qrOrderSegments, segment],
  };
}

/**
 * Brings all lines of one name to a total quantity; what is taken goes from the newest lines first. More of what is being
 * cooked already is a line of its own, or the cook would make all of it once more.
 */
function withQuantity(lines: OrderLine[], name: string, quantity: number): OrderLine[] {
  const fits = (line: OrderLine) => line.snapshotName === name && !line.awaitingGuestQrAddonAccept;
  let excess = lines.filter(fits).reduce((sum, line) => sum + line.quantity, 0) - quantity;
  const changed = lines.toReversed().flatMap((line): OrderLine[] => {
    if (!fits(line) || excess === 0) return [line];
    const taken = Math.min(excess, line.quantity);
    excess -= taken;
    if (taken > 0 || line.status === 'pending') return [{ ...line, quantity: line.quantity - taken }];
    return [{ ...line, _id: newId(), quantity: -taken, status: 'pending' }, line];
  });
  return changed.toReversed().filter((line) => line.quantity > 0);
}

/** Carries out what a guest asked for. `newLine` makes a line of a dish that the order doesn't hold yet. */
export function acceptRequest(
  order: Order,
  request: CustomerRequest,
  settings: RestaurantSettings,
  newLine: (name: string, quantity: number) => OrderLine,
): Order {
  if (request.type === 'cancel') return cancel(order, 'CUSTOMER_REQUEST');
  let { items } = order;
  for (const { name, requestedQuantity } of [...request.removedItems, ...request.quantityChanges]) {
    items = withQuantity(items, name, requestedQuantity);
  }
  const added = request.addedItems.map(({ name, requestedQuantity }) => newLine(name, requestedQuantity));
  items = [...items, ...added];
  const changed = {
    ...(linesBeyond(items, order.items).length > 0 ? reopened(order) : order),
    version: order.version + 1,
    items,
    pendingCustomerRequest: null,
  };
  return withTotals(changed, settings);
}

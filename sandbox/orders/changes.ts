import type { PersonRef } from '../accounts/types';
import type { World } from '../core/world';
import { noteStatusChange } from '../crew/work';
import { keepCustomer } from '../customers/arise';
import { announceTicket } from '../printJobs/announce';
import { guestTicketKey, linesOnPaper, queueTicket, trimTickets } from '../printJobs/tickets';
import type { PrintJob } from '../printJobs/types';
import { deductForOrder } from '../stock/movements';
import { callBackFromStations, dueMs, sendToStations, stationsWithCook } from './kitchen';
import { portionsOf } from './lines';
import { orderView } from './record';
import {
  awaitsAcceptance,
  hasEnded,
  isGuestOrder,
  isPaid,
  kitchenLines,
  linesBeyond,
  placeLabel,
} from './rules';
import { stationLines, stationStatus } from './stations';
import type { Order, OrderLine } from './types';

/** Who caused a change. Null stands for a guest, or for the server itself. */
interface Cause extends Pick<PrintJob, 'kotPrinter' | 'kotPrinted'> {
  by: PersonRef | null;
  /** "staff": the lines that are new were typed by staff, whose device prints them itself. */
  newLines?: 'staff' | 'guest';
  /** When staff typed the new lines. Without a network they may reach the server hours later. */
  orderedAt?: string;
  /** The station whose cook has said how far it is. */
  station?: string;
  /** The guest scanned the code on the counter, not the store's. */
  isFromCounterCode?: boolean;
}

/**
 * Stores a new order and does everything that follows from it. With `changeOrder` this is the only way in which orders
 * are written, so no route can forget an event, a kitchen ticket or the stock.
 */
export function addOrder(world: World, record: Order, cause: Cause): Order {
  const order = world.orders.insert(record);
  const tell = (event: string, payload: unknown) =>
    world.events.toRestaurant(order.restaurantId, event, payload);
  tell('orderCreated', orderView(order));
  if (order.globalQrOrder) {
    const event = cause.isFromCounterCode ? 'COUNTER_ORDER_CREATED' : 'globalQrOrderCreated';
    tell(event, { order: orderView(order) });
    if (!awaitsAcceptance(order)) tell('orderAutoConfirmed', orderView(order));
  }
  if (awaitsAcceptance(order)) announceWaiting(world, order);
  followKitchen(world, order, { reached: kitchenLines(order), isAddOn: false, dropped: [], gone: [] }, cause);
  keepCustomer(world, order);
  return order;
}

/** Stores what became of an order. The same content again: nothing happens and nobody is told. */
export function changeOrder(world: World, order: Order, next: Order, cause: Cause): Order {
  const before = { ...order };
  const reached = linesBeyond(kitchenLines(next), kitchenLines(before));
  const dropped = linesBeyond(kitchenLines(before), kitchenLines(next));
  const gone = goneFromPaper(world, before, next, cause);
  const lastPrintedItems = linesBeyond(next.lastPrintedItems, gone);

  world.orders.patch(order, gone.length > 0 ? { ...next, lastPrintedItems } : next);
  if (order.updatedAt === before.updatedAt) return order;

  const tell = (event: string) => world.events.toRestaurant(order.restaurantId, event, orderView(order));
  tell('orderUpdated');
  if (order.status === 'cancelled' && before.status !== 'cancelled') tell('orderCancelled');
  if (waitingAddOns(order) > waitingAddOns(before)) announceWaiting(world, order);
  followKitchen(world, order, { reached, isAddOn: !awaitsAcceptance(before), dropped, gone }, cause);
  if (!isPaid(before)) keepCustomer(world, order);
  const staffed = stationsWithCook(world, order.restaurantId);
  const statusOf = (one: Order) =>
    cause.station ? stationStatus(one, stationLines(one, cause.station, staffed), world.now()) : one.status;
  noteStatusChange(world, { status: statusOf(before) }, { ...order, status: statusOf(order) }, cause.by);
  return order;
}

const waitingAddOns = (order: Order) => order.qrOrderSegments.filter((one) => one.pendingAccept).length;

/** Something of the order now waits for staff. A device in the background notices it by the push message. */
function announceWaiting(world: World, order: Order): void {
  if (order.customerTableQrOrder) {
    world.events.toRestaurant(order.restaurantId, 'guestTableQrAwaitingAcceptance', orderView(order));
  }
  // Only for the alert, so the order's id has another name here. With an `orderId` devices would print the order before
  // anybody has accepted it.
  world.push.send(order.restaurantId, {
    type: 'NEW_QR_ORDER',
    tableName: placeLabel(order),
    customerName: order.customerName,
    dispatchKey: order._id,
  });
}

/**
 * Printed lines that were taken off the order by a guest or by a cancellation: the kitchen has to hear of them, unless it
 * cooked them long ago or the order was packed.
 */
function goneFromPaper(world: World, before: Order, next: Order, cause: Cause): OrderLine[] {
  const isTold =
    !hasEnded(before) && (isGuestOrder(before) || cause.newLines === 'guest' || next.status === 'cancelled');
  const wanted = kitchenLines(next);
  if (!isTold || linesBeyond(kitchenLines(before), wanted).length === 0) return [];
  return linesBeyond(linesOnPaper(world, before), wanted).filter(({ _id }) => !before.offBoard[_id]);
}

interface KitchenChange {
  /** What the kitchen has to cook beyond what it had before. */
  reached: OrderLine[];
  /** The kitchen knew the order already, and gets more lines for it. */
  isAddOn: boolean;
  /** What it needn't cook any more. */
  dropped: OrderLine[];
  /** That of it which has to be taken back by a ticket. */
  gone: OrderLine[];
}

function followKitchen(world: World, order: Order, change: KitchenChange, cause: Cause): void {
  const { reached, isAddOn, dropped, gone } = change;
  const { by } = cause;
  const isStaffs = cause.newLines === 'staff';
  if (reached.length > 0) {
    if (deductsStock(world, order)) deductForOrder(world, order, portionsOf(reached), by);
    const kotType = isAddOn ? 'ADD' : 'NEW';
    const job = isStaffs ? undefined : queueGuestTicket(world, order, kotType, reached, by);
    if (isAddOn) announceAddOn(world, order, reached, job, by);
    if (job) announceTicket(world, job);
  }
  if (gone.length > 0) {
    announceTicket(world, queueGuestTicket(world, order, 'CANCEL', gone, by));
    callBackFromStations(world, order, gone, by);
  }
  // Only now, for what is just coming out of a printer had to be taken back.
  trimTickets(world, order, linesBeyond(dropped, gone));
  // A pre-order that isn't due yet comes to the boards later, by `sendDueOrders`.
  const due = dueMs(world, order);
  if (due <= world.tickedAtMs) {
    const toCook = reached.filter(({ _id }) => !order.offBoard[_id]);
    // One that was taken without a network may come late, too: its first ticket was printed before it was time to cook.
    const known = Date.parse(cause.orderedAt ?? order.createdAt) < due ? { by } : cause;
    sendToStations(world, order, toCook, { ...known, hasStationTickets: isStaffs });
  }
}

function deductsStock(world: World, { restaurantId, deductsStock }: Order): boolean {
  const { rawMaterialManagement } = world.restaurants.get(restaurantId, restaurantId).settings;
  return (
    deductsStock && rawMaterialManagement.enabled && rawMaterialManagement.autoDeductOnOrderStart !== false
  );
}

const queueGuestTicket = (
  world: World,
  order: Order,
  kotType: PrintJob['kotType'],
  lines: OrderLine[],
  by: PersonRef | null,
): PrintJob =>
  queueTicket(world, order, {
    kotType,
    dispatchKey: guestTicketKey(order._id, kotType, order.version),
    version: order.version,
    lines,
    actorUserId: by?._id ?? null,
  });

function announceAddOn(
  world: World,
  order: Order,
  addOnItems: OrderLine[],
  job: PrintJob | undefined,
  by: PersonRef | null,
): void {
  const { restaurantId, _id, orderNumber, version, customerName } = order;
  world.events.toRestaurant(restaurantId, 'orderAddOn', {
    orderId: _id,
    orderNumber,
    dispatchKey: guestTicketKey(_id, 'ADD', version),
    version,
    extensionNo: version - 1,
    tableName: placeLabel(order),
    customerName,
    kotType: 'ADD',
    addOnItems,
    // The device of the user named here doesn't print the lines again. So a guest's lines don't name who has accepted them:
    // that device has to print them.
    ...(job ? { printJobId: job._id } : { origin: 'staff_pos', staffLocalKot: true, actorUserId: by?._id }),
  });
}

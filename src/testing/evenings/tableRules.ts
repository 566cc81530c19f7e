import { mainRestaurantId, otherRestaurantId, seedId } from '@sandbox/core/seeding';
import { orderView } from '@sandbox/orders/record';
import { isOpen } from '@sandbox/orders/rules';
import type { Order } from '@sandbox/orders/types';
import type { InternalAxiosRequestConfig } from 'axios';
import type { PosOrder } from '@/domain/orders/types';
import type { ClosingOutcome } from '@/domain/tables/dineIn/dineInActions';
import { linesOfOrder } from '@/domain/tables/dineIn/dineInRows';
import type { TableRow } from '@/domain/tables/types';
import type { Place } from '../devices/device';
import type { WaiterTablet } from '../devices/waiterTablet';
import { RandomRun } from './randomRun';

export const PLACES: Record<Place, { restaurantId: string; tables: string[]; till: number }> = {
  ours: { restaurantId: mainRestaurantId, tables: [seedId('tables', 1), seedId('tables', 2)], till: 2 },
  theirs: {
    restaurantId: otherRestaurantId,
    tables: [seedId('tables', 101), seedId('tables', 102)],
    till: 10,
  },
};

/** A dish that was typed once: its name is found again on tickets, bills and in the server's books. */
export interface Dish {
  name: string;
  place: Place;
  tableId: string;
  tablet: WaiterTablet;
  isSent: boolean;
  isPrinted: boolean;
  /** Its table was freed before the server heard of the dish, which may then never happen. */
  isFreed: boolean;
}

/** An order that somebody collected or freed on a tablet. */
export interface Closing {
  tablet: WaiterTablet;
  place: Place;
  tableId: string;
  kind: 'pay' | 'free';
  key: string;
  orderId: string;
  /** What was collected. */
  amount: number;
  atMs: number;
  /** What this tablet had sent for the order. */
  dishes: Dish[];
  /** How many dishes had been typed by then: all later ones are for the next guests. */
  dishCount: number;
  /** The user was told that it is done. */
  isConfirmed: boolean;
  /** The server refused, and the user was told so; or the app ended before the user was told anything. */
  isOff: boolean;
}

/** What the people at one tablet see and remember. */
export interface Waiter {
  tablet: WaiterTablet;
  tables: TableRow[];
  /** The table that was last tapped. */
  tapped: string | null;
  active: string | null;
  /** For each table: the order that it showed, and whether somebody has tapped it since. */
  shown: Map<string, { orderId: string | null; isTapped: boolean }>;
  /** Typed and not sent. */
  typed: Dish[];
  /** Tables that are being freed, which throws away dishes that were typed there and not sent. */
  freed: string[];
  /** Tables that are just being collected or freed. */
  closing: Set<string>;
  again: (() => Promise<ClosingOutcome>) | null;
  /** The alerts that people have read, also before the last start of the app. */
  alerts: string[];
  /** The device failed to store the tables, and hasn't stored them since. */
  isUnsaved: boolean;
  /** The first event that this app can hear: earlier ones came before its start. */
  firstCopy: number;
}

/**
 * What must hold at the tables whatever happens:
 * - what was printed in the kitchen stands on one bill, once: of its restaurant, of its table;
 * - what was only typed stays where it was typed;
 * - a payment comes after everything that was sent for its order;
 * - an order that was collected or freed is not collected again, gets nothing of the next guests and never comes back;
 * - nothing frees an order that nobody meant;
 * - nothing of one restaurant reaches another;
 * - what the user was told as done is done, though the app was ended;
 * - what the device fails to store, the next pass in the background stores;
 * - money is booked as of the moment when it was collected;
 * - the books hold no less than was collected for an order, if it runs on until it is paid;
 * - whoever collected another amount, or in another way, than the books hold, was told both;
 * - only a tap changes the active table, or the order that a table shows;
 * - in the end everything has reached the server, and the tables show what the server has.
 */
export abstract class TableWitness extends RandomRun {
  protected readonly dishes: Dish[] = [];
  protected readonly closings: Closing[] = [];

  protected ordersOf(place: Place): Order[] {
    return this.bench.world.orders.all(PLACES[place].restaurantId);
  }

  protected openOrders(place: Place): Order[] {
    return this.ordersOf(place).filter(isOpen);
  }

  /** All orders that hold the dish. An order that holds it twice is listed twice. */
  protected ordersWith({ name }: Dish): Order[] {
    return this.bench.world.orders
      .everything()
      .flatMap((order) => order.items.filter((line) => line.snapshotName === name).map(() => order));
  }

  protected isSameOrder(order: Order, orderId: string): boolean {
    return order._id === orderId || `local:${order.clientOrderId}` === orderId;
  }

  protected checkClosing({ tablet, orderId, kind }: Closing): void {
    const earlier = this.closings.find(
      (one) => one.tablet === tablet && one.orderId === orderId && !one.isOff && one.kind === 'pay',
    );
    if (kind === 'pay' && earlier) this.fail(`${tablet.name} collects ${orderId} a second time`);
  }

  /** A payment comes after all that the tablet had sent for its order, and nothing of one restaurant reaches another. */
  protected checkRequest(
    { method, url = '', data, headers }: InternalAxiosRequestConfig,
    tablet: string,
  ): void {
    const place = placeOfToken(String(headers.get('Authorization')));
    if (!place) return;
    const other = place === 'ours' ? 'theirs' : 'ours';
    const foreign = [...PLACES[other].tables, ...this.ordersOf(other).map(({ _id }) => _id)];
    const text = `${url} ${data ?? ''}`;
    if (foreign.some((id) => text.includes(id))) this.fail(`${tablet} asks the wrong restaurant: ${text}`);
    if (method !== 'put' || !url.endsWith('/mark-paid')) return;
    const { clientPaymentId } = JSON.parse(String(data));
    const order = this.ordersOf(place).find(({ payment }) => payment?.clientPaymentId === clientPaymentId);
    const closing = this.closings.find(({ key }) => key === clientPaymentId);
    if (!order || !closing) return;
    for (const dish of closing.dishes) {
      const [holder, ...more] = this.ordersWith(dish);
      if (!holder || more.length > 0 || (holder !== order && isOpen(holder))) {
        this.fail(
          `${dish.name} is not once on the bill ${order._id}, but on ${[holder, ...more].map((one) => one?._id)}`,
        );
      }
    }
  }

  protected checkTablet(waiter: Waiter): void {
    // The failure may have happened inside the app, which caught it.
    if (this.failure) throw this.failure;
    this.checkTyped(waiter);
    this.checkShown(waiter);
  }

  protected checkTyped(waiter: Waiter): void {
    const { tablet, typed } = waiter;
    const { tableOrders } = tablet.app.tables();
    const isThere = ({ tableId, name }: Dish) =>
      tableOrders[tableId]?.items.some((line) => line.menuItem.name === name) === true;
    waiter.typed = typed.filter(
      (dish) => !dish.isSent && (isThere(dish) || !waiter.freed.includes(dish.tableId)),
    );
    const lost = waiter.typed.find((dish) => !isThere(dish));
    if (lost) this.fail(`${tablet.name} has lost ${lost.name} before it was sent`);
  }

  protected checkShown(waiter: Waiter): void {
    const { tablet, tapped, active, shown } = waiter;
    const { activeTableId, tableOrders } = tablet.app.tables();
    if (activeTableId !== active && active && activeTableId && activeTableId !== tapped) {
      this.fail(`${tablet.name} is at ${activeTableId} by itself`);
    }
    waiter.active = activeTableId;

    const { tables } = PLACES[tablet.place];
    for (const [tableId, { orderId, sentItems }] of Object.entries(tableOrders)) {
      if (!tables.includes(tableId)) this.fail(`${tablet.name} shows a table of another restaurant`);
      const booked = this.ordersOf(tablet.place).find(({ _id }) => _id === orderId)?.items ?? [];
      const own = this.dishes.filter((dish) => dish.tablet === tablet && dish.isSent);
      const wiped = own.find(
        ({ name }) =>
          booked.some((line) => line.snapshotName === name) &&
          !sentItems.some((line) => line.menuItem.name === name),
      );
      if (wiped) this.fail(`${wiped.name} is missing on the bill that ${tablet.name} shows`);
      const before = shown.get(tableId);
      if (before?.orderId === orderId) continue;
      const order = this.ordersOf(tablet.place).find(({ _id }) => _id === before?.orderId);
      const isServerId = orderId !== null && !orderId.startsWith('local:');
      if (order && isOpen(order) && isServerId && !before?.isTapped) {
        this.fail(`${tablet.name} shows ${orderId} in place of ${before?.orderId} by itself`);
      }
      // The order only gets its number from the server, which may happen without a tap. An earlier tap still counts.
      const isTapped = before?.isTapped === true && before.orderId?.startsWith('local:') === true;
      shown.set(tableId, { orderId, isTapped });
      if (orderId) this.checkNotClosed(tablet, orderId);
    }
  }

  protected checkNotClosed(tablet: WaiterTablet, orderId: string): void {
    const order = this.ordersOf(tablet.place).find((one) => this.isSameOrder(one, orderId));
    const isShown = (one: Closing) =>
      one.orderId === orderId || (order !== undefined && this.isSameOrder(order, one.orderId));
    const closing = this.closings.find((one) => one.tablet === tablet && !one.isOff && isShown(one));
    const isWaiting = tablet.app.tables().writes.some(({ key }) => key === closing?.key);
    // An order that is still open may be shown again: the server has refused to close it.
    if (closing && (isWaiting || !order || !isOpen(order))) this.fail(`${orderId} is back on ${tablet.name}`);
  }

  protected checkBooks(place: Place): void {
    for (const dish of this.dishes.filter((one) => one.place === place)) {
      const orders = this.ordersWith(dish);
      const [order] = orders;
      const least = dish.isPrinted && !dish.isFreed ? 1 : 0;
      const most = dish.isSent ? 1 : 0;
      if (orders.length < least || orders.length > most)
        this.fail(`${dish.name} was sold ${orders.length} times`);
      if (order && (order.restaurantId !== PLACES[place].restaurantId || order.table?._id !== dish.tableId)) {
        this.fail(`${dish.name} is on the bill of somebody else`);
      }
    }
    for (const closing of this.closings.filter((one) => one.place === place && !one.isOff)) {
      const order = this.ordersOf(place).find((one) => this.isSameOrder(one, closing.orderId));
      if (!order) continue;
      if (closing.isConfirmed && isOpen(order)) this.fail(`${order._id} was closed and runs on`);
      const later = this.dishes.slice(closing.dishCount).filter(({ tablet }) => tablet === closing.tablet);
      const strange = later.find((dish) => this.ordersWith(dish).includes(order));
      if (strange) this.fail(`${strange.name} of the next guests is on the bill ${order._id}`);
    }
    const freed = this.closings.filter(({ kind }) => kind === 'free');
    for (const order of this.ordersOf(place)) {
      if (order.status === 'cancelled' && !freed.some(({ orderId }) => this.isSameOrder(order, orderId))) {
        this.fail(`Nobody wanted to free ${order._id}`);
      }
    }
  }

  /** Where the server has booked a payment in another way, or not at all, the user must have been told both amounts. */
  protected checkPayments(place: Place, { tablet, alerts }: Waiter): void {
    for (const { kind, isOff, isConfirmed, key, orderId, amount, atMs, ...closing } of this.closings) {
      if (kind !== 'pay' || isOff || !isConfirmed || closing.place !== place || closing.tablet !== tablet)
        continue;
      const orders = this.ordersOf(place);
      const order =
        orders.find(({ payment }) => payment?.clientPaymentId === key) ??
        orders.find((one) => this.isSameOrder(one, orderId));
      const booked = order?.payment;
      // By the tablet's clock as its last sign-in has set it, to the second.
      if (booked?.clientPaymentId === key && Math.abs(Date.parse(booked.at) - atMs) > 2_000)
        this.fail(
          `What ${tablet.name} collected at ${new Date(atMs).toISOString()} is booked at ${booked.at}`,
        );
      if (booked?.clientPaymentId === key && order?._id === orderId && booked.amount < amount)
        this.fail(
          `${tablet.name} collected ₹${amount} for ${order!._id}, of which only ₹${booked.amount} is booked`,
        );
      if (!order || (booked?.method === 'cash' && booked.amount === amount)) continue;
      const words = [`₹${amount}`, booked ? `₹${booked.amount}` : ''];
      if (!alerts.some((text) => words.every((word) => text.replaceAll(',', '').includes(word))))
        this.fail(
          `${tablet.name} doesn't tell that ${words[0]} for ${order._id} is booked as ${words[1] || 'nothing'}`,
        );
    }
  }

  /** What the tables show is what the server has. */
  protected checkRows({ place, app }: WaiterTablet): void {
    for (const [tableId, row] of Object.entries(app.tables().tableOrders)) {
      if (row.orderId === null) continue;
      const order = this.ordersOf(place).find(({ _id }) => _id === row.orderId);
      if (!order || !isOpen(order) || order.table?._id !== tableId)
        this.fail(`${row.orderId} doesn't run any more`);
      const shown = row.sentItems.map((line) => `${line.quantity} ${line.menuItem.name}`);
      const booked = linesOfOrder(orderView(order) as PosOrder).map(
        (line) => `${line.quantity} ${line.menuItem.name}`,
      );
      if (shown.join() !== booked.join()) this.fail(`${row.orderId} shows ${shown}, has ${booked}`);
    }
  }
}

function placeOfToken(authorization: string): Place | null {
  const claims = authorization.split('.')[1];
  if (!claims) return null;
  const { rid } = JSON.parse(Buffer.from(claims, 'base64url').toString());
  return rid === mainRestaurantId ? 'ours' : 'theirs';
}

import { mainRestaurantId, otherRestaurantId } from '@sandbox/core/seeding';
import type { Order } from '@sandbox/orders/types';
import type { Bench } from '@sandbox/testing/bench';
import type { InternalAxiosRequestConfig } from 'axios';
import type { SaleChoices } from '@/domain/checkout/types';
import type { CartLine } from '@/domain/orders/types';
import { round2 } from '@/utils/money';
import type { Place } from '../devices/device';
import { Till } from '../devices/till';
import { RandomRun } from './randomRun';

/** A dish that was typed once. By its name it is found again in the till, in the books and on paper. */
export interface Dish {
  name: string;
  place: Place;
  /** The device had stored it, so it must not get lost any more. */
  isStored: boolean;
  /** Staff have thrown it away, or somebody from the other restaurant has signed in and found the till empty. */
  mayBeGone: boolean;
  /** The app ended before the device had stored its sale, so it may be in the cart and in the books. */
  mayBeTwice: boolean;
}

export interface Sale {
  id: string;
  tappedAtMs: number;
  place: Place;
  dishes: string[];
  /** "3 D1 at 33.33" */
  lines: string[];
  total: number;
  discount: number;
  /** For the kitchen: it may tell of an allergy. */
  note: string;
  choices: SaleChoices;
  /** What the books may have as its way of paying: more than one when the device forgot that money was taken. */
  methods: string[];
  /** When staff may have taken the money. */
  paidAtMs: number[];
  isAnswered: boolean;
  isRefused: boolean;
  /** The server had it before the device: if the app ends then, its lines may be back in the cart. */
  isUnsafe: boolean;
  /** The app ended before the sale was finished. */
  isCut: boolean;
  isStored: boolean;
  /** Of a guest who paid later. */
  isPaymentStored: boolean;
  /** The app ended before the device had stored the sale. */
  isForgotten: boolean;
}

const RESTAURANTS = { ours: mainRestaurantId, theirs: otherRestaurantId };
export const ORDERS_KEY = '@tavolex/offline_orders/';
export const UNFINISHED_KEY = '@tavolex/unfinished_sales/';

/**
 * What must hold at the counter whatever happens:
 * 1. a sale that was tapped is in its restaurant's books once, as it was tapped, or staff were told that it failed and have its
 *    lines back;
 * 2. a line is in one place: in the cart, in a held order or in a sale;
 * 3. "done" and "syncing" are told only of what the server has or the device has stored;
 * 4. a sale has one set of papers, and a refused one none. After an end of the app staff decide;
 * 5. a sale and its money are in the books of the day on which they came in;
 * 6. what staff typed for the kitchen goes there with the guest's order, also when all his dishes are exchanged.
 */
export abstract class CounterWitness extends RandomRun {
  protected readonly dishes = new Map<string, Dish>();
  protected readonly sales: Sale[] = [];
  protected readonly till = new Till(this.around);
  protected hasPaperFailed = false;
  protected hasStorageFailed = false;
  /** The app has read what the device had stored of the till. */
  protected isTillRead = false;

  constructor(bench: Bench, random: () => number) {
    super(bench, random);
    this.around.onServed = (request) => this.checkServed(request);
    this.till.onTold = (title, subtitle) => {
      this.log.push(`told: ${title}, ${subtitle}`);
      this.guard(() => this.checkWords(title, subtitle));
    };
  }

  protected get cart() {
    return this.till.app.useCartStore.getState();
  }

  protected get holds() {
    return this.till.app.useHoldOrderStore.getState();
  }

  protected readonly inCart = () => this.cart.items.map(nameOf);
  protected readonly inHolds = () => this.holds.holdOrders.flatMap(({ items }) => items.map(nameOf));
  protected readonly isSignedIn = () => this.till.app.useAuthStore.getState().user !== null;

  /** Keeps a failure that happens inside the app, which might catch it: the next check throws it again. */
  protected guard(check: () => void): void {
    try {
      check();
    } catch (error) {
      this.failure ??= error as Error;
    }
  }

  protected readonly ordersOf = ({ id }: Sale): Order[] =>
    this.bench.world.orders.everything().filter(({ clientOrderId }) => clientOrderId === id);

  protected papersOf({ dishes }: Sale): string[] {
    const isOf = ({ items }: { items: readonly { name: string }[] }) =>
      items.map(({ name }) => name).join() === dishes.join();
    return [
      ...this.around.tickets.filter(isOf).map(() => 'KOT'),
      ...this.around.bills.filter(isOf).map(() => 'Bill'),
    ];
  }

  protected checkServed({ method, url, data }: InternalAxiosRequestConfig): void {
    if (method !== 'post' || url !== '/orders') return;
    const { clientOrderId } = JSON.parse(String(data));
    const sale = this.sales.find(({ id }) => id === clientOrderId);
    if (!sale || this.till.storage.get(ORDERS_KEY + clientOrderId)?.startsWith('{')) return;
    sale.isUnsafe = true;
    const isSlow = this.around.nowMs - sale.tappedAtMs >= 2_000;
    if (!isSlow && !this.hasStorageFailed)
      this.guard(() => this.fail(`${sale.id} was sent before it was stored`));
  }

  protected check(): void {
    if (this.failure) throw this.failure;
    const { app, place } = this.till;
    this.noteStored();
    // A paper also fails when the printer is busy with another one for too long.
    this.hasPaperFailed ||= app.device.calls.some(({ args }) => / not printed$/.test(String(args[0])));
    const { offlineOrders } = app.useOfflineStore.getState();
    const inTexts = [...this.till.storage]
      .filter(([key]) => /cart|hold|offline_orders/.test(key))
      .map(([, text]) => text)
      .join();
    const places = new Map<string, Set<string>>();
    const put = (name: string | undefined, where: string) => {
      if (!name) return;
      const known = places.get(name) ?? new Set();
      places.set(name, known.add(where));
    };
    for (const name of this.inCart()) put(name, 'the cart');
    for (const { id, items } of this.holds.holdOrders) {
      const isBack = id === this.holds.activeHoldId;
      for (const line of items) put(nameOf(line), isBack ? 'the cart' : `held order ${id}`);
    }
    for (const { id, payload } of offlineOrders)
      for (const { name } of payload.items) put(name, `sale ${id}`);
    for (const { clientOrderId, items } of this.bench.world.orders.everything()) {
      for (const { snapshotName } of items) put(snapshotName, `sale ${clientOrderId}`);
    }

    for (const dish of this.dishes.values()) {
      const found = [...(places.get(dish.name) ?? [])];
      dish.isStored ||= inTexts.includes(`"${dish.name}"`);
      if (found.length > 1 && !dish.mayBeTwice) this.fail(`${dish.name} is in ${found.join(' and in ')}`);
      if (found.length === 0 && this.isTillRead) {
        if (dish.isStored && !dish.mayBeGone) this.fail(`${dish.name} is gone`);
        dish.mayBeGone = true;
      }
      const isHere = found[0] === 'the cart' || found[0]?.startsWith('held');
      if (isHere && this.isSignedIn() && dish.place !== place)
        this.fail(`${place} finds ${dish.name} in the till`);
    }
  }

  protected checkWords(title: string, subtitle: string): void {
    const { offlineOrders } = this.till.app.useOfflineStore.getState();
    const number = /^Invoice (.+)/.exec(`${title}`)?.[1] ?? /^Invoice (.+)/.exec(subtitle)?.[1];
    if (number && !this.bench.world.orders.everything().some(({ billNumber }) => billNumber === number)) {
      this.fail(`Told of an invoice that nobody has: ${number}`);
    }
    if (title.endsWith('syncing')) {
      const isTrue = offlineOrders.some(
        ({ id, status }) => status === 'pending' && this.till.storage.has(ORDERS_KEY + id),
      );
      if (!isTrue) this.fail('Told of a sale on its way, and there is none');
    }
  }

  protected noteStored(): void {
    for (const sale of this.sales) {
      const stored = this.till.storage.get(ORDERS_KEY + sale.id);
      sale.isStored ||= stored?.startsWith('{') === true;
      sale.isPaymentStored ||= stored?.includes('"payment":') === true;
    }
  }

  protected checkBooks(sale: Sale): void {
    const { id, place, dishes, lines, total, discount, note, choices, methods } = sale;
    const orders = this.ordersOf(sale);
    const [order] = orders;
    // Nor is a sale missing when the app ended just as its lines were put back into the cart.
    const isForgotten = (sale.isForgotten || sale.isCut) && !order;
    if (!sale.isRefused && !isForgotten) {
      if (!order || orders.length > 1) this.fail(`${id} was booked ${orders.length} times`);
      const isAsTapped =
        order.restaurantId === RESTAURANTS[place] &&
        order.items
          .map(({ quantity, snapshotName, price }) => `${quantity} ${snapshotName} at ${price}`)
          .join() === lines.join() &&
        order.discountAmount === round2(discount) &&
        (order.customerNotes ?? '') === note &&
        methods.includes(order.paymentMethod ?? 'pay_later') &&
        (order.paymentStatus === 'paid') === (order.paymentMethod !== null) &&
        order.totalAmount === total &&
        isOnDayOf(order.createdAt, [sale.tappedAtMs]) &&
        (!order.payment || isOnDayOf(order.payment.at, sale.paidAtMs));
      if (!isAsTapped) this.fail(`${id} was booked in another way: ${JSON.stringify(order)}`);
    }
    if (sale.isRefused && order) this.fail(`${id} has failed, and was booked after all`);
    const papers = this.papersOf(sale);
    const wanted = [choices.printKot && 'KOT', choices.printBill && 'Bill'].filter(Boolean);
    // If the app ended meanwhile, its lines may have been back in the cart and sold a second time.
    const isCut = this.sales.some((one) => one.isCut && one.dishes.some((name) => dishes.includes(name)));
    const isRight =
      isCut ||
      (this.hasPaperFailed ? new Set(papers).size === papers.length : papers.join() === wanted.join());
    if (!sale.isRefused && !isRight) this.fail(`${id} wants ${wanted} and has ${papers}`);
  }
}

/** A guest may pay some minutes after the sale, and both count as one moment. Only the night lasts hours. */
const isOnDayOf = (time: string, timesMs: readonly number[]): boolean =>
  timesMs.some((ms) => Math.abs(Date.parse(time) - ms) < 3_600_000);

export const nameOf = ({ menuItem }: CartLine): string => String(menuItem.name);

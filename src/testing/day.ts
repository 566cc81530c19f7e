import { mainRestaurantId, otherRestaurantId } from '@sandbox/core/seeding';
import type { Order } from '@sandbox/orders/types';
import type { Bench } from '@sandbox/testing/bench';
import type { InternalAxiosRequestConfig } from 'axios';
import type { StartedSale } from '@/domain/checkout/checkout';
import type { SaleChoices } from '@/domain/checkout/types';
import type { CartLine } from '@/domain/orders/types';
import { round2 } from '@/utils/money';
import { Till } from './dayTill';
import type { Place } from './device';
import { type Step, Surroundings } from './surroundings';

/*
 * A day at the counter, as chance has it: requests, replies, papers and the device's storage fail, the server refuses, the app
 * is ended between any two steps, the tablet changes hands, fingers tap twice. What must hold whatever happens:
 * 1. a sale that was tapped is in its restaurant's books once, as it was tapped, or staff were told that it failed and have its
 *    lines back;
 * 2. a line is in one place: in the cart, in a held order or in a sale;
 * 3. "done" and "syncing" are told only of what the server has or the device has stored;
 * 4. a sale has one set of papers, and a refused one none. After an end of the app staff decide.
 */

/** Typed once: its name is found again in the till, in the books and on paper. */
interface Dish {
  name: string;
  place: Place;
  /** The device had stored it: from then on it can't get lost. */
  isStored: boolean;
  /** Staff have thrown it away, or another restaurant has found the till empty. */
  mayBeGone: boolean;
  /** The device had failed to store its sale when the app ended. */
  mayBeTwice: boolean;
}

interface Sale {
  id: string;
  tappedAtMs: number;
  place: Place;
  dishes: string[];
  total: number;
  discount: number;
  choices: SaleChoices;
  isAnswered: boolean;
  isRefused: boolean;
  /** The server had it before the device: after an end of the app its lines may be back in the cart. */
  isUnsafe: boolean;
  /** The app ended before it was finished. */
  isCut: boolean;
  isStored: boolean;
  /** The app ended before the device had stored it. */
  isForgotten: boolean;
}

const RESTAURANTS = { ours: mainRestaurantId, theirs: otherRestaurantId };
const ORDERS_KEY = '@tavolex/offline_orders/';
const UNFINISHED_KEY = '@tavolex/unfinished_sales/';

export class Day {
  private readonly log: string[] = [];
  private readonly dishes = new Map<string, Dish>();
  private readonly sales: Sale[] = [];
  private readonly around: Surroundings;
  private readonly till: Till;
  /** How often anything fails today. */
  private readonly badness: number;
  private readonly storageBadness: number;
  private readonly refusals: number;
  private hasPaperFailed = false;
  private hasStorageFailed = false;
  /** What the device keeps of the till is in the app. */
  private isTillRead = false;
  private failure: Error | null = null;

  constructor(
    private readonly bench: Bench,
    private readonly random: () => number,
  ) {
    this.around = new Surroundings(bench, random);
    this.till = new Till(this.around);
    this.badness = this.pick([0, 0.05, 0.2, 0.6]);
    this.storageBadness = this.pick([0, 0, 0.1, 0.5]);
    this.refusals = this.pick([0, 0.1, 0.4]);
    this.around.onServed = (request) => this.checkServed(request);
    this.till.onTold = (title, subtitle) => {
      this.log.push(`told: ${title}, ${subtitle}`);
      this.guard(() => this.checkWords(title, subtitle));
    };
  }

  /** Resolves with the number of sales. */
  async run(steps: number): Promise<number> {
    const { world } = this.bench;
    for (const kind of [world.orders, world.printJobs, world.notifications, world.holds]) kind.replaceAll([]);
    world.repeats.clear();
    world.faults.clear();
    world.log.clear();
    this.till.keepSession('ours');
    await this.start();
    for (let step = 0; step < steps; step++) {
      await this.happen();
      await this.around.settle();
      this.check();
    }
    await this.finish();
    return this.sales.length;
  }

  // -------------------------------------------------------------------------------------------------------------- chance

  private pick<T>(items: readonly T[]): T {
    return items[Math.floor(this.random() * items.length)]!;
  }

  private async happen(): Promise<void> {
    const { steps } = this.around;
    const chance = this.random();
    if (chance < 0.55 && steps.length > 0) return this.go(this.pick(steps));
    if (chance < 0.62) {
      const ms = this.pick([20, 300, 1_500, 6_000, 40_000]);
      this.log.push(`${ms} ms pass`);
      return this.around.advance(ms);
    }
    if (chance < 0.67) return this.disturb();
    const act = this.pick([
      ...[this.type, this.type, this.type, this.sell, this.serve, this.serve, this.serve, this.serve],
      ...[this.hold, this.resume, this.resume, this.split, this.merge, this.clear, this.answer, this.recover],
    ]);
    act.call(this);
  }

  private go(step: Step): Promise<void> {
    const { name } = step;
    const isPaper = name.includes('print ');
    const isLocal = /^(save|load|remove)/.test(name);
    const isFailing = this.random() < (isLocal ? this.storageBadness : this.badness);
    const how = !isFailing ? 'well' : isLocal || isPaper || this.random() < 0.6 ? 'lost' : 'broken';
    if (isPaper && how !== 'well') this.hasPaperFailed = true;
    if (isLocal && how !== 'well') this.hasStorageFailed = true;
    if (name === 'POST /orders' && how === 'well' && this.random() < this.refusals) {
      const status = this.pick([400, 404, 409, 422]);
      this.log.push(`refused with ${status}`);
      this.bench.world.faults.add({ method: 'POST', path: '/orders', status, body: { message: 'Not now' } });
    }
    this.log.push(`${name}: ${how}`);
    return step.go(how);
  }

  private async disturb(): Promise<void> {
    const chance = this.random();
    if (chance < 0.4) {
      this.log.push(this.till.isOnline ? 'offline' : 'online');
      this.till.setOnline(!this.till.isOnline);
    } else if (chance < 0.8) {
      await this.restart();
    } else {
      await this.signIn(this.pick(['ours', 'theirs']));
    }
  }

  private async restart(): Promise<void> {
    this.log.push('— the app is ended and started —');
    const { unfinished } = this.till.app.useOfflineStore.getState();
    this.till.end();
    await this.around.settle();
    this.noteStored();
    for (const sale of this.sales) {
      const isLeft = this.till.storage.get(UNFINISHED_KEY + sale.id)?.startsWith('{') === true;
      sale.isCut ||= isLeft || !sale.isAnswered || unfinished.some(({ id }) => id === sale.id);
      if (sale.isStored) continue;
      sale.isForgotten = true;
      if (sale.place !== this.till.place) this.giveUp(sale.dishes);
      if (sale.isUnsafe) for (const name of sale.dishes) this.dishes.get(name)!.mayBeTwice = true;
    }
    await this.start();
  }

  private noteStored(): void {
    for (const sale of this.sales) {
      sale.isStored ||= this.till.storage.get(ORDERS_KEY + sale.id)?.startsWith('{') === true;
    }
  }

  private giveUp(names: readonly string[]): void {
    for (const name of names) this.dishes.get(name)!.mayBeGone = true;
  }

  private async signIn(place: Place): Promise<void> {
    this.log.push(`sign-in: ${place}`);
    if (place !== this.till.place) this.giveUp([...this.dishes.keys()].filter((name) => !this.isSold(name)));
    await this.till.signIn(place);
  }

  private isSold(name: string): boolean {
    const { offlineOrders } = this.till.app.useOfflineStore.getState();
    const stored = [...this.till.storage]
      .filter(([key]) => key.startsWith(ORDERS_KEY) && !this.isTillRead)
      .map(([, text]) => text);
    return [
      JSON.stringify(offlineOrders),
      ...stored,
      JSON.stringify(this.bench.world.orders.everything()),
    ].some((text) => text.includes(`"${name}"`));
  }

  private async start(): Promise<void> {
    this.isTillRead = false;
    await this.till.start();
    const { app } = this.till;
    app.openTill({
      prefix: 'last of all',
      restore: () => {
        this.isTillRead = true;
      },
    });
  }

  // ------------------------------------------------------------------------------------------------------ what staff do

  private get cart() {
    return this.till.app.useCartStore.getState();
  }

  private get holds() {
    return this.till.app.useHoldOrderStore.getState();
  }

  private readonly inCart = () => this.cart.items.map(nameOf);
  private readonly inHolds = () => this.holds.holdOrders.flatMap(({ items }) => items.map(nameOf));
  private readonly isSignedIn = () => this.till.app.useAuthStore.getState().user !== null;

  private type(): void {
    if (!this.isSignedIn()) return;
    const name = `D${this.dishes.size + 1}`;
    const price = this.pick([10, 33.33, 120]);
    this.log.push(`types ${name} at ${this.till.place}`);
    this.dishes.set(name, {
      name,
      place: this.till.place,
      isStored: false,
      mayBeGone: false,
      mayBeTwice: false,
    });
    this.cart.addItem({ _id: `custom-${name}`, name, price }, this.pick([1, 1, 3]));
    if (this.random() < 0.1) this.cart.setOrderDiscountAmount(this.pick([5, 1_000]));
  }

  private serve(): void {
    this.type();
    this.sell();
  }

  private sell(): void {
    if (!this.isSignedIn()) return;
    const choices: SaleChoices = {
      paymentMethod: this.pick(['cash', 'upi', 'pay_later']),
      printBill: this.random() < 0.7,
      printKot: this.random() < 0.7,
      sendReceipt: false,
      deliveryMode: 'device_share',
    };
    const { place, app } = this.till;
    const total = this.cart.getTotal();
    const discount = Math.min(total, this.cart.orderDiscountAmount);
    const started = app.startSale(choices);
    if (!started) return;
    if (app.startSale(choices)) this.fail('A double tap sells twice');
    const { id, lines } = started.sale;
    const dishes = lines.map(nameOf);
    this.log.push(`sells ${dishes} as ${id}`);
    const flags = {
      isAnswered: false,
      isRefused: false,
      isUnsafe: false,
      isCut: false,
      isStored: false,
      isForgotten: false,
    };
    const sale: Sale = {
      id,
      tappedAtMs: this.around.nowMs,
      place,
      dishes,
      total,
      discount,
      choices,
      ...flags,
    };
    this.sales.push(sale);
    void this.follow(started, sale);
  }

  private async follow({ answered }: StartedSale, sale: Sale): Promise<void> {
    const refusal = await answered;
    sale.isAnswered = true;
    if (refusal === null) return;
    this.log.push(`${sale.id} has failed`);
    sale.isRefused = true;
    this.guard(() => {
      if (this.ordersOf(sale).length > 0) this.fail(`${sale.id} is booked and has failed`);
      if (this.papersOf(sale).length > 0) this.fail(`${sale.id} has failed and has papers`);
    });
  }

  private hold(): void {
    if (this.till.app.holdCart()) this.log.push('holds the cart');
  }

  private resume(): void {
    const hold = this.holds.holdOrders[0] && this.pick(this.holds.holdOrders);
    // Staff are asked before lines are replaced.
    if (!hold || this.cart.items.length > 0) return;
    this.log.push(`resumes ${hold.items.map(nameOf)}`);
    const snapshot = this.holds.restoreHoldOrder(hold.id);
    if (snapshot) this.cart.applyHoldSnapshot(snapshot);
  }

  private split(): void {
    const line = this.cart.items[0];
    if (line && this.till.app.splitCart(new Set([this.till.app.dineInLineKey(line)]))) {
      this.log.push(`splits ${nameOf(line)} off`);
    }
  }

  private merge(): void {
    const hold = this.till.app.holdsToMerge()[0];
    if (!hold || !this.isSignedIn()) return;
    this.log.push(`merges ${hold.items.map(nameOf)}`);
    this.till.app.mergeHoldIntoCart(hold.id);
  }

  private clear(): void {
    if (this.random() < 0.7) return;
    const gone = this.inCart().filter((name) => !this.inHolds().includes(name));
    this.log.push(`clears ${gone}`);
    this.giveUp(gone);
    this.cart.clearLineItems();
  }

  private answer(): void {
    this.till.answer(this.pick(['Skip', 'Print']));
  }

  private recover(): void {
    void this.till.app.runOnlineRecovery();
  }

  // --------------------------------------------------------------------------------------------------------- the rules

  private fail(what: string): never {
    this.failure ??= new Error(`${what}\n${this.log.join('\n')}`);
    throw this.failure;
  }

  /** The app may catch what is thrown in its midst. */
  private guard(check: () => void): void {
    try {
      check();
    } catch (error) {
      this.failure ??= error as Error;
    }
  }

  private readonly ordersOf = ({ id }: Sale): Order[] =>
    this.bench.world.orders.everything().filter(({ clientOrderId }) => clientOrderId === id);

  private papersOf({ dishes }: Sale): string[] {
    const isOf = ({ items }: { items: readonly { name: string }[] }) =>
      items.map(({ name }) => name).join() === dishes.join();
    return [
      ...this.around.tickets.filter(isOf).map(() => 'KOT'),
      ...this.around.bills.filter(isOf).map(() => 'Bill'),
    ];
  }

  private checkServed({ method, url, data }: InternalAxiosRequestConfig): void {
    if (method !== 'post' || url !== '/orders') return;
    const { clientOrderId } = JSON.parse(String(data));
    const sale = this.sales.find(({ id }) => id === clientOrderId);
    if (!sale || this.till.storage.get(ORDERS_KEY + clientOrderId)?.startsWith('{')) return;
    sale.isUnsafe = true;
    const isSlow = this.around.nowMs - sale.tappedAtMs >= 2_000;
    if (!isSlow && !this.hasStorageFailed)
      this.guard(() => this.fail(`${sale.id} was sent before it was stored`));
  }

  private check(): void {
    if (this.failure) throw this.failure;
    const { app, place } = this.till;
    this.noteStored();
    // Another print was under way for too long.
    this.hasPaperFailed ||= app.device.calls.some(({ args }) => args[0] === 'Not printed');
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

  private checkWords(title: string, subtitle: string): void {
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

  /** Everything works again: now all must find its way. */
  private async finish(): Promise<void> {
    this.log.push('— the end —');
    const { world } = this.bench;
    for (const place of ['theirs', 'ours'] as const) {
      world.faults.clear();
      this.till.setOnline(true);
      await this.calm();
      if (!this.sales.some((sale) => sale.place === place)) continue;
      await this.signIn(place);
      for (let round = 0; round < 6; round++) {
        this.recover();
        await this.calm();
        this.check();
      }
      for (const sale of this.sales.filter((one) => one.place === place)) this.checkBooks(sale);
    }
    const { unfinished } = this.till.app.useOfflineStore.getState();
    if (unfinished.length > 0) this.fail(`Not finished: ${unfinished.map(({ id }) => id)}`);
  }

  private async calm(): Promise<void> {
    for (let round = 0; round < 8; round++) {
      await this.around.calm();
      this.till.answer('Skip');
      await this.around.advance(6_000);
    }
    await this.around.calm();
  }

  private checkBooks(sale: Sale): void {
    const { id, place, dishes, total, discount, choices } = sale;
    const orders = this.ordersOf(sale);
    const [order] = orders;
    // Nor when the app ended just as its lines were back.
    const isForgotten = (sale.isForgotten || sale.isCut) && !order;
    if (!sale.isRefused && !isForgotten) {
      if (!order || orders.length > 1) this.fail(`${id} was booked ${orders.length} times`);
      const isAsTapped =
        order.restaurantId === RESTAURANTS[place] &&
        order.items.map(({ snapshotName }) => snapshotName).join() === dishes.join() &&
        order.discountAmount === round2(discount) &&
        (order.paymentMethod ?? 'pay_later') === choices.paymentMethod &&
        order.totalAmount >= round2(total - discount);
      if (!isAsTapped) this.fail(`${id} was booked in another way: ${JSON.stringify(order)}`);
    }
    const papers = this.papersOf(sale);
    const wanted = [choices.printKot && 'KOT', choices.printBill && 'Bill'].filter(Boolean);
    // After an end of the app its lines may have been back in the cart, and sold anew.
    const isCut = this.sales.some((one) => one.isCut && one.dishes.some((name) => dishes.includes(name)));
    const isRight =
      isCut ||
      (this.hasPaperFailed ? new Set(papers).size === papers.length : papers.join() === wanted.join());
    if (!sale.isRefused && !isRight) this.fail(`${id} wants ${wanted} and has ${papers}`);
  }
}

const nameOf = ({ menuItem }: CartLine) => String(menuItem.name);

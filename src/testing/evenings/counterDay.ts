import type { StartedSale } from '@/domain/checkout/checkout';
import type { SaleChoices } from '@/domain/checkout/types';
import { PAYMENT_METHODS } from '@/domain/orders/rules/payment';
import type { Place } from '../devices/device';
import type { Step } from '../devices/surroundings';
import { CounterWitness, nameOf, ORDERS_KEY, type Sale, UNFINISHED_KEY } from './counterRules';

const NIGHT_MS = 10 * 3_600_000;

/*
 * A day at the counter, as chance has it: requests, replies, papers and the device's storage fail, the server refuses, the app
 * is ended between any two steps, the tablet changes hands, fingers tap twice.
 */

export class CounterDay extends CounterWitness {
  protected readonly badness = this.pick([0, 0.05, 0.2, 0.6]);
  private readonly storageBadness = this.pick([0, 0, 0.1, 0.5]);
  private readonly refusals = this.pick([0, 0.1, 0.4]);
  /** There is one night at most: after a day held orders end. */
  private nightMs = NIGHT_MS;

  async run(steps: number): Promise<void> {
    this.emptyBooks();
    this.till.keepSession('ours');
    await this.start();
    for (let step = 0; step < steps; step++) {
      await this.happen();
      await this.around.settle();
      this.check();
    }
    await this.finish();
  }

  // -------------------------------------------------------------------------------------------------------------- chance

  private async happen(): Promise<void> {
    const { steps } = this.around;
    const chance = this.random();
    if (chance < 0.55 && steps.length > 0) return this.go(this.pick(steps));
    if (chance < 0.62) {
      const ms = this.pick([20, 300, 1_500, 6_000, 40_000, this.nightMs]);
      this.log.push(`${ms} ms pass`);
      if (ms !== NIGHT_MS) return this.around.advance(ms);
      // The tablet sleeps.
      this.around.nowMs += ms;
      this.nightMs = 0;
      return this.around.advance(0);
    }
    if (chance < 0.67) return this.disturb();
    const act = this.pick([
      ...[this.type, this.type, this.type, this.sell, this.serve, this.serve, this.serve, this.serve],
      ...[this.hold, this.resume, this.resume, this.split, this.merge, this.clear, this.answer, this.recover],
      ...[this.collect, this.collect],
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
      const isKept = this.till.storage.get(ORDERS_KEY + sale.id)?.startsWith('{') === true;
      const isPaidLater = sale.choices.paymentMethod === 'pay_later';
      if (isPaidLater && !sale.isPaymentStored) sale.methods.push('pay_later');
      if (sale.isRefused && isKept) {
        // The app was ended before the device had stored that the lines are back in the cart: so it finds a sale again.
        sale.isRefused = false;
        this.allowTwice(sale);
      }
      if (sale.isStored) continue;
      sale.isForgotten = true;
      if (sale.place !== this.till.place) this.giveUp(sale.dishes);
      if (sale.isUnsafe) this.allowTwice(sale);
    }
    await this.start();
  }

  private allowTwice({ dishes }: Sale): void {
    for (const name of dishes) this.dishes.get(name)!.mayBeTwice = true;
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
    if (this.random() < 0.2) this.cart.setOrderNotes(`Without nuts, with ${name}`);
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
    const discount = Math.min(this.cart.getTotal(), this.cart.orderDiscountAmount);
    const note = this.cart.orderNotes;
    const started = app.startSale(choices);
    if (!started) return;
    if (app.startSale(choices)) this.fail('A double tap sells twice');
    const { id, lines, billing } = started.sale;
    const dishes = lines.map(nameOf);
    this.log.push(`sells ${dishes} as ${id}`);
    const flags = {
      isAnswered: false,
      isRefused: false,
      isUnsafe: false,
      isCut: false,
      isStored: false,
      isPaymentStored: false,
      isForgotten: false,
    };
    const sale: Sale = {
      id,
      tappedAtMs: this.around.nowMs,
      place,
      dishes,
      lines: lines.map(({ quantity, price }, i) => `${quantity} ${dishes[i]} at ${price}`),
      total: billing.grandTotal,
      discount,
      note,
      choices,
      methods: [choices.paymentMethod],
      paidAtMs: choices.paymentMethod === 'pay_later' ? [] : [this.around.nowMs],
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

  /** A guest pays later, and the server may not have his sale yet. */
  private collect(): void {
    const { offlineOrders, awaited } = this.till.app.useOfflineStore.getState();
    const unpaid = this.sales.filter(({ id, place, choices }) => {
      const entry = offlineOrders.find((one) => one.id === id && !one.payment && !awaited.has(id));
      return entry && place === this.till.place && choices.paymentMethod === 'pay_later';
    });
    if (unpaid.length === 0 || !this.isSignedIn()) return;
    const sale = this.pick(unpaid);
    const paymentMethod = this.pick(PAYMENT_METHODS);
    this.log.push(`${paymentMethod} for ${sale.id}`);
    sale.methods = [...sale.methods.filter((method) => method !== 'pay_later'), paymentMethod];
    sale.paidAtMs.push(this.around.nowMs);
    void this.till.app.payWaitingSale(sale.id, {
      paymentMethod,
      collected: { from: sale.id, amount: sale.total },
    });
  }

  private hold(): void {
    if (this.till.app.holdCart()) this.log.push('holds the cart');
  }

  private resume(): void {
    const hold = this.holds.holdOrders[0] && this.pick(this.holds.holdOrders);
    // A cart with lines in it is left alone: the app asks staff before it replaces them, and nobody answers here.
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
    const { orderNotes } = this.cart;
    this.cart.clearLineItems();
    if (this.cart.orderNotes !== orderNotes) this.fail(`The kitchen isn't told "${orderNotes}"`);
  }

  private answer(): void {
    this.till.answer(this.pick(['Skip', 'Print']));
  }

  private recover(): void {
    void this.till.app.runOnlineRecovery();
  }

  /** From here on everything works, and all sales must reach the server. */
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
}

import { mainRestaurantId } from '@sandbox/core/seeding';
import type { Purchase } from '@sandbox/procurement/types';
import type { Bench } from '@sandbox/testing/bench';
import type { InternalAxiosRequestConfig } from 'axios';
import { isOfflineQueuedError } from '@/server/http/errors';
import { billOf, booksOf, deliveryOf, emptyStoreroom, Storeroom } from '../devices/storeroom';
import { RandomRun } from './randomRun';

const HOUR = 3_600_000;
const ADMINS = [1, 2, 4] as const;

/**
 * Goods that somebody has typed in once. They are found again in the stock by their quantity, and among the bills by their
 * numbers.
 */
interface Parcel {
  device: Storeroom;
  user: number;
  orderId: string;
  quantity: number;
  bills: string[];
  /** How much of the order had come, as the screen showed it at the tap. */
  shown: number;
  told: 'nothing' | 'saved' | 'waits' | 'refused' | 'failed';
}

interface Person {
  device: Storeroom;
  user: number;
  /** Orders, as the screen shows them. */
  screen: Map<string, Purchase>;
  /** Orders whose button is busy. */
  saving: Set<string>;
}

/**
 * An evening in which goods arrive, as chance has it: two devices and three users, of whom each may save what the other has
 * saved already; requests, replies and the device's storage fail, apps are ended between any two steps, hours pass offline.
 */
export class DeliveryEvening extends RandomRun {
  protected readonly badness = this.pick([0, 0.1, 0.3, 0.6]);
  private readonly startMs = this.around.nowMs;
  private readonly people: Person[] = ['A', 'B'].map((name, place) => ({
    device: new Storeroom(name, this.around),
    user: ADMINS[place]!,
    screen: new Map(),
    saving: new Set(),
  }));
  private readonly parcels: Parcel[] = [];
  private orders: Purchase[] = [];
  /** How much of an order had come when a device last asked. */
  private readonly asked = new Map<string, number>();

  constructor(bench: Bench, random: () => number) {
    super(bench, random);
    this.around.onServed = (request, device) => this.checkRequest(request, device.name);
  }

  async run(steps: number, orders: readonly Purchase[]): Promise<void> {
    this.orders = emptyStoreroom(this.bench, orders);
    for (const { device, user } of this.people) {
      device.keepSession(user);
      await device.start();
    }
    await this.around.calm();
    for (const person of this.people) this.look(person);
    for (let step = 0; step < steps; step++) {
      await this.happen();
      await this.around.settle();
      this.check();
    }
    await this.finish();
  }

  private async happen(): Promise<void> {
    const { steps } = this.around;
    const chance = this.random();
    if (chance < 0.6 && steps.length > 0) return this.endStep();
    const person = this.pick(this.people);
    if (chance < 0.63) return this.passTime();
    if (chance < 0.69) return this.disturb(person);
    if (chance < 0.72) return this.refuseNext();
    if (chance < 0.75) void person.device.app.sendDeliveries();
    else if (chance < 0.85) this.look(person);
    else this.receive(person);
  }

  private passTime(): void {
    // The server forgets repeated writes after two days. What happens then has tests of its own.
    const left = 40 * HOUR - (this.around.nowMs - this.startMs);
    const ms = Math.min(Math.max(0, left), this.pick([5_000, 40_000, 130_000, 3 * HOUR, 9 * HOUR]));
    this.log.push(`${ms} ms pass`);
    this.around.nowMs += ms;
    this.around.ring();
  }

  private async disturb(person: Person): Promise<void> {
    const { device } = person;
    const chance = this.random();
    if (chance < 0.4) {
      this.log.push(`${device.name} goes ${device.isOnline ? 'offline' : 'online'}`);
      device.setOnline(!device.isOnline);
    } else if (chance < 0.8) {
      this.log.push(`${device.name} is ended and started`);
      device.end();
      leave(person);
      await device.start();
    } else {
      await this.signIn(person, this.pick(ADMINS));
    }
  }

  private async signIn(person: Person, user: number): Promise<void> {
    this.log.push(`${user} signs in on ${person.device.name}`);
    person.user = user;
    leave(person);
    await person.device.signIn(user);
  }

  private refuseNext(): void {
    const [path, status] = this.pick([
      ['/purchase-entries', 400],
      ['/purchases/*/receive', 422],
      ['/purchases/*/receive', 403],
      ['/purchase-entries', 403],
    ] as const);
    this.log.push(`${status} comes next for ${path}`);
    this.bench.world.faults.add({ method: 'POST', path, status, body: { message: 'No.' } });
  }

  /** Reads the orders, as the screen does when it is opened. */
  private look({ device, screen }: Person): void {
    if (!device.isOnline) return;
    this.log.push(`${device.name} reads the orders`);
    for (const order of this.orders) screen.set(order._id, structuredClone(order));
  }

  private receive(person: Person): void {
    const { device, user, screen, saving } = person;
    const shown = screen.get(this.pick(this.orders)._id);
    const own = device
      .kept()
      .find(({ orderId, account }) => orderId === shown?._id && this.isUser(account.userId, user));
    // Right after a start, the app hasn't read yet what the device had stored: nobody types that fast.
    if (this.storedOn(device).length !== device.kept().length) return;
    // The screen offers nothing while a delivery waits.
    if (!shown || saving.has(shown._id) || (own && own.refused === null)) return;
    const refused = own && this.parcels.find(({ quantity }) => quantity === quantityOf(own));
    const isForBill = refused && own?.goodsInAt !== null;
    const quantity = isForBill ? refused.quantity : (this.parcels.length + 1) / 1000;
    const number = `${quantity}/${(refused?.bills.length ?? 0) + 1}`;
    const bill = this.random() < 0.7 || isForBill ? number : '';
    const parcel: Parcel = isForBill
      ? refused
      : { device, user, orderId: shown._id, quantity, bills: [], shown: 0, told: 'nothing' };
    if (!isForBill) this.parcels.push(parcel);
    // The refused delivery was shown on the screen, and is typed anew.
    if (refused) refused.told = 'refused';
    parcel.shown = shown.items[0]!.receivedQuantity;
    parcel.told = 'nothing';
    if (bill) parcel.bills.push(bill);
    this.log.push(
      `${user} on ${device.name} saves ${quantity} of ${shown._id.slice(-1)}, bill ${bill || '-'}`,
    );
    const delivery = deliveryOf(shown, quantity, bill ? billOf(bill, quantity) : null);
    saving.add(shown._id);
    const tell = (told: Parcel['told']) => {
      saving.delete(shown._id);
      this.log.push(`${user} on ${device.name} hears of ${quantity}: ${told}`);
      parcel.told = told;
      try {
        this.checkTold(parcel, bill);
      } catch {
        // The app mustn't see it; the next check throws it again.
      }
    };
    device.app.saveDelivery(delivery, `${quantity}-${number}`).then(
      () => tell('saved'),
      (error) =>
        tell(isOfflineQueuedError(error) ? 'waits' : /stock/.test(error.message) ? 'refused' : 'failed'),
    );
  }

  private isUser = (userId: string, user: number) => userId.endsWith(String(user));

  // --------------------------------------------------------------------------------------------------------------- rules

  private storedOn = (device: Storeroom): ReturnType<Storeroom['kept']> =>
    JSON.parse(device.storage.get('tavolex-deliveries-v1') ?? '[]');

  private entryOf = ({ device, quantity }: Parcel) =>
    this.storedOn(device).find((one) => quantityOf(one) === quantity);

  private countsOf({ quantity, bills }: Parcel) {
    const books = booksOf(this.bench);
    return {
      goods: books.goods.filter((one) => one === quantity).length,
      bills: books.bills.filter((one) => bills.includes(one!)).length,
    };
  }

  /**
   * Goods may only be sent while the screen showed all that had come: the rest may be the same goods, saved by somebody
   * else.
   */
  private checkRequest({ url = '', method, data }: InternalAxiosRequestConfig, device: string): void {
    this.checkSender(String(data));
    const [, id, isReceipt] = url.match(/^\/purchases\/([^/]+)(\/receive)?$/) ?? [];
    if (!id) return;
    const received = this.orders.find(({ _id }) => _id === id)!.items[0]!.receivedQuantity;
    const place = `${device} ${id}`;
    if (!isReceipt && /get/i.test(method ?? '')) this.asked.set(place, received);
    const quantity = isReceipt && JSON.parse(data).items[0]?.receivedQuantity;
    const parcel = this.parcels.find((one) => one.quantity === quantity);
    if (parcel && this.asked.get(place) !== parcel.shown) this.fail(`${quantity} is sent after others`);
  }

  private checkSender(body: string): void {
    // A request names the quantity "receivedQuantity" for goods and "qty" for a bill.
    const parcel = this.parcels.find(({ quantity }) => body.includes(`ty":${quantity},`));
    const sender = this.bench.world.log.list({}).at(-1)?.user;
    if (parcel && sender && !this.isUser(sender, parcel.user))
      this.fail(`${parcel.quantity} is sent by ${sender}`);
  }

  private check(): void {
    if (this.failure) throw this.failure;
    for (const parcel of this.parcels) {
      const { goods, bills } = this.countsOf(parcel);
      if (goods > 1) this.fail(`${parcel.quantity} came in ${goods} times`);
      if (bills > 1) this.fail(`${parcel.quantity} was billed ${bills} times`);
      if (bills > goods) this.fail(`${parcel.quantity} was billed and is not in stock`);
    }
  }

  private checkTold(parcel: Parcel, bill: string): void {
    const { goods, bills } = this.countsOf(parcel);
    const entry = this.entryOf(parcel);
    const { told, quantity } = parcel;
    if (told === 'saved' && (goods !== 1 || bills !== (bill ? 1 : 0))) {
      this.fail(`${quantity} is told to be in the books: ${goods} in stock, ${bills} bills`);
    }
    if (told === 'waits' && !entry) this.fail(`${quantity} is told to wait, and is not stored`);
    if (told === 'refused') {
      if (!entry?.refused) this.fail(`${quantity} is told to be refused, and would be sent again`);
      const isSaidToBeIn = /are in stock/.test(entry.refused);
      if (isSaidToBeIn !== goods > 0 || bills > 0) {
        this.fail(`${quantity}: "${entry.refused}", with ${goods} in stock and ${bills} bills`);
      }
    }
    // If it had been refused before, the message told then that its goods are in stock.
    if (told === 'failed' && goods + bills > 0 && !entry?.refused)
      this.fail(`${quantity} has failed, and is in the books`);
  }

  /** Everybody is back online, and nothing fails any more. */
  private async finish(): Promise<void> {
    this.log.push('the end');
    this.bench.world.faults.clear();
    for (const person of this.people) {
      person.device.setOnline(true);
      await this.around.calm();
      for (const user of ADMINS) {
        await this.signIn(person, user);
        await this.around.calm();
        void person.device.app.sendDeliveries();
        await this.around.calm();
      }
      const left = person.device.kept().filter(({ refused }) => refused === null);
      if (left.length > 0) this.fail(`Never delivered: ${JSON.stringify(left)}`);
    }
    this.check();
    for (const parcel of this.parcels) {
      const { goods, bills } = this.countsOf(parcel);
      const isGivenBack = this.entryOf(parcel)?.refused;
      const isWhole = goods === 1 && bills === Math.min(1, parcel.bills.length);
      const wasPromised = parcel.told === 'saved' || parcel.told === 'waits';
      if (wasPromised && !isWhole && !isGivenBack) {
        this.fail(`${parcel.quantity} got lost: ${goods} in stock, ${bills} bills`);
      }
    }
    const stock = booksOf(this.bench).goods.reduce((sum, quantity) => sum + quantity, 0);
    const received = this.bench.world.purchases
      .all(mainRestaurantId)
      .reduce((sum, { items }) => sum + items.reduce((all, item) => all + item.receivedQuantity, 0), 0);
    if (Math.abs(stock - received) > 1e-6) this.fail(`${received} received, ${stock} in stock`);
  }
}

function leave({ screen, saving }: Person): void {
  screen.clear();
  saving.clear();
}

const quantityOf = ({ goods }: ReturnType<Storeroom['kept']>[number]) => goods.items[0]?.receivedQuantity;

/*
 * Plays a random evening on a sandbox server and then compares what two tablets hold with what
 * that server has. The sandbox world is the truth: its events reach the tablets as JSON over their
 * live lines, while the steps of requests and replies pass through a hook that delays or loses
 * them. The run takes turns between moving the simulated clock on and doing something by chance,
 * at the other till or at a tablet. Lists are compared only at the end, after faults have stopped
 * and waiting writes are cleared, because a tablet may rightly lag behind until then.
 */
import { isDeepStrictEqual } from 'node:util';
import { mainRestaurantId, seedId } from '@sandbox/core/seeding';
import { orderView } from '@sandbox/orders/record';
import { isOpen } from '@sandbox/orders/rules';
import type { Order } from '@sandbox/orders/types';
import { ordersByTable, tableRow } from '@sandbox/tables/rows';
import type { Bench, Caller } from '@sandbox/testing/bench';
import { isOrderPaidOnServer } from '@/domain/orders/rules/payment';
import type { PosOrder } from '@/domain/orders/types';
import type { TableRow } from '@/domain/tables/types';
import { entityId } from '@/utils/ids';
import { LiveTablet } from '../devices/liveTablet';
import { RandomRun } from './randomRun';

/**
 * The place in this list plus one is also the table number that a guest's order names.
 */
const TABLES = [1, 2, 3].map((number) => seedId('tables', number));
const PEOPLE = [3, 6];
const TILL = 2;
const SECOND = 1_000;
const MINUTE = 60 * SECOND;
/** The app asks for the day's figures every two minutes, and they show what a broken line has kept from it. */
const QUIET_MS = 6 * MINUTE;

/**
 * Two tablets that follow the restaurant over a bad live line: the Wi-Fi drops, also twice in a row, lines break and nobody
 * notices for a while, the server lets a device into its room late or never, lists are slow, requests get lost, apps are
 * ended. After some quiet minutes each tablet must show every order and every table as the server has them.
 */
export class LiveEvening extends RandomRun {
  private readonly tablets: LiveTablet[];
  private readonly pickers = new Map<LiveTablet, () => void>();
  private readonly till: Caller;
  /** How often requests and replies get lost tonight. */
  protected readonly badness = this.pick([0, 0, 0.05, 0.2]);
  /**
   * How often the Wi-Fi drops tonight, a line breaks, or an app is ended. On some evenings never: the app reads everything
   * anew after a gap, which would hide other faults.
   */
  private readonly gaps = this.pick([0, 0.02, 0.06]);
  /**
   * Read anew at each step, so setting it ends delays and losses for all steps that come later.
   */
  private isOver = false;
  private dishes = 0;

  constructor(bench: Bench, random: () => number) {
    super(bench, random);
    const { world } = bench;
    world.options.accessSeconds = 1_000_000;
    this.emptyBooks();
    const restaurant = world.restaurants.get(mainRestaurantId, mainRestaurantId);
    const qrOrderMode = this.pick(['SINGLE_ORDER_PER_TABLE', 'SHARED_SEATING'] as const);
    const autoAcceptTableQrOrders = this.random() < 0.3;
    world.restaurants.patch(restaurant, {
      settings: { ...restaurant.settings, qrOrderMode, autoAcceptTableQrOrders },
    });
    this.till = bench.as(TILL);
    // Only steps named "reply…" or like "GET /…" can be lost, the others are just late. With a
    // badness of 0.2 about one in five of them goes wrong. The fate is drawn when the step comes
    // up, so one that is already under way keeps its fate when the evening is over.
    this.around.onStep = (step) => {
      const isLost = !this.isOver && this.random() < this.badness && /^(reply|[A-Z]+ \/)/.test(step.name);
      const ms = this.isOver ? 40 : this.pick([40, 40, 40, 300, 4_000]);
      const fate = isLost ? this.pick(['lost', 'broken'] as const) : 'well';
      void this.around.after(ms, () => void this.around.atOnce(() => step.go(fate)));
    };
    this.tablets = PEOPLE.map(
      (_person, place) =>
        new LiveTablet('AB'[place]!, this.around, () => this.pick([50, 50, 50, 2_000, 8_000, null])),
    );
    // The payload becomes text at the moment of the event and is parsed once per tablet. Without
    // that, the tablets would share objects with the server and with each other, and a later
    // change there would show up on a screen that never heard of it.
    world.events.toRestaurant = (id, event, payload) => {
      if (id !== mainRestaurantId) return;
      const text = JSON.stringify(payload ?? null);
      for (const { liveLine } of this.tablets) liveLine.hear(event, JSON.parse(text), 40);
    };
  }

  async run(steps: number): Promise<void> {
    for (const [place, tablet] of this.tablets.entries()) {
      tablet.keepSession(PEOPLE[place]!);
      await this.start(tablet);
    }
    // Time passes before each act, so an act may still be under way when the next one begins.
    for (let step = 0; step < steps; step += 1) {
      await this.around.advance(this.pick([50, 500, 5 * SECOND, 20 * SECOND, MINUTE]));
      await this.happen();
    }
    await this.finish();
  }

  private async start(tablet: LiveTablet): Promise<void> {
    this.note(`${tablet.name} is started`);
    // The open tables belong to the app that ends here. If their entry stayed, the next turn would
    // close the old ones instead of opening them in the new app.
    this.pickers.get(tablet)?.();
    this.pickers.delete(tablet);
    // Not awaited: the steps of the start are let go by the simulated clock, which the next line
    // moves on. A step of four seconds may still be under way when the menu is opened.
    void tablet.start();
    await this.around.advance(2 * SECOND);
    await tablet.openMenu(mainRestaurantId);
  }

  /** The orders for which staff at this tablet would take money. */
  private unpaidOn(tablet: LiveTablet): string[] {
    const unpaid = this.shownOrders(tablet).filter((order) => !isOrderPaidOnServer(order));
    // Whatever is a table's current order counts, without a look at its payment. Orders may be in
    // the result twice, which doesn't matter as it is only searched.
    const atTables = this.rowsOf(tablet)?.map(({ currentOrder }) => currentOrder) ?? [];
    return [...unpaid, ...atTables].map(entityId);
  }

  private async startAgain(tablet: LiveTablet): Promise<void> {
    const unpaid = this.unpaidOn(tablet);
    // Noted before the wait below, so that the device has had time to store all that is compared
    // later. An order that is paid in the list but still stands at a table isn't among them.
    const paid = this.shownOrders(tablet)
      .map(entityId)
      .filter((id) => !unpaid.includes(id));
    // The device stores its lists every few seconds.
    await this.around.advance(8 * SECOND);
    // Without Wi-Fi the app has only what the device stored. A gap of eight seconds or more can
    // outlast the five seconds until the check; after one of a second the app may have read the
    // lists again.
    if (this.random() < 0.5) this.dropWifi(tablet);
    await this.start(tablet);
    await this.around.advance(3 * SECOND);
    // An order that has vanished from the screen is no failure here, only one that was paid and is
    // now offered for payment.
    const wrong = this.unpaidOn(tablet).find((id) => paid.includes(id));
    if (wrong) this.fail(`${tablet.name} shows ${wrong} as unpaid again`);
  }

  private note(text: string): void {
    this.log.push(`${new Date(this.around.nowMs).toISOString().slice(11, 23)} ${text}`);
  }

  private async happen(): Promise<void> {
    // The three kinds of gaps share the lowest part of the range. At 0.06 they take what is below
    // 0.18, and the other till has the rest up to 0.65; at 0 it has all of that. Three times the
    // highest rate must stay well below 0.65, or nothing would happen elsewhere.
    const chance = this.random();
    const tablet = this.pick(this.tablets);
    if (chance < this.gaps) this.dropWifi(tablet);
    else if (chance < 2 * this.gaps) {
      this.note(`the line of ${tablet.name} breaks`);
      tablet.liveLine.break(this.pick([SECOND, 20 * SECOND, 45 * SECOND]));
    } else if (chance < 3 * this.gaps) {
      await this.startAgain(tablet);
    } else if (chance < 0.65) await this.elsewhere();
    else if (chance < 0.95) this.serve(tablet);
    else this.turnPicker(tablet);
  }

  /** Half the time the Wi-Fi comes back for some seconds only. */
  private dropWifi(tablet: LiveTablet): void {
    if (!tablet.isOnline) return;
    const turn = (isOnline: boolean) => {
      this.note(`${tablet.name} is ${isOnline ? 'online' : 'offline'}`);
      tablet.setOnline(isOnline);
    };
    const gapMs = () => this.pick([SECOND, 8 * SECOND, MINUTE]);
    const firstMs = gapMs();
    turn(false);
    this.around.after(firstMs, () => turn(true));
    if (this.random() < 0.5) return;
    // For example: offline for 8 s, online for 5 s, offline again at 13 s and back for good at 73
    // s. The longest case is 60 + 25 + 60 = 145 s, which the three minutes at the start of the end
    // must cover.
    const againMs = firstMs + this.pick([SECOND, 5 * SECOND, 25 * SECOND]);
    this.around.after(againMs, () => turn(false));
    this.around.after(againMs + gapMs(), () => turn(true));
  }

  private turnPicker(tablet: LiveTablet): void {
    // The stored function is also the mark that the tables are open on this tablet.
    const close = this.pickers.get(tablet);
    this.note(`${tablet.name} ${close ? 'closes' : 'opens'} the tables`);
    close?.();
    if (close) this.pickers.delete(tablet);
    else this.pickers.set(tablet, tablet.openPicker());
  }

  private orders = () => this.bench.world.orders.all(mainRestaurantId);

  private newDish(): { name: string; line: object } {
    this.dishes += 1;
    const name = `D${this.dishes}`;
    const id = `custom-${name}`;
    return { name, line: { menuItem: id, isCustom: true, customName: name, name, price: 10, quantity: 1 } };
  }

  /** The other till, and guests. */
  private async elsewhere(): Promise<void> {
    const tableId = this.pick(TABLES);
    // Without an order something new is begun, so the first act is always a new order. Closed
    // orders at tables drop out, while those without a table stay in the choice.
    const order = this.pick([undefined, ...this.orders().filter((one) => isOpen(one) || !one.table)]);
    const { line } = this.newDish();
    const items = [line];
    // These two only prepare a request, and nothing is sent until one is chosen. The paths without
    // an order's id are therefore never used.
    const put = (path: string, body: object) => () => this.till.put(`/orders/${order?._id}/${path}`, body);
    const post = (path: string, body: object) => () => this.till.post(path, body);
    const guestItems = [{ menuItem: this.bench.world.dishes.all(mainRestaurantId)[0]!._id, quantity: 1 }];
    const tableNumber = `${TABLES.indexOf(tableId) + 1}`;
    const guest = { via: 'table', tableNumber, customerName: 'Meera', items: guestItems };
    const fromStart: [string, () => Promise<unknown>][] = [
      [
        'a counter sale',
        post('/orders', { orderType: 'counter', items, paymentStatus: 'paid', paymentMethod: 'cash' }),
      ],
      ['an order at a table', post('/orders', { orderType: 'dine-in', tableId, items })],
      ['a guest’s order', post('/__sandbox/guest/order', guest)],
      ['a guest’s order, paid ahead', post('/__sandbox/guest/order', { ...guest, paid: true })],
    ];
    const later: typeof fromStart = [
      ['more dishes', post(`/orders/${order?._id}/add-items`, { items })],
      ['payment', put('mark-paid', { paymentMethod: 'card' })],
      ['acceptance', put('status', { status: 'confirmed', acceptGuestQrAddOns: true })],
      ['preparing', put('status', { status: 'preparing' })],
      ['served', put('status', { status: 'served' })],
      ['the end', put('status', { status: 'cancelled' })],
      ['a guest’s addition', post('/__sandbox/guest/add-on', { orderId: order?._id, items: guestItems })],
    ];
    const [what, act] = this.pick(order ? later : fromStart);
    this.note(`elsewhere: ${what} ${order?._id ?? ''}`);
    await this.around.atOnce(act);
  }

  /** Staff at the tablet. */
  private serve(tablet: LiveTablet): void {
    const { app } = tablet;
    const tableId = this.pick(TABLES);
    // What this tablet shows, which may be out of date or not there yet. Staff act on just that.
    const row = this.rowsOf(tablet)?.find((one) => entityId(one) === tableId);
    const act = this.pick(['order', 'order', 'collect', 'free', 'accept', 'sell'] as const);
    this.note(`${tablet.name}: ${act} at ${tableId.slice(-1)}`);
    const tables = app.useDineInStore.getState();
    // Requests get lost on purpose, so a failed act is no failure of the evening. What counts is
    // that tablet and server agree in the end.
    const ignore = () => undefined;
    if (act === 'order') {
      const { name } = this.newDish();
      // The dish is added without naming a table, so the table must be selected first.
      tables.selectTable(tableId, 'T');
      if (tables.addItemToTable({ _id: `custom-${name}`, name, price: 10 }))
        void app.sendLines(tableId, ignore).catch(ignore);
    } else if (act === 'collect') {
      void app.collectOrder(tableId, 'cash', ignore).catch(ignore);
    } else if (act === 'free') {
      const listedOrderId = entityId(row?.currentOrder) || null;
      void app.freeOrder(tableId, { listedOrderId }, ignore).catch(ignore);
    } else if (act === 'accept') {
      const order = row?.pendingCustomerQrOrder;
      if (order) void app.acceptOrderOfGuest(order as PosOrder, tableId).catch(ignore);
    } else {
      const { name } = this.newDish();
      void app.useOfflineStore
        .getState()
        .addOrder({
          orderType: 'counter',
          items: [{ menuItem: `custom-${name}`, name, price: 10, quantity: 1, notes: '' }],
          paymentMethod: 'cash',
          paymentStatus: 'paid',
          skipStockDeduction: true,
        })
        .then(() => app.syncSalesSoon());
    }
  }

  // --------------------------------------------------------------------------------------------------------------- the end

  private async finish(): Promise<void> {
    this.note('— the end —');
    // Wait until all gaps are over.
    await this.around.advance(3 * MINUTE);
    // From here on each new step takes 40 ms and goes well. The live lines keep their own delays,
    // and may still not be let into the room.
    this.isOver = true;
    // Open tables are read every minute, which would hide what the events have missed.
    for (const tablet of [...this.pickers.keys()]) this.turnPicker(tablet);
    // Must come before the last sale and the quiet time, since it changes orders itself.
    await this.clearTables();
    // A line over which nothing comes can only be noticed by the day's figures, so there must be a new sale.
    const { line } = this.newDish();
    const sale = { orderType: 'counter', items: [line], paymentStatus: 'paid', paymentMethod: 'cash' };
    await this.around.atOnce(() => this.till.post('/orders', sale));
    await this.around.advance(QUIET_MS);
    for (const tablet of this.tablets) this.checkOrders(tablet);
    for (const tablet of this.tablets) this.checkTables(tablet);
    // The tables were compared as events and figures had left them. Now they are opened, and the
    // list read on opening must agree as well.
    for (const tablet of this.tablets) this.turnPicker(tablet);
    await this.around.advance(2 * SECOND);
    for (const tablet of this.tablets) this.checkTables(tablet);
    for (const close of this.pickers.values()) close();
    for (const tablet of this.tablets) tablet.end();
  }

  /** An order that was paid before the server had it can only be sent once its table is free. */
  private async clearTables(): Promise<void> {
    const waiting = () => this.tablets.flatMap(({ app }) => app.useDineInStore.getState().writes);
    await this.around.advance(MINUTE);
    // Each round pays the open orders at tables for which a tablet still has writes, then gives it
    // a minute to send them. After twenty rounds it gives up without a word, and the check of the
    // orders reports what is left.
    for (let round = 0; round < 20 && waiting().length > 0; round += 1) {
      const tableIds = waiting().map(({ tableId }) => tableId);
      const open = this.orders().filter(
        (order) => isOpen(order) && tableIds.includes(order.table?._id ?? ''),
      );
      for (const { _id } of open) {
        this.note(`the other till collects ${_id}`);
        await this.around.atOnce(() => this.till.put(`/orders/${_id}/mark-paid`, { paymentMethod: 'card' }));
      }
      await this.around.advance(MINUTE);
    }
  }

  private rowsOf = ({ app }: LiveTablet) => app.queryClient.getQueryData<TableRow[]>(['tables', 'default']);

  /**
   * Takes only what the app has in its cache and asks for nothing, as a new request would repair
   * the very gap that is looked for.
   */
  private shownOrders = ({ app }: LiveTablet) =>
    app.queryClient.getQueryData(app.ordersTabQuery(24).queryKey)?.allOrders ?? [];

  private checkOrders(tablet: LiveTablet): void {
    const { name, app } = tablet;
    const shown = this.shownOrders(tablet);
    const booked = this.orders();
    const { writes } = app.useDineInStore.getState();
    if (writes.length > 0) this.fail(`${name} has something left to send: ${JSON.stringify(writes)}`);
    // Equal numbers, and every booked order found below, leave no room for a surplus or doubled
    // one. The sequence isn't compared.
    if (shown.length !== booked.length) this.fail(`${name} shows ${shown.length} of ${booked.length} orders`);
    for (const order of booked) {
      const row = shown.find(({ _id }) => _id === order._id);
      const other = row && differenceOf(row, order);
      if (!row || other) this.fail(`${name} shows ${order._id} with another ${other ?? 'id'}`);
    }
  }

  private checkTables(tablet: LiveTablet): void {
    const { world } = this.bench;
    const orders = ordersByTable(world, mainRestaurantId);
    for (const tableId of TABLES) {
      const table = world.tables.get(mainRestaurantId, tableId);
      const booked = factsOf(tableRow(world, table, orders.get(tableId) ?? []) as unknown as TableRow);
      const shown = factsOf(this.rowsOf(tablet)?.find((row) => entityId(row) === tableId));
      if (shown !== booked) this.fail(`${tablet.name} shows ${tableId.slice(-1)} as ${shown}, not ${booked}`);
    }
  }
}

/** The name of a member that isn't as the server has it. */
function differenceOf(row: PosOrder, order: Order): string | undefined {
  // Goes through JSON as a reply would, so that members without a value vanish and dates are text.
  // Members that only the tablet has are not looked at.
  const booked = JSON.parse(JSON.stringify(orderView(order)));
  return Object.keys(booked).find((name) => !isDeepStrictEqual(row[name as keyof PosOrder], booked[name]));
}

/**
 * Compares only the id and total of both orders and the number of active ones. A table that isn't
 * shown gives "undefined" as its number, and so differs from one that has a count.
 */
const factsOf = (row: TableRow | undefined): string =>
  [row?.currentOrder, row?.pendingCustomerQrOrder]
    .map((order) => `${entityId(order)} ${(order as PosOrder | null)?.totalAmount ?? ''}`)
    .concat(`${row?.activeOrderCount}`)
    .join(', ');

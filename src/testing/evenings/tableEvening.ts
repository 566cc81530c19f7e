/*
 * Drives two tablets by random numbers and writes down, apart from the app's own state, what each
 * waiter typed, tapped, sent and closed. In each step happen() ends a waiting request, moves the
 * clock, changes something elsewhere or lets a waiter act. What a waiter starts is mostly not
 * awaited, since later steps decide how its requests end. The dishes, closings and waiters
 * recorded on the way feed the checks inherited from TableWitness. finish() then reconnects the
 * tablets, delivers what is queued for one restaurant after the other and checks the result.
 */
import { mainRestaurantId } from '@sandbox/core/seeding';
import { orderView } from '@sandbox/orders/record';
import type { Bench, Caller } from '@sandbox/testing/bench';
import type { PosOrder } from '@/domain/orders/types';
import type { ClosingOutcome } from '@/domain/tables/dineIn/dineInActions';
import type { TableRow } from '@/domain/tables/types';
import { entityId } from '@/utils/ids';
import type { Place } from '../devices/device';
import type { Step } from '../devices/surroundings';
import { WaiterTablet } from '../devices/waiterTablet';
import { type Closing, PLACES, TableWitness, type Waiter } from './tableRules';

/*
 * An evening at two tables, as chance has it: two tablets, guests and another till work at once, requests and replies get
 * lost, apps are ended between any two steps, the tablets change hands. What must hold whatever happens is checked after
 * every step and at the end.
 */

const NIGHT_MS = 13 * 3_600_000;

/**
 * Joins the first two arguments of each recorded alert. The calls belong to the running app, so
 * they must be read before the tablet is ended.
 */
const alertsOn = ({ app }: WaiterTablet): string[] =>
  app.device.calls
    .filter(({ name }) => name === 'dialogs.alert')
    .map(({ args }) => args.slice(0, 2).join(': '));

export class TableEvening extends TableWitness {
  protected readonly badness = this.pick([0.05, 0.2, 0.6]);
  private readonly waiters: Waiter[];
  /**
   * Orders as they were at some moment, for hearEvent() to hand to a tablet later, when they may
   * be out of date.
   */
  private readonly copies: PosOrder[] = [];
  private readonly tills: Record<Place, Caller>;

  constructor(bench: Bench, random: () => number) {
    super(bench, random);
    this.waiters = ['A', 'B'].map((name) => ({
      tablet: new WaiterTablet(name, this.around),
      tables: [],
      tapped: null,
      active: null,
      shown: new Map(),
      typed: [],
      freed: [],
      closing: new Set(),
      again: null,
      alerts: [],
      isUnsaved: false,
      firstCopy: 0,
    }));
    // The other tills don't renew their sessions, so these must last all evening.
    bench.world.options.accessSeconds = 1_000_000;
    this.tills = { ours: bench.as(PLACES.ours.till), theirs: bench.as(PLACES.theirs.till) };
    // Checks each request at the moment it is served, which the check after each step would be too
    // late for.
    this.around.onServed = (request, device) => this.checkRequest(request, device.name);
  }

  async run(steps: number): Promise<void> {
    this.setUp();
    for (const waiter of this.waiters) {
      waiter.tablet.keepSession('ours');
      await this.start(waiter);
    }
    await this.around.calm();
    for (let step = 0; step < steps; step++) {
      await this.happen();
      await this.around.settle();
      for (const waiter of this.waiters) this.checkTablet(waiter);
    }
    await this.finish();
  }

  /**
   * The books must be emptied first: the days are then inserted into them, and the log line about
   * the mode comes last.
   */
  private setUp(): void {
    this.emptyBooks();
    for (const place of Object.values(PLACES)) this.setDay(place.restaurantId, true);
    this.changeSeating();
  }

  // ------------------------------------------------------------------------------------------------------------- chance

  private async happen(): Promise<void> {
    const { steps } = this.around;
    const chance = this.random();
    // Does what endStep() does, but also needs the step and its fate to note a failed save. With
    // no step waiting, these draws fall through to passTime().
    if (chance < 0.5 && steps.length > 0) {
      const step = this.pick(steps);
      const how = this.fateOf(step);
      this.log.push(`${step.device.name} ${step.name}: ${how}`);
      const waiter = this.waiters.find(({ tablet }) => tablet === step.device);
      // The latest save decides: one that succeeds clears what an earlier failure has set.
      if (waiter && step.name.startsWith('save ')) waiter.isUnsaved = how !== 'well';
      return step.go(how);
    }
    if (chance < 0.53) return this.passTime();
    if (chance < 0.63) return this.elsewhere();
    const waiter = this.pick(this.waiters);
    if (chance < 0.7) return this.disturb(waiter);
    // Repeating an act makes it likelier. Of the 20 entries 5 are order, so a waiter orders in a
    // quarter of the cases and collects in 3 of 20.
    const act = this.pick([
      ...[this.order, this.order, this.order, this.order, this.order, this.type, this.send],
      ...[this.collect, this.collect, this.collect, this.free, this.free, this.tryAgain, this.bill],
      ...[this.openTable, this.openTable, this.acceptGuest, this.readTables, this.hearEvent, this.sync],
    ]);
    // The methods were taken from the instance without being bound, so each needs this handed to
    // it.
    act.call(this, waiter);
  }

  /**
   * Saves are lost more rarely than replies and are never broken. At a badness of 0.6 a save is
   * lost in 0.6 × 0.3 = 18 % of the cases, a reply in 60 %, and another request is lost in 18 %
   * and broken in 42 %.
   */
  protected override fateOf({ name }: Step): 'well' | 'lost' | 'broken' {
    if (/^(load|remove) /.test(name) || this.random() > this.badness) return 'well';
    if (name.startsWith('save ')) return this.random() < 0.3 ? 'lost' : 'well';
    return name.startsWith('reply') || this.random() < 0.3 ? 'lost' : 'broken';
  }

  private passTime(): void {
    const ms = this.pick([20, 4_000, 20_000, 250_000, NIGHT_MS]);
    this.log.push(`${ms} ms pass`);
    // What was typed for guests who have left is dropped, but nothing that was sent.
    if (ms === NIGHT_MS) for (const waiter of this.waiters) waiter.typed = [];
    // The clock jumps before the timers ring, so whatever they start already sees the later time.
    this.around.nowMs += ms;
    this.around.ring();
  }

  /**
   * The network changes in 35 % of the cases, the app is restarted in 45 % and somebody signs in
   * at the other restaurant in 20 %.
   */
  private async disturb(waiter: Waiter): Promise<void> {
    const { tablet } = waiter;
    const chance = this.random();
    if (chance < 0.35) {
      this.log.push(`${tablet.name} goes ${tablet.isOnline ? 'offline' : 'online'}`);
      tablet.setOnline(!tablet.isOnline);
    } else if (chance < 0.8) {
      // Must come before end(): what was recorded as sent would otherwise be lost with the app,
      // and the checks would expect it at the server.
      await this.storeAgain(waiter);
      this.log.push(`${tablet.name} is ended and started`);
      waiter.alerts.push(...alertsOn(tablet));
      tablet.end();
      // The retry belongs to the app that has just ended.
      waiter.again = null;
      // Nobody was told that these closings went through, so they no longer count as certain.
      // Confirmed ones stay as they are.
      for (const closing of this.closings)
        closing.isOff ||= closing.tablet === tablet && !closing.isConfirmed;
      this.forget(waiter);
      await this.start(waiter);
    } else {
      const place = tablet.place === 'ours' ? 'theirs' : 'ours';
      this.log.push(`${tablet.name} signs in: ${place}`);
      await this.signIn(waiter, place);
    }
  }

  /**
   * What the device failed to store is lost if the app is ended right away. After a pass in the background it must be
   * stored.
   */
  private async storeAgain(waiter: Waiter): Promise<void> {
    const { tablet } = waiter;
    if (!waiter.isUnsaved) return;
    this.log.push(`${tablet.name} stores again`);
    void tablet.app.runDineInBackgroundSyncPass();
    // Lets go only of loads and saves of this tablet, up to its first save. All other steps keep
    // waiting for their own fate.
    for (let isSaved = false; !isSaved; ) {
      await this.around.settle();
      const step = this.around.steps.find(
        ({ device, name }) => device === tablet && /^(load|save) /.test(name),
      );
      // Writes are left but nothing is on its way to storage, so ending the app now would lose
      // them.
      if (!step && tablet.app.tables().writes.length > 0)
        this.fail(`${tablet.name} doesn't store again what it has failed to`);
      // Nothing is left to store: the server has it all.
      if (!step) break;
      await step.go();
      isSaved = step.name.startsWith('save ');
    }
    await this.around.settle();
    waiter.isUnsaved = false;
  }

  private async signIn(waiter: Waiter, place: Place): Promise<void> {
    // Signing in again at the same restaurant keeps the record, as the guests and tables are still
    // the same.
    if (place !== waiter.tablet.place) this.forget(waiter);
    await waiter.tablet.signIn(place);
  }

  private async start(waiter: Waiter): Promise<void> {
    const { tablet } = waiter;
    await tablet.start();
    // Subscribes to the app just started, so this has to be done again after each start.
    tablet.app.onTables(({ activeTableId, writes, releasedOrders }, before) => {
      // Where no table was active, any table may become it without a tap.
      if (activeTableId === null) waiter.active = null;
      // The server has refused to close the order, so the app shows it again and will tell the user.
      const runsOn = (one: Closing) => before.releasedOrders[one.orderId] && !releasedOrders[one.orderId];
      // An order that leaves the list counts as refused only if the list also gets shorter, say
      // from 2 to 1. If another order takes its place, the length stays 2 and no closing is called
      // off.
      const hasLess = Object.keys(releasedOrders).length < Object.keys(before.releasedOrders).length;
      for (const one of this.closings) one.isOff ||= one.tablet === tablet && hasLess && !!runsOn(one);
      // A dish counts as sent once it is in a queued write, not only when the server has answered.
      // From then on it must not get lost.
      const sent = writes.flatMap((write) => (write.kind === 'lines' ? write.body.items : []));
      for (const dish of this.dishes) dish.isSent ||= sent.some(({ name }) => name === dish.name);
    });
  }

  /**
   * Starts a new page for the waiter. closing and freed are replaced, not emptied, because a
   * close() still under way holds the old ones and compares the set to see that the page has
   * changed. Copies made before now are out of reach for hearEvent().
   */
  private forget(waiter: Waiter): void {
    Object.assign(waiter, { tables: [], tapped: null, active: null, typed: [] });
    Object.assign(waiter, { freed: [], closing: new Set(), firstCopy: this.copies.length });
    waiter.shown.clear();
  }

  /** What guests, another till and the manager do. */
  private async elsewhere(): Promise<void> {
    const { world } = this.bench;
    this.around.nowMs += 1;
    const place = this.pick(['ours', 'ours', 'ours', 'theirs'] as const);
    const { restaurantId, tables } = PLACES[place];
    // Mostly the first table, like the waiters, so that both sides meet there.
    const tableId = tables[this.random() < 0.85 ? 0 : 1]!;
    const open = this.openOrders(place).filter((order) => order.table?._id === tableId);
    const order = open.length > 0 ? this.pick(open) : undefined;
    // A branch that needs an order is passed over when the table has none. Without one, all draws
    // from 0.35 to 0.87 change the seating, and those above open or close the day if the whole
    // restaurant has no open order.
    const chance = this.random();
    if (chance < 0.35) {
      const tableNumber = world.tables.get(restaurantId, tableId).tableNumber;
      const dish = world.dishes.all(restaurantId)[0]!;
      this.log.push(`a guest orders at ${place} ${tableNumber}`);
      await this.tills[place].post('/__sandbox/guest/order', {
        via: 'table',
        restaurantId,
        tableNumber,
        customerName: 'Guest',
        items: [{ menuItem: dish._id, quantity: 1 }],
      });
    } else if (chance < 0.65 && order) {
      this.log.push(`another till collects ${order._id}`);
      await this.tills[place].put(`/orders/${order._id}/mark-paid`, { paymentMethod: 'card' });
    } else if (chance < 0.75 && order) {
      const body = { items: [{ menuItem: 'custom-till', name: 'Till', price: 1, quantity: 1 }] };
      this.log.push(`another till adds to ${order._id}`);
      await this.tills[place].post(`/orders/${order._id}/add-items`, body);
    } else if (chance < 0.82 && order) {
      const items = [{ menuItem: world.dishes.all(restaurantId)[1]!._id, quantity: 1 }];
      this.log.push(`a guest adds to ${order._id}`);
      await this.tills[place].post('/__sandbox/guest/add-on', { orderId: order._id, items });
    } else if (chance < 0.87) {
      this.changeSeating();
    } else if (order) {
      // A deep copy, so later changes of the order don't reach it and it can grow old.
      this.copies.push(JSON.parse(JSON.stringify(orderView(order))));
    } else if (this.openOrders(place).length === 0) {
      const isDayOpen = world.businessDays.all(restaurantId).some(({ status }) => status === 'open');
      this.log.push(`the day at ${place} ${isDayOpen ? 'ends' : 'begins'}`);
      this.setDay(restaurantId, !isDayOpen);
    }
  }

  private changeSeating(): void {
    const qrOrderMode = this.random() < 0.75 ? 'SINGLE_ORDER_PER_TABLE' : 'SHARED_SEATING';
    this.log.push(`mode ${qrOrderMode}`);
    const { world } = this.bench;
    const restaurant = world.restaurants.get(mainRestaurantId, mainRestaurantId);
    world.restaurants.patch(restaurant, { settings: { ...restaurant.settings, qrOrderMode } });
  }

  private setDay(restaurantId: string, isDayOpen: boolean): void {
    const { world } = this.bench;
    const restaurant = world.restaurants.get(restaurantId, restaurantId);
    world.restaurants.patch(restaurant, { settings: { ...restaurant.settings, businessDayEnabled: true } });
    // Drops the days of this restaurant and keeps those of the others, so that the one inserted
    // below is its only day.
    world.businessDays.replaceAll(
      world.businessDays.everything().filter((day) => day.restaurantId !== restaurantId),
    );
    world.businessDays.insert({
      restaurantId,
      businessDate: '2026-03-05',
      status: isDayOpen ? 'open' : 'closed',
      openedAt: new Date(this.around.nowMs).toISOString(),
      closedAt: isDayOpen ? null : new Date(this.around.nowMs).toISOString(),
      openedBy: null,
      notes: '',
      shifts: [],
    });
  }

  // -------------------------------------------------------------------------------------------------------- what staff do

  /** Mostly the first table, so that people get in each other's way. */
  private tableOf({ tablet }: Waiter): string {
    const [first = '', second = ''] = PLACES[tablet.place].tables;
    return this.random() < 0.85 ? first : second;
  }

  /** Notes a tap on a table, or the answer to it: after both, the table may show another order. */
  private tap({ shown }: Waiter, tableId: string): void {
    // A table that hasn't been shown yet has nothing to compare with, so the tap needs no note.
    const table = shown.get(tableId);
    if (table) table.isTapped = true;
  }

  /** Makes a table the active one, as a tap does before anything is typed or paid there. */
  private goTo(waiter: Waiter): string {
    const tableId = this.tableOf(waiter);
    this.tap(waiter, tableId);
    waiter.tapped = tableId;
    waiter.tablet.app.tables().selectTable(tableId, 'T');
    return tableId;
  }

  private type(waiter: Waiter): void {
    const { tablet } = waiter;
    const tableId = this.goTo(waiter);
    // The number makes the name unique across tablets and restaurants. Later on, sent and printed
    // lines are matched to their dish by this name alone.
    const name = `L${this.dishes.length + 1}`;
    this.log.push(`${tablet.name} types ${name} at ${tableId.slice(-3)}`);
    // The app has refused the line, so no dish is recorded and the next one gets the same name.
    if (!tablet.app.tables().addItemToTable({ _id: `custom-${name}`, name, price: 10 })) return;
    const dish = {
      name,
      place: tablet.place,
      tableId,
      tablet,
      isSent: false,
      isPrinted: false,
      isFreed: false,
    };
    this.dishes.push(dish);
    waiter.typed.push(dish);
  }

  /**
   * The default is worked out only when no table is given. Without one, a table is drawn and
   * tapped first.
   */
  private send(waiter: Waiter, tableId = this.goTo(waiter)): void {
    const { tablet } = waiter;
    this.log.push(`${tablet.name} sends ${tableId.slice(-3)}`);
    void tablet.app.sendLines(tableId, ({ lines }) => {
      const names = lines.map((line) => line.menuItem.name);
      this.log.push(`${tablet.name} prints ${names}`);
      // Matches what the app hands over for printing, which may include lines typed earlier than
      // the latest one.
      for (const dish of this.dishes) if (names.includes(dish.name)) dish.isPrinted = true;
    });
  }

  private order(waiter: Waiter): void {
    this.type(waiter);
    // Sends at the table that type() has just made active. Drawing again could hit the other table
    // and leave the line unsent.
    this.send(waiter, waiter.tablet.app.tables().activeTableId ?? '');
  }

  private bill(waiter: Waiter): void {
    const tableId = this.goTo(waiter);
    this.log.push(`${waiter.tablet.name} makes the bill of ${tableId.slice(-3)}`);
    const { app } = waiter.tablet;
    // A table that still has lines in items gets no bill.
    if (app.tables().tableOrders[tableId]?.items.length) return;
    app.tables().markBillGenerated(tableId);
    void app.resolveBillOrderId({ tableId }).finally(() => this.tap(waiter, tableId));
  }

  private collect(waiter: Waiter): void {
    const tableId = this.goTo(waiter);
    this.log.push(`${waiter.tablet.name} collects ${tableId.slice(-3)}`);
    const { app } = waiter.tablet;
    // An answer that says nothing was collected becomes null, which close() takes as neither a
    // success nor a failure.
    this.close(waiter, tableId, 'pay', (confirm) =>
      app.collectOrder(tableId, 'cash', confirm).then((result) => (result?.isCollected ? result : null)),
    );
  }

  /**
   * Works from the list of tables without selecting one, so neither tapped nor the active table
   * changes. The order that the tile shows goes along, and is null when the tile shows none.
   */
  private free(waiter: Waiter): void {
    const { app } = waiter.tablet;
    const tableId = this.tableOf(waiter);
    const tile = this.tilesOf(waiter).find((row) => entityId(row) === tableId);
    const listedOrderId = entityId(tile?.currentOrder) || null;
    this.log.push(`${waiter.tablet.name} frees ${tableId.slice(-3)}, listed ${listedOrderId}`);
    // close() checks this too, but by then the table would be in freed with nobody to take it out.
    if (waiter.closing.has(tableId)) return;
    waiter.freed.push(tableId);
    this.close(waiter, tableId, 'free', (confirm) => app.freeOrder(tableId, { listedOrderId }, confirm));
  }

  /** Follows a payment, or the freeing of a table, from the tap to its end. */
  private close(
    waiter: Waiter,
    tableId: string,
    kind: 'pay' | 'free',
    act: (confirm: () => void) => Promise<ClosingOutcome | null>,
  ): void {
    const { tablet, closing: closingTables, freed } = waiter;
    // The button is busy: nobody can tap it twice.
    if (closingTables.has(tableId)) return;
    closingTables.add(tableId);
    this.tap(waiter, tableId);
    const { app } = tablet;
    // A payment made earlier at this table may still be queued. Leaving out the keys known at the
    // tap makes note() find the new write only.
    const knownKeys = new Set(app.tables().writes.map(({ key }) => key));
    let closing: Closing | undefined;
    // Records the closing once, when its write appears. It does nothing if there is no new write,
    // if the closing is already recorded, or if the waiter's page was replaced by forget().
    const note = () => {
      const write = app
        .tables()
        .writes.findLast((one) => one.kind === kind && one.tableId === tableId && !knownKeys.has(one.key));
      // Staff of the other restaurant have signed in since the tap.
      if (!write || closing || waiter.closing !== closingTables) return;
      closing = {
        tablet,
        place: tablet.place,
        tableId,
        kind,
        key: write.key,
        orderId: write.orderId,
        amount: write.kind === 'pay' ? write.amount : 0,
        atMs: this.around.nowMs,
        dishes: this.dishes.filter((dish) => dish.tablet === tablet && before.has(dish.name)),
        dishCount: this.dishes.length,
        isConfirmed: false,
        isOff: false,
      };
      if (kind === 'free') for (const dish of closing.dishes) dish.isFreed = true;
      // Checked before it is added, so that the check sees the earlier closings without this one.
      this.checkClosing(closing);
      this.closings.push(closing);
    };
    // Names of the lines sent at the table just before it is closed. note() reads them, so this
    // must be set before the listener below can call it.
    let before = new Set<string | undefined>();
    const look = (state = app.tables()) => {
      const lines = state.tableOrders[tableId]?.sentItems ?? [];
      before = new Set(lines.map((line) => line.menuItem.name));
    };
    look();
    // The app may have to read the tables after the tap: what counts is the moment in which it closes the order.
    const stop = app.onTables((state, earlier) => {
      // Where both change at once, nobody has closed an order: the app has read what the device had stored.
      if (state.writes === earlier.writes || state.releasedOrders === earlier.releasedOrders) return;
      // Reads the state before the change, because closing may already have taken the lines off
      // the table.
      look(earlier);
      note();
      if (closing) stop();
    });
    // Only a failure matters here: the closing is called off, and the retry offered by the app is
    // kept for tryAgain().
    const follow = (outcome: ClosingOutcome | null) => {
      if (outcome?.outcome !== 'failed') return;
      this.log.push(`${tablet.name} is told that ${tableId.slice(-3)} was not closed`);
      if (closing) closing.isOff = true;
      waiter.again = outcome.tryAgain;
    };
    void act(() => {
      this.log.push(`${tablet.name} is told: ${kind} of ${tableId.slice(-3)}`);
      if (closing) closing.isConfirmed = true;
      this.checkTyped(waiter);
      // Takes out one entry of the list held since the tap, even if forget() has given the waiter
      // a new one meanwhile.
      if (kind === 'free') freed.splice(freed.indexOf(tableId), 1);
      closingTables.delete(tableId);
    })
      .then(follow)
      .finally(() => {
        // Runs however the attempt ends, also without a confirmation. Otherwise the listener would
        // go on and the table could never be closed again.
        stop();
        closingTables.delete(tableId);
      });
  }

  private tryAgain(waiter: Waiter): void {
    const { again } = waiter;
    // Cleared before use, so one offer is taken once. If the retry fails too, the app's new offer
    // takes its place.
    waiter.again = null;
    if (!again) return;
    this.log.push(`${waiter.tablet.name} tries again`);
    void again().then((outcome) => {
      if (outcome.outcome === 'failed') waiter.again = outcome.tryAgain;
    });
  }

  private openTable(waiter: Waiter): void {
    const tableId = this.tableOf(waiter);
    this.log.push(`${waiter.tablet.name} opens ${tableId.slice(-3)}`);
    this.tap(waiter, tableId);
    waiter.tapped = tableId;
    const opening = waiter.tablet.app.openTableOrder({ tableId, tableName: 'T' });
    // A failed opening is part of the evening and no fault in itself. The second tap is noted
    // either way.
    opening.catch(() => undefined).finally(() => this.tap(waiter, tableId));
  }

  private acceptGuest(waiter: Waiter): void {
    const { app } = waiter.tablet;
    // Takes the first tile with an order of a guest waiting. Without one, nothing is tapped or
    // logged.
    const tile = this.tilesOf(waiter).find((row) => entityId(row.pendingCustomerQrOrder) !== '');
    if (!tile) return;
    const order = tile.pendingCustomerQrOrder as PosOrder;
    const tableId = entityId(tile);
    this.log.push(`${waiter.tablet.name} accepts ${order._id} at ${tableId.slice(-3)}`);
    this.tap(waiter, tableId);
    waiter.tapped = tableId;
    const accept = () => app.acceptOrderOfGuest(order, tableId);
    // The table is noted as tapped up to three times: at once, when the app calls back and when
    // all is done, as each may put another order there.
    void app
      .acceptGuestOrder({ tableId, tableName: 'T', order, accept }, () => this.tap(waiter, tableId))
      .finally(() => this.tap(waiter, tableId));
  }

  /**
   * Lays what the app knows over the list last read, which may be old. This is what the waiter
   * would see.
   */
  private tilesOf({ tablet, tables }: Waiter): TableRow[] {
    return tablet.app.applyTableOccupancyDisplayMerge(tables);
  }

  private readTables(waiter: Waiter): void {
    const { app } = waiter.tablet;
    const { place } = waiter.tablet;
    this.log.push(`${waiter.tablet.name} reads the tables`);
    app.tableAPI.getTables().then(
      ({ data }) => {
        // The answer comes too late if the app was restarted or another restaurant signed in
        // since. Using it would show tables of the wrong session.
        if (waiter.tablet.app !== app || waiter.tablet.place !== place) return;
        waiter.tables = data.data;
        void app.followTablesList(waiter.tables);
      },
      () => undefined,
    );
  }

  private sync(waiter: Waiter): void {
    this.log.push(`${waiter.tablet.name} syncs`);
    void waiter.tablet.app.runDineInBackgroundSyncPass();
  }

  /** An event of the server, perhaps an old one. */
  private hearEvent(waiter: Waiter): void {
    const { restaurantId } = PLACES[waiter.tablet.place];
    // Copies from before the last forget() are left out, and so are orders of the other
    // restaurant, which the books don't find under this id. An order paid since may still be heard
    // of as unpaid.
    const copies = this.copies
      .slice(waiter.firstCopy)
      .filter((copy) => this.bench.world.orders.find(restaurantId, entityId(copy)));
    if (copies.length === 0) return;
    const copy = this.pick(copies);
    this.log.push(`${waiter.tablet.name} hears of ${entityId(copy)}`);
    waiter.tablet.app.syncAcceptedGuestQrIntoDineInStore(copy);
  }

  // --------------------------------------------------------------------------------------------------------------- the end

  /** From here on the network holds, the day is open and everybody is there: all that waits must reach the server. */
  private async finish(): Promise<void> {
    this.log.push('— the end —');
    await this.around.calm();
    for (const waiter of this.waiters) this.checkTablet(waiter);
    for (const { restaurantId } of Object.values(PLACES)) this.setDay(restaurantId, true);
    for (const place of ['theirs', 'ours'] as const) {
      // Nothing was typed or closed at this restaurant, so there is nothing to deliver or compare.
      if (![...this.dishes, ...this.closings].some((one) => one.place === place)) continue;
      for (const waiter of this.waiters) {
        waiter.tablet.setOnline(true);
        // Changing the restaurant clears the waiter's page, but dishes and closings belong to the
        // evening and stay for the checks.
        if (waiter.tablet.place !== place) await this.signIn(waiter, place);
        await this.around.calm();
      }
      // The books can be checked only after this: until the queues are empty, a difference may
      // just be a write on its way.
      await this.deliver(place);
      for (const waiter of this.waiters) this.checkTablet(waiter);
      this.checkBooks(place);
      for (const waiter of this.waiters) {
        waiter.alerts.push(...alertsOn(waiter.tablet));
        this.checkPayments(place, waiter);
      }
      for (const waiter of this.waiters) {
        // Each tablet reads the tables afresh and gets its answer before its rows are checked,
        // since its last list may be from before the delivery.
        this.readTables(waiter);
        await this.around.calm();
        this.checkRows(waiter.tablet);
      }
    }
  }

  private async deliver(place: Place): Promise<void> {
    // Several orders may have been paid at a table without a network. Each is sent only when the one before has left the
    // table.
    for (let round = 0; round < 60; round++) {
      this.around.nowMs += 6_000;
      this.around.ring();
      for (const { tablet } of this.waiters) {
        void tablet.app.runDineInBackgroundSyncPass();
        await this.around.calm();
      }
      const waiting = this.waiters.flatMap(({ tablet }) => tablet.app.tables().writes);
      // Done only when neither tablet has a write left.
      if (waiting.length === 0) return;
      // In rounds 2, 5, 8 and so on the other till pays what is still open at the tables with
      // waiting writes, so that an order left there can't hold them up for good.
      if (round % 3 !== 2) continue;
      for (const order of this.openOrders(place)) {
        if (!waiting.some(({ tableId }) => tableId === order.table?._id)) continue;
        this.log.push(`the other till collects ${order._id}`);
        await this.tills[place].put(`/orders/${order._id}/mark-paid`, { paymentMethod: 'card' });
      }
    }
    // Read once more for the message, which shows the writes of each tablet separately.
    const writes = this.waiters.map(({ tablet }) => tablet.app.tables().writes);
    this.fail(`Not everything was delivered: ${JSON.stringify(writes)}`);
  }
}

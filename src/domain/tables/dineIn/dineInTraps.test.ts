/*
 * What went wrong at tables when one of the rules was missing, each as short as it can be told. Dishes are named by letters.
 */
import { mainRestaurantId, seedId } from '@sandbox/core/seeding';
import { localDate } from '@sandbox/core/time';
import { type Bench, type Caller, emptyBooks, openBench } from '@sandbox/testing/bench';
import { QueryClient } from '@tanstack/react-query';
import { newsIn } from '@/domain/orders/rules/notes';
import type { PosOrder } from '@/domain/orders/types';
import { Surroundings } from '@/testing/devices/surroundings';
import { WaiterTablet } from '@/testing/devices/waiterTablet';

const TABLE = seedId('tables', 1);

let bench: Bench;
let around: Surroundings;
let a: WaiterTablet;
let b: WaiterTablet;
/** The restaurant's other till. */
let till: Caller;
/** What lies in the kitchen. */
let tickets: string[];

beforeAll(async () => {
  bench = await openBench();
});

beforeEach(async () => {
  emptyBooks(bench.world, { qrOrderMode: 'SINGLE_ORDER_PER_TABLE', businessDayEnabled: false });
  // Requests of an app that has ended arrive all the same.
  around = new Surroundings(bench, () => 0.3);
  till = bench.as(2);
  tickets = [];
  [a, b] = [new WaiterTablet('A', around), new WaiterTablet('B', around)];
  for (const tablet of [a, b]) {
    tablet.keepSession('ours');
    await tablet.start();
  }
  await around.calm();
});

function type(tablet: WaiterTablet, dish: string): void {
  tablet.app.tables().selectTable(TABLE, 'T1');
  tablet.app.tables().addItemToTable({ _id: `custom-${dish}`, name: dish, price: 100 });
}

function send(tablet: WaiterTablet, dish: string) {
  type(tablet, dish);
  return tablet.app.sendLines(TABLE, ({ lines }) => {
    tickets.push(...lines.map(({ menuItem }) => String(menuItem.name)));
  });
}

const collect = (tablet: WaiterTablet) => tablet.app.collectOrder(TABLE, 'cash', () => undefined);
const free = (tablet: WaiterTablet, listedOrderId?: string) =>
  tablet.app.freeOrder(TABLE, { listedOrderId }, () => undefined);
const openTable = (tablet: WaiterTablet) => tablet.app.openTableOrder({ tableId: TABLE, tableName: 'T1' });

/** Delivers what waits. */
async function sync(...tablets: WaiterTablet[]): Promise<void> {
  for (const tablet of tablets) {
    void tablet.app.runDineInBackgroundSyncPass();
    await around.calm();
  }
}

/** The server's orders: "open: X Y", "paid: X" or "cancelled: X". */
const books = () =>
  bench.world.orders.everything().map(({ status, paymentStatus, items }) => {
    const state = paymentStatus === 'paid' ? 'paid' : status === 'cancelled' ? status : 'open';
    return `${state}: ${items.map(({ snapshotName }) => snapshotName).join(' ')}`;
  });

const shown = (tablet: WaiterTablet) =>
  tablet.app
    .tables()
    .tableOrders[TABLE]?.sentItems.map(({ menuItem }) => menuItem.name)
    .join(' ');

const payments = () => bench.world.log.list({ method: 'PUT' }).filter(({ path }) => /mark-paid/.test(path));

const payAtTill = () =>
  till.put(`/orders/${bench.world.orders.everything()[0]?._id}/mark-paid`, { paymentMethod: 'card' });

async function restart(tablet: WaiterTablet): Promise<void> {
  tablet.end();
  await tablet.start();
}

async function acceptNewGuest(): Promise<void> {
  const guest = {
    via: 'table',
    tableNumber: '1',
    customerName: 'Guest',
    items: [{ name: 'Masala Chai', quantity: 1 }],
  };
  const order: PosOrder = (await till.post('/__sandbox/guest/order', guest)).body.data;
  const accept = () => a.app.acceptOrderOfGuest(order, TABLE);
  void a.app.acceptGuestOrder({ tableId: TABLE, tableName: 'T1', order, accept }, () => undefined);
}

test('what was only typed survives the app’s end, also for an order that the server has', async () => {
  type(a, 'X');
  await around.advance(1_000);
  await around.calm();
  await restart(a);
  await around.calm();
  void a.app.sendLines(TABLE, () => undefined);
  await around.calm();
  type(a, 'Y');
  await around.advance(1_000);
  await around.calm();
  await restart(a);
  await around.calm();
  expect(books()).toEqual(['open: X']);
  void a.app.sendLines(TABLE, () => undefined);
  await around.calm();
  expect(books()).toEqual(['open: X Y']);
});

test.each([
  ['while the app stays open', async () => undefined],
  ['while it is closed', () => restart(a)],
])('a dish that nobody has sent is dropped 12 hours after the last one of its table, %s', async (_, pass) => {
  const other = seedId('tables', 2);
  const typedAt = (tableId: string) =>
    a.app.tables().tableOrders[tableId]?.items.map(({ menuItem }) => menuItem.name);
  a.setOnline(false);
  void send(a, 'X');
  await around.calm();
  type(a, 'Y');
  around.nowMs += 11 * 3_600_000;
  a.app.tables().selectTable(other, 'T2');
  a.app.tables().addItemToTable({ _id: 'custom-Z', name: 'Z', price: 100 });
  await around.advance(1_000);
  await around.calm();
  around.nowMs += 3_600_000;
  await pass();
  await around.calm();
  await sync(a);
  expect([typedAt(TABLE), typedAt(other), shown(a)]).toEqual([[], ['Z'], 'X']);
  a.setOnline(true);
  await sync(a);
  expect(books()).toEqual(['open: X']);
});

test('a typed dish stays when the tablet’s clock is set back', async () => {
  type(a, 'X');
  around.nowMs -= 24 * 3_600_000;
  await sync(a);
  expect(a.app.tables().getNewItemCount()).toBe(1);
});

test('odd parts that another version has left keep nothing else from being stored and sent', async () => {
  type(a, 'X');
  await around.advance(1_000);
  await around.calm();
  a.end();
  const key = 'tavolex-dine-in-unsynced-v1';
  const [entry] = JSON.parse(a.storage.get(key)!);
  entry.writes = [{ key: 'new', kind: 'new' }];
  entry.tickets = [{ key: 'odd', lines: [null] }];
  entry.rows[TABLE].items.push(null, { quantity: 1 });
  a.storage.set(key, JSON.stringify([entry]));
  await a.start();
  await around.calm();
  type(a, 'Y');
  await around.advance(1_000);
  await around.calm();
  await restart(a);
  await around.calm();
  void a.app.sendLines(TABLE, () => undefined);
  await around.calm();
  expect(books()).toEqual(['open: X Y']);
  expect(JSON.parse(a.storage.get(key)!)).toMatchObject([{ otherWrites: [{ kind: 'new' }], tickets: [] }]);
});

test('a ticket is printed only when its lines will survive the app', async () => {
  void send(a, 'X');
  await around.until(a, 'save');
  a.end();
  expect(tickets).toEqual([]);
});

test('dishes aren’t ordered twice when the app ends while it sends them and can’t store that', async () => {
  type(a, 'X');
  await around.advance(1_000);
  await around.calm();
  void a.app.sendLines(TABLE, () => undefined);
  await (await around.until(a, 'save')).go('lost');
  await (await around.until(a, 'POST /orders')).go();
  // The server has them, the device never hears of it.
  for (const step of around.steps.filter(({ name }) => name.startsWith('save'))) around.drop(step);
  await restart(a);
  await around.calm();
  void a.app.sendLines(TABLE, () => undefined);
  await around.calm();
  expect(books()).toEqual(['open: X']);
});

test('nobody is asked after a restart about a ticket that came out, nor gets one without dishes', async () => {
  a.setOnline(false);
  void send(a, 'X');
  await around.calm();
  await restart(a);
  await around.calm();
  expect(a.app.findLeftTicket()).toBeUndefined();
  expect(await a.app.sendLines(TABLE, () => tickets.push('second tap'))).toBeNull();
  expect(tickets).toEqual(['X']);
});

test('lines sent before the device has read what it kept take nothing away from it', async () => {
  a.setOnline(false);
  void send(a, 'X');
  await around.calm();
  await restart(a);
  void send(a, 'Y');
  await around.calm();
  a.setOnline(true);
  await sync(a);
  expect(tickets).toEqual(['X', 'Y']);
  expect(books()).toEqual(['open: X Y']);
});

test('lines sent while the device can’t be read leave what was typed before', async () => {
  type(a, 'X');
  await around.advance(1_000);
  await around.calm();
  await restart(a);
  await (await around.until(a, 'load')).go('lost');
  void send(a, 'Y');
  await (await around.until(a, 'load')).go('lost');
  await around.calm();
  expect(a.app.tables().tableOrders[TABLE]).toMatchObject({
    items: [{ menuItem: { name: 'X' } }],
    sentItems: [{ menuItem: { name: 'Y' } }],
  });
});

test('lines that are on their way aren’t sent once more beside that, whoever asks for it', async () => {
  void send(a, 'X');
  const request = await around.until(a, 'POST /orders');
  void openTable(a);
  void a.app.runDineInBackgroundSyncPass();
  await around.settle();
  expect(around.steps.filter(({ name }) => name.startsWith('POST'))).toEqual([request]);
});

test('lines that joined another order are not ordered again after it has ended', async () => {
  void send(a, 'X');
  await around.calm();
  void send(b, 'Y');
  await (await around.until(b, 'reply to POST /orders/')).go();
  await around.settle();
  b.end();
  await payAtTill();
  await b.start();
  await sync(b);
  expect(books()).toEqual(['paid: X Y']);
});

test('freeing a table whose lines were about to join another order leaves that order alone', async () => {
  void send(a, 'X');
  await around.calm();
  void send(b, 'Y');
  await around.until(b, 'GET /orders/table');
  void free(b);
  await sync(b);
  expect(books()).toEqual(['open: X']);
});

test.each([
  ['freed, and another tablet’s order runs there', { _id: 'other', totalAmount: 250 }, () => free(a)],
  ['given up', null, () => a.app.dismissTableWrite(a.app.tables().writes[0]!.key)],
])('a tile shows what it did before a dish that the server never got: %s', async (_, currentOrder, end) => {
  const cache = new QueryClient({ defaultOptions: { queries: { gcTime: Number.POSITIVE_INFINITY } } });
  a.app.attachQueryClient(cache);
  const rows = [{ _id: TABLE, currentOrder, activeOrderCount: currentOrder ? 1 : 0 }];
  cache.setQueryData(['tables', 'default'], rows);
  a.setOnline(false);
  void send(a, 'X');
  await around.calm();
  void end();
  await around.calm();
  expect(cache.getQueryData(['tables', 'default'])).toEqual(rows);
});

test('the next guests don’t join an order that is about to be freed', async () => {
  void send(a, 'X');
  await (await around.until(a, 'POST /orders')).go();
  await (await around.until(a, 'reply to POST /orders')).go('lost');
  await (await around.until(a, 'POST /orders')).go('broken');
  void free(a);
  await around.settle();
  void send(a, 'Y');
  await sync(a, a);
  expect(books()).toEqual(['cancelled: X', 'open: Y']);
  expect(shown(a)).toBe('Y');
});

test('a bill holds what was sent before the app was ended', async () => {
  void send(a, 'X');
  await (await around.until(a, 'POST /orders')).go();
  await restart(a);
  void send(a, 'Y');
  const early = collect(a);
  await around.calm();
  expect(await early).toMatchObject({ isCollected: false });
  void collect(a);
  await around.calm();
  expect(books()).toEqual(['paid: X Y']);
});

test.each([
  ['typed', type],
  ['sent', send],
])('guests don’t pay the old bill while another dish is being %s', async (_how, add) => {
  void send(a, 'X');
  await around.until(a, 'POST /orders');
  const payment = collect(a);
  await around.settle();
  void add(a, 'Y');
  await around.advance(4_000);
  await around.calm();
  expect((await payment)?.isCollected).not.toBe(true);
  expect(books()).toEqual([expect.stringMatching(/^open: X/)]);
});

test('a payment whose order was paid elsewhere doesn’t pay for the next guests', async () => {
  void send(a, 'X');
  await around.calm();
  a.setOnline(false);
  void send(a, 'Y');
  await around.calm();
  await payAtTill();
  void send(b, 'Z');
  await around.calm();
  void collect(a);
  await around.calm();
  a.setOnline(true);
  await sync(a);
  expect(books()).toEqual(['paid: X', 'open: Z']);
  void collect(b);
  await sync(b);
  around.nowMs += 60_000;
  await sync(a);
  expect(books()).toEqual(['paid: X', 'paid: Z', 'paid: Y']);
});

test('an order that was paid without a line waits until those who sit there now have gone', async () => {
  a.setOnline(false);
  void send(a, 'X');
  await around.calm();
  void send(b, 'Y');
  await around.calm();
  const paid = collect(a);
  await around.until(a, 'save');
  a.setOnline(true);
  await sync(a);
  expect(await paid).toMatchObject({ isCollected: true, outcome: 'queued' });
  expect([books(), a.dialogs()]).toEqual([['open: Y'], []]);
  await payAtTill();
  around.nowMs += 60_000;
  await sync(a);
  expect(books()).toEqual(['paid: Y', 'paid: X']);
});

test('orders count from the hour at which they were taken, by the server’s clock', async () => {
  bench.world.setClock(around.nowMs + 1_800_000);
  await a.signIn('ours');
  await around.calm();
  a.setOnline(false);
  const orderedMs = bench.world.now();
  void send(a, 'X');
  await around.calm();
  around.nowMs += 3 * 3_600_000;
  a.setOnline(true);
  await sync(a);
  const [order] = bench.world.orders.everything();
  bench.world.setClock(around.nowMs);
  expect(Math.abs(Date.parse(order!.createdAt) - orderedMs)).toBeLessThan(5_000);
});

test('nobody’s waiting order is lost when staff of two restaurants sign in at once', async () => {
  a.setOnline(false);
  void send(a, 'X');
  await around.calm();
  void a.app.saveDineIn();
  await a.signIn('theirs');
  void a.app.saveDineIn();
  await a.signIn('ours');
  await around.calm();
  await restart(a);
  await around.calm();
  a.setOnline(true);
  await sync(a);
  expect(books()).toEqual(['open: X']);
});

test('money that a table has paid without a network counts on its own day', async () => {
  void send(a, 'X');
  await around.calm();
  a.setOnline(false);
  void collect(a);
  await around.calm();
  const today = localDate(around.nowMs);
  around.nowMs += 24 * 3_600_000;
  await restart(a);
  a.setOnline(true);
  await sync(a);
  const [order] = bench.world.orders.everything();
  expect([localDate(order!.payment!.at), order!.billNumber]).toEqual([
    today,
    expect.stringContaining(today.replaceAll('-', '')),
  ]);
});

test('a payment that the server refuses later is told once, and tried ever more rarely until somebody may', async () => {
  void send(a, 'X');
  await around.calm();
  a.setOnline(false);
  void collect(a);
  await around.calm();
  a.setOnline(true);
  const body = { success: false, message: 'Only a cashier may do this.' };
  await till.post('/__sandbox/faults', { path: '/orders/*/mark-paid', times: 0, status: 403, body });
  const before = payments().length;
  // An hour.
  for (let round = 0; round < 600; round += 1) {
    around.nowMs += 6_000;
    await sync(a);
  }
  expect(payments().length - before).toBeGreaterThan(5);
  expect(payments().length - before).toBeLessThan(12);
  expect(a.dialogs()).toEqual([
    ['Payment not recorded', expect.stringMatching('Only a cashier may do this. The payment of ₹100')],
  ]);
  await till.delete('/__sandbox/faults');
  around.nowMs += 3_600_000;
  await sync(a);
  expect(books()).toEqual(['paid: X']);
  expect(a.dialogs().slice(1)).toEqual([['Payment recorded', expect.stringMatching('₹100')]]);
});

test('a refused payment that staff give up is never booked', async () => {
  void send(a, 'X');
  await around.calm();
  a.setOnline(false);
  void collect(a);
  await around.calm();
  a.setOnline(true);
  bench.world.faults.add({ method: 'PUT', path: '/orders/*/mark-paid', status: 403, times: 1 });
  await sync(a);
  const [payment] = a.app.tables().writes;
  void a.app.dismissTableWrite(payment!.key);
  await (await around.until(a, 'save')).go();
  await restart(a);
  around.nowMs += 3_600_000;
  await sync(a);
  expect(books()).toEqual(['open: X']);
});

test('a table whose writes never get an answer holds up no other one', async () => {
  const other = seedId('tables', 2);
  void send(a, 'X');
  await around.calm();
  a.setOnline(false);
  void send(a, 'Y');
  await around.calm();
  a.app.tables().selectTable(other, 'T2');
  a.app.tables().addItemToTable({ _id: 'custom-Z', name: 'Z', price: 100 });
  void a.app.sendLines(other, () => undefined);
  await around.calm();
  a.setOnline(true);
  await till.post('/__sandbox/faults', { path: '/orders/*/add-items', times: 0, status: 401 });
  for (let round = 0; round < 3; round += 1) await sync(a);
  await till.delete('/__sandbox/faults');
  expect(books()).toEqual(['open: X', 'open: Z']);
});

test.each([
  ['pay', () => collect(a)],
  [
    'have long left',
    () => {
      around.nowMs += 13 * 3_600_000;
      return restart(a);
    },
  ],
])('what staff corrected about guests survives the app’s end, until they %s', async (_when, leave) => {
  await acceptNewGuest();
  await around.calm();
  a.app.tables().setCustomerInfo(TABLE, { phone: '9822222222' });
  await sync(a);
  await restart(a);
  void openTable(a);
  await around.calm();
  const { customerName, customerPhone } = a.app.tables().tableOrders[TABLE]!;
  expect([customerName, customerPhone]).toEqual(['Guest', '9822222222']);
  void leave();
  await around.calm();
  await sync(a);
  expect([...a.storage.values()].join()).not.toContain('9822222222');
});

test('a collected order is not brought back by what was read before', async () => {
  void send(a, 'X');
  await around.calm();
  const list = (await till.get('/tables')).body.data;
  const opening = openTable(a);
  await (await around.until(a, 'GET /orders/')).go();
  const late = await around.until(a, 'reply to GET');
  void collect(a);
  await around.until(a, 'save');
  await late.go();
  await around.settle();
  expect(await opening).toBe('opened');

  a.app.tables().selectTable(TABLE, 'T1');
  await a.app.followTablesList(list);
  expect(shown(a)).toBe('');
  await around.calm();
  expect(books()).toEqual(['paid: X']);
  // Much later, when nobody remembers which table was freed a moment ago.
  around.nowMs += 300_000;
  await a.app.followTablesList(list);
  expect(shown(a)).toBe('');
});

test('a refused payment is tried again, and the next guests don’t join its order', async () => {
  void send(a, 'X');
  await around.calm();
  const payment = collect(a);
  const request = await around.until(a, 'PUT');
  type(a, 'Y');
  await request.go('broken');
  await around.calm();
  expect(await payment).toMatchObject({ isCollected: true, outcome: 'failed' });
  void a.app.sendLines(TABLE, () => undefined);
  await sync(a);
  expect(books()).toEqual(['paid: X', 'open: Y']);
});

const alerts = () =>
  a.app.device.calls.filter(({ name }) => name === 'dialogs.alert').map(({ args }) => args);

test('a payment for an order that was cancelled elsewhere is told, whoever hears the refusal', async () => {
  const cancelAtTill = () =>
    till.put(`/orders/${bench.world.orders.everything().at(-1)?._id}/status`, { status: 'cancelled' });

  void send(a, 'X');
  await around.calm();
  a.setOnline(false);
  const offline = collect(a);
  await around.calm();
  expect(await offline).toMatchObject({ outcome: 'queued' });
  await cancelAtTill();
  a.setOnline(true);
  await sync(a, a);
  expect(alerts().map(([title]) => title)).toEqual(['Payment not recorded']);

  void send(a, 'Y');
  await around.calm();
  void send(a, 'Z');
  await around.until(a, 'POST');
  // The run that sends the lines goes on with the payment before the tap has got round to it.
  const payment = collect(a);
  const request = await around.until(a, 'PUT');
  await cancelAtTill();
  await request.go();
  await around.calm();
  expect(await payment).toMatchObject({ outcome: 'failed' });
  expect(alerts()).toHaveLength(1);
});

test('the late reply to an acceptance doesn’t wipe the line that was added since', async () => {
  await acceptNewGuest();
  await (await around.until(a, 'PUT')).go();
  const late = await around.until(a, 'reply to PUT');
  around.steps.splice(around.steps.indexOf(late), 1);
  void send(a, 'X');
  await around.until(a, 'POST /orders/');
  around.steps.push(late);
  await late.go();
  await around.settle();
  expect(shown(a)).toBe('Masala Chai X');
  await around.calm();
  expect(shown(a)).toBe('Masala Chai X');
  expect(books()).toEqual(['open: Masala Chai X']);
});

/** The guest of the only order wants a tea, too. */
async function addByGuest(): Promise<PosOrder> {
  const orderId = bench.world.orders.everything()[0]!._id;
  await till.post('/__sandbox/guest/add-on', { orderId, items: [{ name: 'Masala Chai', quantity: 1 }] });
  return (await till.get(`/orders/${orderId}`)).body.data;
}

test('an addition that is accepted while another till takes the payment isn’t called accepted', async () => {
  await acceptNewGuest();
  await around.calm();
  const order = await addByGuest();
  const accept = () => a.app.acceptOrderOfGuest(order, TABLE);
  const acceptance = a.app.acceptGuestOrder(
    { tableId: TABLE, tableName: 'T1', order, accept },
    () => undefined,
  );
  const request = await around.until(a, 'PUT');
  await payAtTill();
  await request.go();
  await around.calm();
  expect(await acceptance).toMatchObject({
    outcome: 'failed',
    error: { message: expect.stringMatching('1 × Masala Chai') },
  });
  expect(a.app.tables().tableOrders[TABLE]).toBeUndefined();
});

test('an accepted addition is on the bill beside dishes that the server refuses for the moment', async () => {
  void send(a, 'X');
  await around.calm();
  const order = await addByGuest();
  bench.world.faults.add({ path: '/orders/*/add-items', status: 500, times: 0 });
  void send(a, 'Y');
  await around.calm();
  const accept = () => a.app.acceptOrderOfGuest(order, TABLE);
  void a.app.acceptGuestOrder({ tableId: TABLE, tableName: 'T1', order, accept }, () => undefined);
  await around.calm();
  expect(shown(a)).toBe('X Y Masala Chai');
});

type Acceptance = [how: string, request: string, accept: (order: PosOrder) => Promise<unknown>];

const acceptances: Acceptance[] = [
  [
    'at the table',
    'PUT /orders',
    (order) => {
      const accept = () => a.app.acceptOrderOfGuest(order, TABLE);
      return a.app.acceptGuestOrder({ tableId: TABLE, tableName: 'T1', order, accept }, () => undefined);
    },
  ],
  [
    'for their bill',
    'PUT /orders',
    ({ _id: preferredOrderId }) =>
      a.app.ensureGuestQrOrderReadyForBilling({
        tableId: TABLE,
        preferredOrderId,
        byTap: true,
        accepts: true,
      }),
  ],
  [
    'by itself',
    'PUT /orders',
    async (order) => {
      await a.app.updateRestaurantTableQrSettings({ autoAcceptTableQrOrders: true });
      await a.app.autoAcceptGuestQrOrderIfEnabled(order);
    },
  ],
  ['on its card', 'PUT /orders', (order) => a.app.acceptOrderOfGuest(order)],
  ['in Online Orders', 'POST /online', (order) => a.app.changeOnlineOrder(order, 'accept', 'key')],
  ['together with others', 'POST /online', (order) => a.app.changeOnlineOrders([order], 'accept', 'key')],
];

test.each(acceptances)(
  'guests who pay while an addition is still being accepted %s pay for it, too',
  async (_how, request, accept) => {
    void send(a, 'X');
    await around.calm();
    void accept(await addByGuest());
    const slow = await around.until(a, request);
    around.drop(slow);
    void a.app.confirmTableOrder(TABLE);
    await around.calm();
    expect(shown(a)).toBe('X Masala Chai');
    void collect(a);
    await around.calm();
    expect(books()).toEqual(['open: X Masala Chai']);
    around.steps.push(slow);
    await around.calm();
    await sync(a);
    expect([books(), alerts()]).toEqual([['paid: X Masala Chai'], []]);
  },
);

test.each(acceptances)(
  'an addition that is accepted %s leaves the bill when that is refused',
  async (_how, request, accept) => {
    void send(a, 'X');
    await around.calm();
    void accept(await addByGuest()).catch(() => undefined);
    const refused = await around.until(a, request);
    expect(shown(a)).toBe('X Masala Chai');
    await refused.go('broken');
    await around.calm();
    expect(shown(a)).toBe('X');
  },
);

test('a guest’s first order takes no table while the server may refuse it, though he has added to it already', async () => {
  const items = [{ name: 'Masala Chai', quantity: 1 }];
  await till.post('/__sandbox/guest/order', { via: 'table', tableNumber: '1', customerName: 'Ravi', items });
  void a.app.acceptOrderOfGuest(await addByGuest()).catch(() => undefined);
  const refused = await around.until(a, 'PUT /orders');
  expect(shown(a)).toBeUndefined();
  await refused.go('broken');
  await around.calm();
  expect(shown(a)).toBeUndefined();
});

test('an addition whose acceptance got lost with the app’s end is asked about anew, not billed', async () => {
  void send(a, 'X');
  await around.calm();
  void a.app.acceptOrderOfGuest(await addByGuest());
  around.drop(await around.until(a, 'PUT'));
  // Stores all that the tables show.
  type(a, 'Y');
  await around.advance(1_000);
  await around.calm();
  await restart(a);
  void openTable(a);
  await around.calm();
  expect(shown(a)).toBe('X');
});

test('a refused addition of a guest leaves the running order on its table', async () => {
  void send(a, 'X');
  await around.calm();
  const order = await addByGuest();
  const accept = () =>
    a.app.orderAPI.updateOrderStatus(order._id!, 'confirmed', { acceptGuestQrAddOns: true });
  void a.app.acceptGuestOrder({ tableId: TABLE, tableName: 'T1', order, accept }, () => undefined);
  await (await around.until(a, 'PUT')).go('broken');
  await around.calm();
  expect(shown(a)).toBe('X');
});

test('an addition that the restaurant accepts by itself is paid for, though its acceptance was lost', async () => {
  void a.app.updateRestaurantTableQrSettings({ autoAcceptTableQrOrders: true });
  void send(a, 'X');
  await around.calm();
  const order = await addByGuest();
  a.setOnline(false);
  void a.app.autoAcceptGuestQrOrderIfEnabled(order);
  await around.calm();
  expect(shown(a)).toBe('X Masala Chai');
  void collect(a);
  await around.calm();
  a.setOnline(true);
  await sync(a);
  expect(books()).toEqual(['paid: X Masala Chai']);
});

describe('an addition that is accepted without internet', () => {
  let order: PosOrder;

  beforeEach(async () => {
    void send(a, 'X');
    await around.calm();
    order = await addByGuest();
    a.setOnline(false);
  });

  test.each([
    ['alone', () => a.app.acceptOrderOfGuest(order)],
    ['together with others', () => a.app.changeOnlineOrders([order], 'accept', 'key')],
  ])('%s is on the bill, and reaches the server before the payment', async (_how, accept) => {
    void accept().catch(() => undefined);
    await around.calm();
    expect(shown(a)).toBe('X Masala Chai');
    void collect(a);
    await around.calm();
    a.setOnline(true);
    await sync(a);
    expect(books()).toEqual(['paid: X Masala Chai']);
  });

  test.each([
    ['refused for the moment', 'broken'],
    ['lost', 'lost'],
  ] as const)('is booked before the payment, though its first request is %s', async (_how, fate) => {
    void a.app.acceptOrderOfGuest(order).catch(() => undefined);
    await around.calm();
    const payment = collect(a);
    await around.calm();
    a.setOnline(true);
    void a.app.runDineInBackgroundSyncPass();
    await (await around.until(a, 'PUT')).go(fate);
    await around.calm();
    expect([books(), a.dialogs()]).toEqual([['open: X Masala Chai'], []]);
    await around.advance(60_000);
    await sync(a);
    expect(await payment).toMatchObject({ isCollected: true });
    expect([books(), a.dialogs()]).toEqual([['paid: X Masala Chai'], []]);
  });

  test('is on the bill beside dishes that wait, once, and until the server refuses it', async () => {
    void send(a, 'Y');
    await around.calm();
    for (const _tap of [1, 2]) void a.app.acceptOrderOfGuest(order).catch(() => undefined);
    await around.calm();
    expect(shown(a)).toBe('X Y Masala Chai');
    await restart(a);
    await around.calm();
    expect(shown(a)).toBe('X Y Masala Chai');
    expect(a.app.tables().tableOrders[TABLE]?.sentItems.at(-1)?.quantity).toBe(1);

    // The server gets the dishes first, and its copy of the order knows nothing of the acceptance.
    a.setOnline(true);
    await sync(a);
    expect(shown(a)).toBe('X Masala Chai Y');

    bench.world.faults.add({ method: 'PUT', path: '/orders/*/status', status: 403, times: 1 });
    a.app.installAcceptances();
    void a.app.flushQueuedMutations();
    await around.advance(1_000);
    await around.calm();
    expect(shown(a)).toBe('X Y');
  });

  test('leaves the bill when the server refuses it, though dishes for that table still wait', async () => {
    void send(a, 'Y');
    await around.calm();
    void a.app.acceptOrderOfGuest(order).catch(() => undefined);
    await around.calm();
    bench.world.faults.add({ path: '/orders/*/add-items', status: 500, times: 0 });
    bench.world.faults.add({ method: 'PUT', path: '/orders/*/status', status: 403, times: 1 });
    a.app.installAcceptances();
    a.setOnline(true);
    void a.app.flushQueuedMutations();
    await around.calm();
    expect([shown(a), books()]).toEqual(['X Y', ['open: X Masala Chai']]);
  });

  test('holds a payment up for some minutes, but not for ever', async () => {
    const pass = async (minutes: number) => {
      for (let round = 0; round < minutes * 10; round++) {
        await around.advance(6_000);
        await sync(a);
      }
    };
    void a.app.acceptOrderOfGuest(order).catch(() => undefined);
    await around.calm();
    void collect(a);
    await around.calm();
    bench.world.faults.add({ method: 'PUT', path: '/orders/*/status', status: 500, times: 0 });
    a.setOnline(true);
    await pass(4);
    expect(books()).toEqual(['open: X Masala Chai']);
    await pass(15);
    expect([books(), alerts()]).toEqual([
      ['paid: X'],
      [expect.arrayContaining([expect.stringMatching('₹130')])],
    ]);
  });

  test('stays on the bill that is asked for as soon as the network is back', async () => {
    void a.app.acceptOrderOfGuest(order).catch(() => undefined);
    await around.calm();
    a.setOnline(true);
    void a.app.confirmTableOrder(TABLE);
    await around.calm();
    expect(shown(a)).toBe('X Masala Chai');
  });
});

test('a refused payment that is tried again pays the order that its lines have found meanwhile', async () => {
  void send(a, 'X');
  await around.calm();
  void send(a, 'Y');
  const lines = await around.until(a, 'POST /orders/');
  const payment = collect(a);
  await around.settle();
  await payAtTill();
  await lines.go();
  for (const _run of [1, 2]) await (await around.until(a, 'PUT')).go('broken');
  await around.calm();
  expect(books()).toEqual(['paid: X', 'open: Y']);
  const result = await payment;
  if (result?.outcome === 'failed' && result.isCollected) void result.tryAgain();
  await around.calm();
  expect(books()).toEqual(['paid: X', 'paid: Y']);
});

test('a table that could not be freed shows its order again, though the server has named it meanwhile', async () => {
  a.setOnline(false);
  void send(a, 'X');
  await around.calm();
  a.setOnline(true);
  void free(a);
  await (await around.until(a, 'POST /tables')).go('broken');
  await around.calm();
  const tables = a.app.applyTableOccupancyDisplayMerge((await till.get('/tables')).body.data);
  expect(tables.find(({ _id }) => _id === TABLE)?.currentOrder).toMatchObject({ status: 'confirmed' });
});

test('a payment that is refused since the order was cancelled leaves no order on the table', async () => {
  void send(a, 'X');
  const creation = await around.until(a, 'POST /orders');
  const payment = collect(a);
  await around.settle();
  // The guests pay what the device knows, without waiting for the server any longer.
  await around.advance(4_000);
  await (await around.until(a, 'save')).go();
  await creation.go();
  const request = await around.until(a, 'PUT');
  await till.put(`/orders/${bench.world.orders.everything()[0]?._id}/status`, { status: 'cancelled' });
  await request.go();
  await around.calm();
  expect(await payment).toMatchObject({ isCollected: true, outcome: 'failed' });
  void openTable(a);
  await around.calm();
  expect(shown(a)).toBeUndefined();
});

test('a freed table keeps nothing that was only typed there', async () => {
  void send(b, 'X');
  await around.calm();
  type(a, 'Y');
  void free(a, bench.world.orders.everything()[0]?._id);
  await around.calm();
  expect([books(), a.app.tables().tableOrders]).toEqual([['cancelled: X'], {}]);
});

test('a table opens though its order has ended elsewhere, and though the server doesn’t answer', async () => {
  void send(a, 'X');
  await around.calm();
  a.setOnline(false);
  void send(a, 'Y');
  await around.calm();
  await payAtTill();
  a.setOnline(true);
  const opening = openTable(a);
  await around.calm();
  expect([await opening, shown(a)]).toEqual(['opened', 'Y']);

  void send(a, 'Z');
  const lines = await around.until(a, 'POST /orders/');
  const second = openTable(a);
  await around.settle();
  around.nowMs += 4_000;
  around.ring();
  await around.settle();
  for (const step of around.steps.filter((one) => one !== lines)) await step.go();
  await around.settle();
  for (const step of around.steps.filter((one) => one !== lines)) await step.go();
  expect([await second, shown(a)]).toEqual(['opened', 'Y Z']);
});

const addAtTill = (name: string) => {
  const items = [{ menuItem: `custom-${name}`, name, price: 50, quantity: 1 }];
  return till.post(`/orders/${bench.world.orders.everything().at(-1)?._id}/add-items`, { items });
};

test('the bill holds what another tablet has added a moment ago', async () => {
  void send(a, 'X');
  await around.calm();
  await addAtTill('Y');
  const bill = a.app.resolveBillOrderId({ tableId: TABLE });
  await around.calm();
  expect(await bill).toMatchObject({ outcome: 'saved', value: bench.world.orders.everything()[0]?._id });
  expect(shown(a)).toBe('X Y');

  await payAtTill();
  const late = a.app.resolveBillOrderId({ tableId: TABLE });
  await around.calm();
  expect(await late).toEqual({ outcome: 'saved', value: null });
});

test.each([
  ['another amount', () => addAtTill('Y'), ['₹100', '₹150']],
  ['another way of paying', payAtTill, ['₹100', 'Card', 'Cash']],
])('whoever collects hears that the books hold %s', async (_name, happen, words) => {
  void send(a, 'X');
  await around.calm();
  void collect(a);
  const request = await around.until(a, 'PUT');
  await happen();
  await request.go();
  await around.calm();
  expect(alerts()).toHaveLength(1);
  for (const word of words) expect(alerts()[0]?.[1]).toContain(word);
});

test.each(['ours', 'theirs'] as const)(
  'what the device failed to store is stored later; then %s sign in',
  async (place) => {
    a.setOnline(false);
    void send(a, 'X');
    await (await around.until(a, 'save')).go('lost');
    await around.settle();
    expect(tickets).toEqual(['X']);
    await a.signIn(place);
    await around.calm();
    await sync(a);
    a.end();
    a.keepSession('ours');
    a.isOnline = true;
    await a.start();
    await sync(a, a);
    expect(books()).toEqual(['open: X']);
  },
);

test('a guest’s order that can’t be accepted gives its place back to the one before', async () => {
  const restaurant = bench.world.restaurants.get(mainRestaurantId, mainRestaurantId);
  const settings = { ...restaurant.settings, qrOrderMode: 'SHARED_SEATING' as const };
  bench.world.restaurants.patch(restaurant, { settings });
  void send(a, 'X');
  await around.calm();
  type(a, 'Y');
  await acceptNewGuest();
  const request = await around.until(a, 'PUT');
  expect(shown(a)).toBe('Masala Chai');
  await request.go('broken');
  await around.calm();
  expect(shown(a)).toBe('X');
  expect(a.app.tables().tableOrders[TABLE]?.items).toMatchObject([{ menuItem: { name: 'Y' } }]);
});

test('a dish that is sold out in the books is booked all the same, for the guests have it', async () => {
  const dish = bench.world.dishes.all(mainRestaurantId)[0]!;
  bench.world.dishes.patch(dish, { isAvailable: false });
  a.app.tables().selectTable(TABLE, 'T1');
  a.app.tables().addItemToTable({ _id: dish._id, name: dish.name, price: dish.price });
  void a.app.sendLines(TABLE, () => undefined);
  await around.calm();
  bench.world.dishes.patch(dish, { isAvailable: true });
  expect(books()).toEqual([`open: ${dish.name}`]);
  expect(bench.world.orders.everything()[0]?.deductsStock).toBe(false);
});

test('the kitchen hears of each allergy at a table, whoever tells it, and each device prints all', async () => {
  const order = async (tablet: WaiterTablet, dish: string, notes?: string) => {
    void openTable(tablet);
    await around.calm();
    type(tablet, dish);
    tablet.app.tables().setCustomerInfo(TABLE, { notes });
    void tablet.app.sendLines(TABLE, ({ customerNotes }) => void tickets.push(customerNotes));
    await around.calm();
  };
  await order(a, 'X', 'No onion');
  await order(b, 'Y', 'No onion; Peanut allergy');
  // Guests write as much as they like. Staff's dishes arrive all the same.
  const long = 'No milk, please! '.repeat(150).trim();
  const items = [{ name: 'Masala Chai', quantity: 1 }];
  const guest = { via: 'table', tableNumber: '1', customerName: 'Ravi', customerNotes: long, items };
  await till.post('/__sandbox/guest/order', guest);
  await order(a, 'Z');
  const all = `No onion\nPeanut allergy\n${long}`;
  expect(tickets).toEqual(['No onion', 'No onion; Peanut allergy', all]);
  expect(books()).toEqual(['open: X Y Masala Chai Z']);
  expect(bench.world.orders.everything()[0]?.customerNotes).toBe(all);
});

test('dishes with a long note arrive, also when their order has ended elsewhere', async () => {
  void send(a, 'X');
  await around.calm();
  await payAtTill();
  type(a, 'Y');
  const notes = `${'No milk, please! '.repeat(150)}Peanut allergy`;
  a.app.tables().setCustomerInfo(TABLE, { notes });
  void a.app.sendLines(TABLE, () => undefined);
  await around.calm();
  expect(books()).toEqual(['paid: X', 'open: Y']);
  expect(bench.world.orders.everything()[1]?.customerNotes).toBe(notes);
});

test('a table knows what of its note the kitchen hasn’t got, and takes over what others write', async () => {
  const write = (tablet: WaiterTablet, notes: string) =>
    tablet.app.tables().setCustomerInfo(TABLE, { notes });
  const untold = (tablet: WaiterTablet) => {
    const { customerNotes = '', orderNotes } = tablet.app.tables().tableOrders[TABLE] ?? {};
    return [customerNotes, newsIn(customerNotes, orderNotes)];
  };
  const reopen = async (tablet: WaiterTablet) => {
    await around.advance(1_000);
    await around.calm();
    await restart(tablet);
    void openTable(tablet);
    await around.calm();
  };
  void send(a, 'X');
  await around.calm();
  write(a, 'Less spicy; Nut allergy');
  expect(untold(a)).toEqual(['Less spicy; Nut allergy', 'Less spicy; Nut allergy']);
  await reopen(a);
  expect(untold(a)).toEqual(['Less spicy; Nut allergy', 'Less spicy; Nut allergy']);

  // What is on its way has been told, on paper.
  a.setOnline(false);
  void send(a, 'Y');
  await around.calm();
  expect(untold(a)).toEqual(['Less spicy; Nut allergy', '']);
  await reopen(a);
  expect(untold(a)).toEqual(['Less spicy; Nut allergy', '']);
  a.setOnline(true);
  await sync(a);

  void openTable(b);
  await around.calm();
  expect(untold(b)).toEqual(['Less spicy; Nut allergy', '']);
  write(a, 'Nut allergy');
  write(b, 'Less spicy; Nut allergy; No milk');
  expect([untold(a)[1], untold(b)[1]]).toEqual(['', 'No milk']);
  void send(b, 'Z');
  await around.calm();
  // The cursor may stand behind what was typed here.
  void openTable(a);
  await around.calm();
  expect(untold(a)).toEqual(['No milk\nNut allergy', '']);
  await reopen(a);
  expect(untold(a)).toEqual(['No milk\nNut allergy', '']);
});

test('after an update of the app a typed dish doesn’t take the note of guests who have left to the next ones', async () => {
  type(a, 'X');
  a.app.tables().setCustomerInfo(TABLE, { notes: 'Peanut allergy' });
  void a.app.sendLines(TABLE, () => undefined);
  await around.calm();
  type(a, 'Y');
  await around.advance(1_000);
  await around.calm();
  a.end();
  // The former version didn't store what the kitchen has of notes.
  for (const [key, text] of a.storage) a.storage.set(key, text.replace(/"orderNotes":"[^"]*",/g, ''));
  await payAtTill();
  await a.start();
  void openTable(a);
  await around.calm();
  expect(a.app.tables().tableOrders[TABLE]).toMatchObject({ items: [{ quantity: 1 }], customerNotes: '' });
});

test('a table whose order is known here opens without waiting for the server', async () => {
  void send(a, 'X');
  await around.calm();
  a.app.tables().selectTable('other', 'T9');
  await addAtTill('Y');
  expect(await openTable(a)).toBe('opened');
  expect(a.app.tables().activeTableId).toBe(TABLE);
  await around.calm();
  expect(shown(a)).toBe('X Y');
});

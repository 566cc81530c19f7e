import { seedId } from '@sandbox/core/seeding';
import { type Bench, type Caller, emptyBooks, openBench } from '@sandbox/testing/bench';
import { pendingCustomerOrderRequest } from '@/domain/orders/rules/changeRequests';
import { Device } from '@/testing/devices/device';
import type { Load } from '@/testing/devices/freshModules';
import { Surroundings } from '@/testing/devices/surroundings';

const TABLE = seedId('tables', 1);
const table = { tableId: TABLE, tableName: 'T1' };
const NOBODY = { name: '', phone: '' };

const open = (load: Load) => ({
  ...load<typeof import('./sendToKitchen')>('@/screens/dineIn/sendToKitchen'),
  ...load<typeof import('./tableTickets')>('@/screens/dineIn/tableTickets'),
  ...load<typeof import('./billAndCollect')>('@/screens/dineIn/billAndCollect'),
  ...load<typeof import('./changeRequests')>('@/screens/dineIn/changeRequests'),
  ...load<typeof import('@/domain/tables/dineIn/dineInBackgroundSync')>(
    '@/domain/tables/dineIn/dineInBackgroundSync',
  ),
  ...load<typeof import('@/domain/tables/dineIn/dineInStorage')>('@/domain/tables/dineIn/dineInStorage'),
  ...load<typeof import('@/domain/tables/dineIn/dineInStore')>('@/domain/tables/dineIn/dineInStore'),
  ...load<typeof import('@/domain/notifications/toastStore')>('@/domain/notifications/toastStore'),
  ...load<typeof import('@/domain/settings/posSettingsStore')>('@/domain/settings/posSettingsStore'),
});

class Waiter extends Device<ReturnType<typeof open>> {
  protected readonly open = open;
  protected override install = () => this.app.followSignedInRestaurant();
}

let bench: Bench;
let around: Surroundings;
let waiter: Waiter;
let till: Caller;

beforeAll(async () => {
  bench = await openBench();
});

beforeEach(async () => {
  emptyBooks(bench.world, { businessDayEnabled: false });
  around = new Surroundings(bench, () => 0.3);
  till = bench.as(2);
  waiter = new Waiter('A', around);
  await waiter.startWork();
  waiter.app.usePosSettingsStore.setState({ kotEnabled: false });
});

const shown = () => waiter.app.useDineInStore.getState().tableOrders[TABLE];
const books = () =>
  bench.world.orders.everything().map(({ paymentStatus, totalAmount }) => [paymentStatus, totalAmount]);
const titles = () => waiter.dialogs().map(([title]) => title);

async function done<Result>(work: Promise<Result>): Promise<Result> {
  let isDone = false;
  void work.finally(() => {
    isDone = true;
  });
  while (!isDone) await around.calm();
  return work;
}

async function send(name: string, onSent = () => undefined): Promise<void> {
  const { selectTable, addItemToTable, setCustomerInfo } = waiter.app.useDineInStore.getState();
  selectTable(TABLE, 'T1');
  addItemToTable({ _id: `custom-${name}`, name, price: 100 });
  setCustomerInfo(TABLE, { notes: 'Peanut allergy' });
  await done(waiter.app.sendNewLinesToKitchen(TABLE, NOBODY, onSent));
}

const collect = (onCollected = jest.fn(), more = {}) =>
  waiter.app.collectTablePayment(
    {
      ...table,
      amount: 100,
      paymentMethod: 'cash',
      printsBill: false,
      guest: NOBODY,
      receipt: null,
      ...more,
    },
    onCollected,
  );

test('what was typed goes with the table of the tap, though staff have gone on to another one', async () => {
  const { selectTable } = waiter.app.useDineInStore.getState();
  await send('X', () => void selectTable('other', 'T9'));
  expect(bench.world.orders.everything()).toMatchObject([
    { table: { _id: TABLE }, customerNotes: 'Peanut allergy' },
  ]);
  expect(waiter.app.useDineInStore.getState().activeTableId).toBe('other');
});

test('staff are asked about a ticket that waited for the printer when the app was ended', async () => {
  waiter.keepSettings({ 'tavolex-printer-prefs-v1': { kitchenPrinter: { id: 'k', address: 'tcp://k' } } });
  await waiter.startWork();
  waiter.app.usePosSettingsStore.setState({ kotEnabled: true });
  const { selectTable, addItemToTable } = waiter.app.useDineInStore.getState();
  selectTable(TABLE, 'T1');
  addItemToTable({ _id: 'custom-X', name: 'X', price: 100 });
  void waiter.app.sendNewLinesToKitchen(TABLE, NOBODY, () => undefined);
  await around.until(waiter, 'print KOT');
  waiter.end();
  await waiter.start();
  await around.calm();
  const before = around.tickets.length;
  for (const answer of ['Print', 'Cancel']) {
    waiter.app.device.set('dialogs.answer', answer);
    await done(waiter.app.askAboutLeftTickets());
  }
  expect(waiter.dialogs()).toEqual([['KOT print', expect.stringMatching(/^T1 · .*\n1 × X\n/)]]);
  expect(around.tickets.slice(before)).toMatchObject([{ tableName: 'T1', items: [{ name: 'X' }] }]);
});

test('what is on paper before the server has it is sent as printed', async () => {
  waiter.keepSettings({ 'tavolex-printer-prefs-v1': { kitchenPrinter: { id: 'k', address: 'tcp://k' } } });
  await waiter.startWork();
  waiter.app.usePosSettingsStore.setState({ kotEnabled: true });
  const sent: unknown[] = [];
  around.onServed = ({ method, data }) => {
    if (/post/i.test(String(method))) sent.push(JSON.parse(String(data)).kotPrinted);
  };
  for (const dish of ['first', 'added']) {
    waiter.setOnline(false);
    await send(dish);
    waiter.setOnline(true);
    await done(waiter.app.runDineInBackgroundSyncPass());
  }
  expect([around.tickets.length, sent]).toEqual([2, [true, true]]);
});

test('a bill doesn’t lock lines that nobody has sent, nor a table without an order', async () => {
  expect(await done(waiter.app.generateTableBill(table))).toBe('none');
  await send('X');
  waiter.app.useDineInStore.getState().addItemToTable({ _id: 'custom-Y', name: 'Y', price: 10 });
  expect(await done(waiter.app.generateTableBill(table))).toBe('unsent');
  expect(shown()).toMatchObject({ billGenerated: false, items: [{ quantity: 1 }] });
});

test('without a network guests pay what the device knows, one party after the other', async () => {
  waiter.keepSettings({ 'tavolex-printer-prefs-v1': { billingPrinter: { id: 'b', address: 'tcp://b' } } });
  await waiter.startWork();
  waiter.setOnline(false);
  const onCollected = jest.fn();
  for (const paymentMethod of ['upi', 'cash']) {
    await send(paymentMethod);
    expect(await done(waiter.app.generateTableBill(table))).toBe('queued');
    await done(waiter.app.printTableBill(table, NOBODY));
    await done(collect(onCollected, { paymentMethod }));
  }
  expect([onCollected.mock.calls.length, around.bills.length, shown()]).toEqual([2, 2, undefined]);

  waiter.end();
  waiter.setOnline(true);
  await waiter.start();
  await done(waiter.app.runDineInBackgroundSyncPass());
  const orders = bench.world.orders.everything();
  expect(orders.map((order) => [order.paymentMethod, order.items.map((line) => line.snapshotName)])).toEqual([
    ['upi', ['upi']],
    ['cash', ['cash']],
  ]);
});

test('staff are told when the device can’t store what has to wait for the network', async () => {
  waiter.setOnline(false);
  const full = jest.spyOn(waiter.storage, 'set').mockImplementation(() => {
    throw new Error('full');
  });
  const toasts = () => JSON.stringify(waiter.app.useToastStore.getState());
  await send('X');
  await done(collect());
  const alert = ['Order not saved on this device', expect.stringMatching(/^₹100 is kept only/)];
  expect(waiter.dialogs()).toEqual([alert, alert]);
  expect(toasts()).not.toMatch(/Saved locally/);
  full.mockRestore();
  await send('Y');
  expect(waiter.dialogs()).toHaveLength(2);
});

const PAGE = '<html><h1>502 Bad Gateway</h1></html>';

test.each([
  ['a page', { status: 502, body: PAGE, times: 0 }],
  ['a page, though the server has done the work', { status: 502, body: PAGE, times: 0, afterWork: true }],
  ['once that it failed, though the server has done the work', { status: 503, afterWork: true }],
])('staff hear of no failure while a gateway answers %s', async (_what, fault) => {
  const told = jest.fn();
  waiter.app.useToastStore.subscribe(({ queue }) => told(queue.map(({ title }) => title).join()));
  for (const path of ['/orders', '/orders/*']) bench.world.faults.add({ path, ...fault });
  await send('X');
  await done(waiter.app.generateTableBill(table));
  bench.world.faults.add({ path: '/orders/*/mark-paid', ...fault });
  await done(collect());
  expect([waiter.dialogs(), shown()]).toEqual([[], undefined]);
  expect(told).not.toHaveBeenCalledWith(expect.stringMatching(/\bnot\b|fail/i));
  bench.world.faults.clear();
  await done(waiter.app.runDineInBackgroundSyncPass());
  expect([books(), waiter.dialogs()]).toEqual([[['paid', 100]], []]);
});

test('an order that the server has only just got is shown, not printed, once more before it is paid', async () => {
  waiter.keepSettings({ 'tavolex-printer-prefs-v1': { billingPrinter: { id: 'b', address: 'tcp://b' } } });
  await waiter.startWork();
  waiter.setOnline(false);
  await send('X');
  await done(waiter.app.printTableBill(table, NOBODY));
  waiter.setOnline(true);
  const onCollected = jest.fn();
  await done(collect(onCollected, { printsBill: true }));
  expect([books(), onCollected.mock.calls]).toEqual([[['pending', 100]], []]);
  expect(titles()).toEqual(['Bill']);
  await done(collect(onCollected, { printsBill: true }));
  expect([books(), onCollected.mock.calls.length, around.bills.length]).toEqual([[['paid', 100]], 1, 1]);
});

test('only the amount on the button is collected; the receipt has the number of the bill', async () => {
  await send('X');
  const [order] = bench.world.orders.everything();
  const items = [{ menuItem: 'custom-Y', isCustom: true, customName: 'Y', quantity: 1, price: 50 }];
  await till.post(`/orders/${order!._id}/add-items`, { items });
  expect(await done(waiter.app.generateTableBill(table))).toBe('ready');
  await done(collect());
  expect([books(), titles()]).toEqual([[['pending', 150]], ['Bill']]);

  const receipt = { isPhoneValid: true, editPhone: jest.fn(), send: jest.fn() };
  await done(collect(jest.fn(), { amount: 150, receipt }));
  await around.calm();
  const [paid] = bench.world.orders.everything();
  expect(paid?.paymentStatus).toBe('paid');
  expect(receipt.send.mock.calls).toMatchObject([
    [{ amount: 150, invoiceNumber: expect.stringMatching(/^INV/) }],
  ]);
});

test('a bill that can’t be had within 4 seconds offers to try again', async () => {
  await till.post('/orders', {
    clientOrderId: 'other-till',
    orderType: 'dine-in',
    tableId: TABLE,
    paymentStatus: 'pending',
    items: [{ menuItem: 'custom-Y', isCustom: true, customName: 'Y', quantity: 1, price: 50 }],
  });
  const bill = waiter.app.generateTableBill(table);
  const request = await around.until(waiter, 'GET');
  await around.advance(4_000);
  expect([await bill, shown()]).toEqual(['failed', undefined]);
  await request.go();
  await around.calm();
  expect(shown()?.sentItems).toHaveLength(1);
});

test('a refused payment gives no receipt; it can be tried again, and counts once', async () => {
  await send('X');
  const receipt = { isPhoneValid: true, editPhone: jest.fn(), send: jest.fn() };
  const collectRefused = async (answer: string) => {
    waiter.app.device.set('dialogs.answer', answer);
    const payment = collect(jest.fn(), { receipt });
    await (await around.until(waiter, 'PUT')).go('broken');
    await done(payment);
    await around.calm();
    return [books(), shown()?.sentItems.length, receipt.send.mock.calls.length];
  };
  expect(await collectRefused('Cancel')).toEqual([[['pending', 100]], 1, 0]);
  expect(await collectRefused('Try again')).toEqual([[['paid', 100]], undefined, 1]);
  expect(titles()).toEqual(['Payment', 'Payment']);
});

test('whoever collects is asked first about dishes that a guest has added and nobody has accepted', async () => {
  await send('X');
  const orderId = bench.world.orders.everything()[0]!._id;
  await till.post('/__sandbox/guest/add-on', { orderId, items: [{ name: 'Masala Chai', quantity: 2 }] });
  expect(await done(waiter.app.generateTableBill(table))).toBe('ready');
  waiter.app.device.set('dialogs.answer', 'Cancel');
  await done(collect());
  expect([books(), waiter.dialogs()]).toMatchObject([
    [['pending', 100]],
    [['New dishes from the guest', expect.stringMatching(/^2 × Masala Chai/)]],
  ]);
  waiter.app.device.set('dialogs.answer', 'Collect without them');
  await done(collect());
  expect([books(), titles().length]).toEqual([[['paid', 100]], 2]);
});

test('what a guest asked to change is on the bill once staff accept it, and told as what it is', async () => {
  const items = [{ name: 'Masala Chai', quantity: 2 }];
  const guest = { via: 'table', tableNumber: '1', customerName: 'Ravi', items };
  const { _id: orderId } = (await till.post('/__sandbox/guest/order', guest)).body.data;
  const accepted = (await till.put(`/orders/${orderId}/status`, { status: 'confirmed' })).body.data;
  waiter.app.useDineInStore.getState().loadExistingOrder(TABLE, 'T1', accepted, { byTap: true });
  const told = () => waiter.app.useToastStore.getState().queue[0]?.title;
  const ask = async (wish: object) => {
    await till.post('/__sandbox/guest/request', { orderId, ...wish });
    const request = pendingCustomerOrderRequest(await done(waiter.app.readTableOrder(TABLE)))!;
    return () => waiter.app.answerCustomerRequest({ tableId: TABLE, orderId, request }, 'accept');
  };
  const accept = await ask({ type: 'modify', changes: [{ name: 'Masala Chai', quantity: 1 }] });
  waiter.setOnline(false);
  expect(await done(accept())).toBe(false);
  expect(titles()).toEqual(['Accept failed']);
  waiter.setOnline(true);
  const answer = accept();
  await (await around.until(waiter, 'reply to POST')).go('lost');
  expect(await done(answer)).toBe(true);
  expect([titles().length, told()]).toEqual([1, 'Customer changes accepted']);
  expect(shown()?.sentItems).toMatchObject([{ quantity: 1 }]);

  const cancel = await ask({ type: 'cancel' });
  await done(cancel());
  expect([shown(), told()]).toEqual([undefined, 'Order cancelled']);
});

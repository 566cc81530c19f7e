import { mainRestaurantId, seedId } from '@sandbox/core/seeding';
import { type Bench, emptyBooks, openBench } from '@sandbox/testing/bench';
import type { CreateOrderPayload } from '@/domain/orders/types';
import { type Step, Surroundings } from '@/testing/devices/surroundings';
import { WaiterTablet } from '@/testing/devices/waiterTablet';

let bench: Bench;
let around: Surroundings;
let tablet: WaiterTablet;

const sale: CreateOrderPayload = {
  clientOrderId: 'sale-1',
  orderType: 'counter',
  items: [{ menuItem: seedId('dishes', 5), quantity: 1, notes: '' }],
  paymentMethod: 'cash',
  paymentStatus: 'paid',
  totalAmount: 120,
  skipStockDeduction: true,
};

beforeAll(async () => {
  bench = await openBench();
});

beforeEach(async () => {
  emptyBooks(bench.world);
  around = new Surroundings(bench, () => 0.3);
  tablet = new WaiterTablet('A', around);
  await tablet.startWork();
});

const waiting = () =>
  tablet.app.sales.getState().offlineOrders.map(({ id, status, lastError }) => [id, status, lastError]);
const booked = () => bench.world.orders.everything().map(({ clientOrderId }) => clientOrderId);

async function recover(): Promise<void> {
  void tablet.app.runOnlineRecovery();
  await around.calm();
}

type Fate = Parameters<Step['go']>[0];

test.each<[string, [step: string, how: Fate][]]>([
  ['', []],
  ['and the first request got lost', [['POST /orders', 'lost']]],
  ['and the first reply got lost', [['reply to POST /orders', 'lost']]],
  ['and the server was down for a moment', [['POST /orders', 'broken']]],
])('a sale made offline reaches the server once, though the app was ended %s', async (_name, faults) => {
  tablet.setOnline(false);
  await tablet.app.sales.getState().addOrder(sale);
  await recover();
  expect(tablet.app.sales.getState().recoveryPhase).toBe('offline');
  tablet.end();
  await tablet.start();
  tablet.setOnline(true);
  void tablet.app.runOnlineRecovery();
  for (const [step, how] of faults) await (await around.until(tablet, step)).go(how);
  await around.calm();
  await recover();
  expect(booked()).toEqual(['sale-1']);
  expect(waiting()).toEqual([]);
});

const refuse = (message: string, code?: string) =>
  bench.world.faults.add({ method: 'POST', path: '/orders', status: 422, body: { message, code } });

test('a refused sale stays with its reason, unless it was refused for the closed day', async () => {
  const { addOrder } = tablet.app.sales.getState();
  await addOrder(sale);
  await addOrder({ ...sale, clientOrderId: 'sale-2' });
  refuse('Masala Chai is not available');
  refuse('Business day is not open.');
  await recover();
  expect(waiting()).toEqual([
    ['sale-1', 'failed', 'Masala Chai is not available'],
    ['sale-2', 'failed', 'Business day is not open.'],
  ]);
  // Staff were told that it would reach the server. The other one will.
  expect(tablet.dialogs()).toEqual([
    ['Order not accepted by the server', '₹120 · Masala Chai is not available'],
  ]);
  tablet.app.day.setState({ currentDayStatus: 'closed' });
  tablet.app.day.setState({ currentDayStatus: 'open' });
  await around.advance(200);
  await around.calm();
  expect(tablet.dialogs()).toHaveLength(1);
  expect(booked()).toEqual(['sale-2']);
  expect(waiting()).toEqual([['sale-1', 'failed', 'Masala Chai is not available']]);
  await tablet.app.sales.getState().dismissFailed('sale-1');
  tablet.end();
  await tablet.start();
  await tablet.app.sales.getState().init();
  expect(waiting()).toEqual([]);
});

test('sales go out in the order of their time; one that alone gets no answer holds the others up for a while', async () => {
  for (const clientOrderId of ['sale-1', 'sale-2', 'sale-3']) {
    await tablet.app.sales.getState().addOrder({ ...sale, clientOrderId });
    around.nowMs += 1_000;
  }
  const pass = async (how: Fate) => {
    void tablet.app.sales.getState().syncOrders();
    await (await around.until(tablet, 'POST /orders')).go(how);
    await around.calm();
  };
  await pass('lost');
  expect(booked()).toEqual([]);
  await pass('well');
  expect(booked()).toEqual(['sale-1', 'sale-2', 'sale-3']);

  for (const clientOrderId of ['odd', 'good']) {
    await tablet.app.sales.getState().addOrder({ ...sale, clientOrderId });
    around.nowMs += 1_000;
  }
  for (let round = 0; round < 3; round++) await pass('lost');
  await pass('well');
  expect(booked().slice(3)).toEqual(['good', 'odd']);
});

test('a sale that is on its way isn’t sent once more beside that', async () => {
  await tablet.app.sales.getState().addOrder(sale);
  void tablet.app.sales.getState().syncOrders();
  const request = await around.until(tablet, 'POST /orders');
  void tablet.app.sales.getState().syncOrders();
  await around.settle();
  expect(around.steps).toEqual([request]);
});

test('a paused dish or a shortage keeps no sale that was paid out of the books', async () => {
  await tablet.app.sales.getState().addOrder({ ...sale, skipStockDeduction: false });
  refuse('Masala Chai is not available', 'ITEM_UNAVAILABLE');
  await recover();
  expect([booked(), waiting()]).toEqual([['sale-1'], []]);
});

test('only staff who lose a sale hear nothing of it when it is gone', async () => {
  const { addOrder, dismissFailed } = tablet.app.sales.getState();
  const confirmed: string[] = [];
  for (const clientOrderId of ['sale-1', 'sale-2']) {
    await addOrder({ ...sale, clientOrderId });
    tablet.app.notifyWhenOfflineOrderSynced(clientOrderId, () => confirmed.push(clientOrderId));
  }
  await dismissFailed('sale-1');
  await recover();
  expect([booked(), confirmed]).toEqual([['sale-2'], ['sale-2']]);
});

test('a sale waits for staff of its own restaurant', async () => {
  tablet.setOnline(false);
  await tablet.app.sales.getState().addOrder(sale);
  await tablet.signIn('theirs');
  tablet.setOnline(true);
  await recover();
  expect([booked(), waiting()]).toEqual([[], [['sale-1', 'pending', null]]]);
  await tablet.signIn('ours');
  await recover();
  expect(bench.world.orders.everything().map(({ restaurantId }) => restaurantId)).toEqual([mainRestaurantId]);
});

test('a device that fails to read or to store its sales sends them all the same', async () => {
  const read = tablet.storage.get.bind(tablet.storage);
  tablet.storage.set('@tavolex/offline_orders/sale-0', '{}');
  jest.spyOn(tablet.storage, 'get').mockImplementation((key) => {
    if (key.startsWith('@tavolex/offline_orders')) throw new Error('broken disk');
    return read(key);
  });
  tablet.end();
  await tablet.start();
  const { addOrder } = tablet.app.sales.getState();
  await expect(addOrder(sale)).rejects.toThrow('broken disk');
  await recover();
  expect(booked()).toEqual(['sale-1']);
});

test('the one list of earlier versions is taken over; what was queued since is newer', async () => {
  const account = { userId: seedId('users', 1), restaurantId: '', apiBase: tablet.app.getApiBaseURL() };
  const earlier = [
    { payload: sale, status: 'odd', account },
    { id: 'sale-2', payload: sale, status: 'failed' },
    {},
    7,
  ];
  tablet.storage.set('@tavolex/offline_orders', JSON.stringify(earlier));
  tablet.end();
  await tablet.start();
  const { sales } = tablet.app;
  const loading = sales.getState().init();
  void sales.getState().addOrder({ ...sale, clientOrderId: 'sale-2' });
  void sales.getState().addOrder({ ...sale, clientOrderId: 'sale-3' });
  await loading;
  expect(waiting().map(([id, status]) => `${id} ${status}`)).toEqual([
    'sale-1 pending',
    'sale-2 pending',
    'sale-3 pending',
  ]);
  await around.settle();
  const keys = [...tablet.storage.keys()].filter((key) => key.startsWith('@tavolex/offline_orders'));
  expect(keys.sort()).toEqual([1, 2, 3].map((n) => `@tavolex/offline_orders/sale-${n}`));
  await recover();
  expect(booked().sort()).toEqual(['sale-1', 'sale-2', 'sale-3']);
});

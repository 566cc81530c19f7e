import { mainRestaurantId, seedId } from '@sandbox/core/seeding';
import { type Bench, openBench } from '@sandbox/testing/bench';
import type { CreateOrderPayload } from '@/domain/orders/types';
import { type Step, Surroundings, Tablet } from '@/testing/tablet';

let bench: Bench;
let around: Surroundings;
let tablet: Tablet;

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
  bench.world.orders.replaceAll([]);
  bench.world.repeats.clear();
  bench.world.faults.clear();
  around = new Surroundings(bench, () => 0.3);
  tablet = new Tablet('A', around);
  tablet.keepSession('ours');
  await tablet.start();
  await around.calm();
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
  [
    'the first reply got lost, and so did the question about it',
    [
      ['reply to POST /orders', 'lost'],
      ['GET /orders/client', 'lost'],
    ],
  ],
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

test('a refused sale stays with its reason, unless it was refused for the closed day', async () => {
  const { addOrder } = tablet.app.sales.getState();
  const refuse = (message: string) =>
    bench.world.faults.add({ method: 'POST', path: '/orders', status: 422, body: { message } });
  await addOrder(sale);
  await addOrder({ ...sale, clientOrderId: 'sale-2' });
  refuse('Masala Chai is not available');
  refuse('Business day is not open.');
  await recover();
  expect(waiting()).toEqual([
    ['sale-1', 'failed', 'Masala Chai is not available'],
    ['sale-2', 'failed', 'Business day is not open.'],
  ]);
  await recover();
  expect(booked()).toEqual(['sale-2']);
  expect(waiting()).toEqual([['sale-1', 'failed', 'Masala Chai is not available']]);
  await tablet.app.sales.getState().dismissFailed('sale-1');
  tablet.end();
  await tablet.start();
  await tablet.app.sales.getState().init();
  expect(waiting()).toEqual([]);
});

test('a sale waits for staff of its own restaurant', async () => {
  tablet.setOnline(false);
  await tablet.app.sales.getState().addOrder(sale);
  await tablet.changePlace('theirs');
  tablet.setOnline(true);
  await recover();
  expect([booked(), waiting()]).toEqual([[], [['sale-1', 'pending', null]]]);
  await tablet.changePlace('ours');
  await recover();
  expect(bench.world.orders.everything().map(({ restaurantId }) => restaurantId)).toEqual([mainRestaurantId]);
});

test('a sale that the device fails to store, or whose restaurant was not known yet, is sent all the same', async () => {
  const account = { userId: seedId('users', 1), restaurantId: '', apiBase: tablet.app.getApiBaseURL() };
  tablet.storage.set('@tavolex/offline_orders', JSON.stringify([{ payload: sale, account }]));
  await recover();
  expect([booked(), waiting()]).toEqual([['sale-1'], []]);

  tablet.end();
  await tablet.start();
  const read = tablet.storage.get.bind(tablet.storage);
  jest.spyOn(tablet.storage, 'get').mockImplementation((key) => {
    if (key === '@tavolex/offline_orders') throw new Error('broken disk');
    return read(key);
  });
  const { addOrder } = tablet.app.sales.getState();
  await expect(addOrder({ ...sale, clientOrderId: 'sale-2' })).rejects.toThrow('broken disk');
  await recover();
  expect(booked()).toEqual(['sale-1', 'sale-2']);
});

test('a sale that is queued while the stored ones are read joins them, newer than its stored copy', async () => {
  const { addOrder } = tablet.app.sales.getState();
  await addOrder(sale);
  await addOrder({ ...sale, clientOrderId: 'sale-2' });
  tablet.storage.set(
    '@tavolex/offline_orders',
    JSON.stringify([
      { payload: sale, status: 'odd' },
      { id: 'sale-2', payload: sale, status: 'failed' },
      {},
      7,
    ]),
  );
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
  expect(JSON.parse(tablet.storage.get('@tavolex/offline_orders') ?? '')).toHaveLength(3);
});

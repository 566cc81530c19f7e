import { seedId } from '@sandbox/core/seeding';
import { type Bench, type Caller, emptyBooks, openBench } from '@sandbox/testing/bench';
import { QueryClient } from '@tanstack/react-query';
import type { PosOrder } from '@/domain/orders/types';
import { Surroundings } from '@/testing/devices/surroundings';
import { WaiterTablet } from '@/testing/devices/waiterTablet';
import type { TableRow } from './types';

const TABLE = seedId('tables', 1);
const cache = new QueryClient({ defaultOptions: { queries: { gcTime: Number.POSITIVE_INFINITY } } });

let bench: Bench;
let around: Surroundings;
let tablet: WaiterTablet;
let till: Caller;

beforeAll(async () => {
  bench = await openBench();
});
afterAll(() => cache.clear());

beforeEach(async () => {
  emptyBooks(bench.world);
  around = new Surroundings(bench, () => 0.3);
  till = bench.as(2);
  tablet = new WaiterTablet('A', around);
  await tablet.startWork();
  tablet.app.attachQueryClient(cache);
  bench.world.log.clear();
});

async function newOrder(dish: string): Promise<PosOrder> {
  const items = [{ menuItem: `custom-${dish}`, name: dish, price: 10, quantity: 1 }];
  return (await till.post('/orders', { orderType: 'dine-in', tableId: TABLE, items })).body.data;
}

/** What the table's order is taken for, and what the server was asked for it. */
async function find(row: TableRow, businessDate?: string) {
  cache.setQueryData(['tables', 'default'], [{ _id: TABLE, ...row }]);
  bench.world.log.clear();
  const found = tablet.app.fetchRunningTableOrder(TABLE, businessDate);
  await around.calm();
  const asked = bench.world.log.list({}).map(({ path, query }) => {
    const params = Object.entries(query as object).map((pair) => pair.join('='));
    return [path.replace(/\/[0-9a-f]{24}/, ''), ...params].join(' ');
  });
  return [(await found)?.items?.[0]?.snapshotName ?? null, ...asked];
}

test('the cached tables answer where they can, the server where they can’t', async () => {
  const order = await newOrder('Cake');
  expect(await find({ currentOrder: order })).toEqual(['Cake']);
  expect(await find({ currentOrder: { _id: order._id } })).toEqual(['Cake', '/orders']);
  expect(await find({ currentOrder: { _id: 'local:1' } })).toEqual(['Cake', '/orders/table scope=open']);
  const guests: PosOrder = { ...order, _id: 'a'.repeat(24), items: [{ snapshotName: 'Soup' }] };
  expect(await find({ currentOrder: order, pendingCustomerQrOrder: guests })).toEqual(['Soup']);

  await till.put(`/orders/${order._id}/mark-paid`, { paymentMethod: 'cash' });
  const everything = ['/orders/table scope=open', '/orders/table businessDate=2026-03-05', '/orders/table'];
  expect(await find({ currentOrder: order._id }, '2026-03-05')).toEqual([null, '/orders', ...everything]);
});

test('a waiting guest’s order is accepted for the bill only when staff have said so', async () => {
  const body = {
    via: 'table',
    tableNumber: '1',
    customerName: 'Guest',
    items: [{ name: 'Masala Chai', quantity: 1 }],
  };
  const { _id } = (await till.post('/__sandbox/guest/order', body)).body.data;
  cache.clear();
  const prepare = async (accepts: boolean) => {
    const order = { tableId: TABLE, byTap: true, accepts };
    const id = tablet.app.ensureGuestQrOrderReadyForBilling(order);
    await around.calm();
    return [await id, bench.world.orders.everything()[0]?.status];
  };
  expect(await prepare(false)).toEqual([null, 'pending']);
  expect(await prepare(true)).toEqual([_id, 'confirmed']);
  expect(tablet.app.tables().activeTableId).toBe(TABLE);

  // Also without internet.
  await till.post('/__sandbox/guest/add-on', { orderId: _id, items: body.items });
  const currentOrder = (await till.get(`/orders/${_id}`)).body.data;
  cache.setQueryData(['tables', 'default'], [{ _id: TABLE, currentOrder }]);
  tablet.setOnline(false);
  expect(await prepare(true)).toEqual([_id, 'confirmed']);
  expect(tablet.app.tables().tableOrders[TABLE]?.sentItems).toMatchObject([{ quantity: 2 }]);
});

test.each([
  ['the lists of orders', 'SINGLE_ORDER_PER_TABLE'],
  ['the lists of orders', 'SHARED_SEATING'],
  ['their table’s row', 'SINGLE_ORDER_PER_TABLE'],
] as const)(
  'without internet staff accept for the bill what guests have added, known only to %s, %s',
  async (knower, qrOrderMode) => {
    emptyBooks(bench.world, { qrOrderMode });
    await tablet.startWork();
    tablet.app.attachQueryClient(cache);
    const currentOrder = await newOrder('Cake');
    const { _id: orderId = '' } = currentOrder;
    const items = [{ name: 'Masala Chai', quantity: 1 }];
    await till.post('/__sandbox/guest/add-on', { orderId, items });
    const copies = [currentOrder, (await till.get(`/orders/${orderId}`)).body.data];
    const [atTable, listed] = knower === 'the lists of orders' ? copies : copies.reverse();
    cache.setQueryData(['tables', 'default'], [{ _id: TABLE, currentOrder: atTable }]);
    cache.setQueryData(['orders', {}], [listed]);
    tablet.setOnline(false);
    const order = { tableId: TABLE, preferredOrderId: orderId, byTap: true, accepts: true };
    void tablet.app.ensureGuestQrOrderReadyForBilling(order);
    await around.calm();
    expect(tablet.app.tables().tableOrders[TABLE]?.sentItems).toHaveLength(2);
    tablet.setOnline(true);
    void tablet.app.flushQueuedMutations();
    await around.calm();
    expect(bench.world.orders.everything()[0]?.guestQrAddOnPending).toBe(false);
  },
);

test('a table shows what the lists know of its order before the server has answered, but no copy without dishes', async () => {
  const old = await newOrder('Cake');
  const { _id: orderId } = old;
  await till.post('/__sandbox/guest/add-on', { orderId, items: [{ name: 'Masala Chai', quantity: 1 }] });
  const now: PosOrder = (await till.get(`/orders/${orderId}`)).body.data;
  tablet.app.tables().loadExistingOrder(TABLE, 'T1', old);
  for (const listed of [now, { ...now, updatedAt: '2999', items: [] }]) {
    cache.setQueryData(['orders', {}], [listed]);
    void tablet.app.refreshTableOrder(TABLE);
    await around.settle();
    const { sentItems, qrOrderSegments } = tablet.app.tables().tableOrders[TABLE]!;
    expect([sentItems, qrOrderSegments]).toMatchObject([[{ quantity: 1 }], [{ pendingAccept: true }]]);
  }
});

test('a table’s lines go out by themselves soon after the network is back', async () => {
  const stop = tablet.app.installDineInBackgroundSync();
  tablet.setOnline(false);
  tablet.app.tables().selectTable(TABLE, 'T1');
  tablet.app.tables().addItemToTable({ _id: 'custom-x', name: 'X', price: 10 });
  expect(tablet.app.countPendingLocalDineInSync()).toBe(1);
  void tablet.app.sendLines(TABLE, () => undefined);
  await around.calm();
  tablet.setOnline(true);
  for (const waitMs of [299, 1]) {
    expect(bench.world.orders.everything()).toHaveLength(0);
    around.nowMs += waitMs;
    around.ring();
    await around.calm();
  }
  expect(bench.world.orders.everything()).toHaveLength(1);
  expect(tablet.app.countPendingLocalDineInSync()).toBe(0);
  stop();
});

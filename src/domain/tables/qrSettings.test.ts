import { type Bench, openBench } from '@sandbox/testing/bench';
import type { PosOrder } from '@/domain/orders/types';
import { Surroundings } from '@/testing/devices/surroundings';
import { WaiterTablet } from '@/testing/devices/waiterTablet';

let bench: Bench;
let around: Surroundings;
let tablet: WaiterTablet;

beforeEach(async () => {
  bench = await openBench();
  around = new Surroundings(bench, () => 0.3);
  tablet = new WaiterTablet('A', around);
  await tablet.startWork();
});

const change = (value: boolean) =>
  tablet.app.updateRestaurantTableQrSettings({ autoAcceptTableQrOrders: value }).catch(() => 'refused');
const settings = () => tablet.app.tableQrSettingsFromUser();

test('a setting changes at once, and a refusal takes back nothing but that', async () => {
  const before = settings().autoAcceptTableQrOrders;
  const refused = change(!before);
  expect(settings().autoAcceptTableQrOrders).toBe(!before);
  const mode = tablet.app.updateRestaurantTableQrSettings({ qrOrderMode: 'SHARED_SEATING' });
  await (await around.until(tablet, 'PUT /restaurant')).go('broken');
  await around.calm();
  await mode;
  expect(await refused).toBe('refused');
  expect(settings()).toEqual({ autoAcceptTableQrOrders: before, qrOrderMode: 'SHARED_SEATING' });
});

test('without a network it is not changed later, nor for who signs in meanwhile', async () => {
  const before = settings().autoAcceptTableQrOrders;
  tablet.setOnline(false);
  const refused = change(!before);
  await around.calm();
  expect([await refused, settings().autoAcceptTableQrOrders]).toEqual(['refused', before]);
  expect(await tablet.app.getPendingMutationCount()).toBe(0);

  tablet.setOnline(true);
  void change(!before);
  await around.settle();
  await tablet.signIn('theirs');
  const theirs = settings();
  await around.calm();
  expect(settings()).toEqual(theirs);
});

const joke = { customerName: 'Joker', items: [{ name: 'Butter Naan', quantity: 50 }] };
const orderAsGuest = async (order: object) =>
  (await bench.nobody.post('/__sandbox/guest/order', { ...joke, ...order })).body.data;
const statusOf = (order: PosOrder) =>
  bench.world.orders.everything().find(({ _id }) => _id === order._id)?.status;

test('only what guests order at a table is accepted unasked', async () => {
  void change(true);
  await around.calm();
  const ways = [
    { via: 'table', tableNumber: '1' },
    { via: 'store' },
    { via: 'counter', orderType: 'pre-order' },
  ];
  const orders = await Promise.all(ways.map(orderAsGuest));
  void tablet.app.autoAcceptAllPendingGuestQrOrders(orders);
  for (const order of orders) void tablet.app.autoAcceptGuestQrOrderIfEnabled(order);
  await around.calm();
  expect(orders.map(statusOf)).toEqual(['confirmed', 'pending', 'pending']);
});

test.each([
  ['just now, and nobody told this device', 0, 'confirmed'],
  ['a moment ago', 3_000, 'pending'],
])('accepting unasked was switched off elsewhere %s', async (_when, agoMs, status) => {
  void change(true);
  await around.calm();
  void tablet.app.useAuthStore.getState().refreshUser();
  await around.calm();
  await bench.as(1).put('/restaurant', { settings: { autoAcceptTableQrOrders: false } });
  const order = await orderAsGuest({ via: 'table', tableNumber: '1' });
  around.nowMs += agoMs;
  void tablet.app.autoAcceptAllPendingGuestQrOrders([order]);
  await around.calm();
  expect(statusOf(order)).toBe(status);
});

test('a user who is read while a setting is on its way leaves it as it was set', async () => {
  const before = settings().autoAcceptTableQrOrders;
  void tablet.app.useAuthStore.getState().refreshUser();
  const late = await around.until(tablet, 'reply to GET /auth/me');
  around.drop(late);
  void change(!before);
  await around.calm();
  around.steps.push(late);
  await around.calm();
  expect(settings().autoAcceptTableQrOrders).toBe(!before);
});

import { mainRestaurantId } from '@sandbox/core/seeding';
import { openBench } from '@sandbox/testing/bench';
import type { CrmCustomer } from '@/domain/customers/types';
import { Device } from '@/testing/devices/device';
import type { Load } from '@/testing/devices/freshModules';
import { Surroundings } from '@/testing/devices/surroundings';

const open = (load: Load) => ({
  ...load<typeof import('./outboxes')>('@/domain/sync/outboxes'),
  ...load<typeof import('./signOut')>('@/domain/sync/signOut'),
  ...load<typeof import('@/domain/businessDay/refusals')>('@/domain/businessDay/refusals'),
  ...load<typeof import('@/domain/checkout/offlineStore')>('@/domain/checkout/offlineStore'),
  ...load<typeof import('@/domain/tables/dineIn/dineInStore')>('@/domain/tables/dineIn/dineInStore'),
  ...load<typeof import('@/domain/customers/changes')>('@/domain/customers/changes'),
  ...load<typeof import('@/domain/customers/writeKinds')>('@/domain/customers/writeKinds'),
  ...load<typeof import('@/domain/notifications/toastStore')>('@/domain/notifications/toastStore'),
  ...load<typeof import('@/server/cache/waitingChanges')>('@/server/cache/waitingChanges'),
  ...load<typeof import('@/server/offline/offlineMutationQueue')>('@/server/offline/offlineMutationQueue'),
  ...load<typeof import('@/server/session/authConsumers')>('@/server/session/authConsumers'),
});

class Office extends Device<ReturnType<typeof open>> {
  protected readonly open = open;
  protected override install(): void {
    this.app.showWaitingChanges();
  }
}

let around: Surroundings;
let office: Office;
let guestId: string;

const allergies = () => around.bench.world.customers.get(mainRestaurantId, guestId).allergies;
const isSignedIn = () => office.app.useAuthStore.getState().isAuthenticated;
const told = () => office.app.useToastStore.getState().queue.map(({ title }) => title);

/** She notes it, and the request is on its way. */
async function note() {
  void office.app
    .saveCustomer(guestId, { allergies: 'Peanuts' }, 'k1', { allergies: '' } as CrmCustomer)
    .catch(() => undefined);
  return around.until(office, 'PUT /crm/customer');
}

beforeEach(async () => {
  around = new Surroundings(await openBench(), () => 0.7);
  const [first] = around.bench.world.customers.all(mainRestaurantId);
  around.bench.world.customers.patch(first!, { allergies: '' });
  guestId = first!._id;
  office = new Office('A', around);
  await office.startWork();
});
afterEach(() => office.end());

test('what waits for its user goes out before she does', async () => {
  await (await note()).go('lost');
  await around.settle();
  void office.app.signOut();
  // The line loses another one.
  await (await around.until(office, 'PUT /crm/customer')).go('lost');
  await around.settle();
  for (let second = 0; second < 4 && isSignedIn(); second++) {
    await around.advance(1_000);
    await around.calm();
  }
  expect([allergies(), isSignedIn(), office.dialogs()]).toEqual(['Peanuts', false, []]);
});

test('without an answer she hears what stays behind, and it waits for her', async () => {
  office.app.device.set('dialogs.answer', 'Sign out');
  await note();
  void office.app.signOut();
  await around.advance(5_000);
  expect(office.dialogs()).toEqual([
    ['Sign out', expect.stringContaining('1 change waits for the network. Only you can send it.')],
  ]);
  expect([isSignedIn(), told()]).toEqual([true, ['Signing out…']]);
  // Signing out cancels what is on its way.
  await around.calm();
  expect([allergies(), isSignedIn(), told()]).toEqual(['', false, []]);

  await office.signIn(2);
  await around.calm();
  expect([allergies(), await office.app.countForColleagues()]).toEqual(['', 1]);
  await office.signIn('ours');
  await around.advance(10_000);
  await around.calm();
  expect(allergies()).toBe('Peanuts');
});

test('with nothing left to send she is asked only where the Wi-Fi has no internet', async () => {
  office.app.device.set('dialogs.answer', 'Cancel');
  void office.app.signOut();
  await around.advance(2_100);
  expect(office.dialogs()).toEqual([
    ['Sign out', expect.stringContaining('No internet: nobody can sign in here until it is back.')],
  ]);
  expect(isSignedIn()).toBe(true);
  void office.app.signOut();
  await (await around.until(office, 'GET /healthz')).go('well');
  await around.calm();
  expect([office.dialogs().length, isSignedIn()]).toEqual([1, false]);
});

test('staff hear of table orders and sales that are on this device alone', async () => {
  const payment = {
    kind: 'pay',
    key: 'k1',
    tableId: 't2',
    orderId: 'local:1',
    paymentMethod: 'cash',
  } as const;
  // Signing in again doesn't help with what the server has refused.
  const refusal = { reason: 'No right', atMs: Date.now(), times: 1, userId: 'u', isPassing: false };
  const refused = { ...payment, key: 'k2', tableId: 't3', orderId: 'o3', amount: 90, refusal };
  office.app.useDineInStore.setState({ writes: [{ ...payment, amount: 130 }, refused] });
  // Sales go when the next day opens.
  const paid = { paymentMethod: 'cash', paymentStatus: 'paid', skipStockDeduction: false } as const;
  const sell = () => office.app.offlineOrderOf({ orderType: 'counter', items: [], ...paid });
  const late = { status: 'failed', lastError: office.app.DAY_CLOSED } as const;
  office.app.useOfflineStore.setState({
    offlineOrders: [sell(), sell()].map((sale) => ({ ...sale, ...late })),
  });
  const pay = { url: '/orders/o5/mark-paid', method: 'put', data: { paymentMethod: 'cash' }, amount: 60 };
  await office.app.enqueueMutation(pay);
  // What was only typed isn't sent by itself: it doesn't count.
  office.app.useDineInStore.getState().selectTable('t4', 'T4');
  office.app.useDineInStore.getState().addItemToTable({ _id: 'tea', name: 'Tea', price: 20 });
  void office.app.signOut();
  await around.advance(5_000);
  expect(office.dialogs()).toEqual([
    ['Sign out', expect.stringContaining('Orders that only this device has: 4.')],
  ]);
  // Where the server ends the session, the sign-in tells it.
  void office.app.useAuthStore.getState().logoutLocal();
  await around.advance(1_000);
  expect([isSignedIn(), await office.app.countOrdersHere()]).toEqual([false, 4]);
});

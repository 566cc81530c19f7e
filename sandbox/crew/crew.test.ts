/*
 * Exercises the crew routes by requests to a bench that is opened anew before each test, so
 * accounts, orders and clock shifts from one test never reach the next. Requests go out as a
 * numbered sample user or as nobody, and the clock is moved through the `/__sandbox` routes. Where
 * an answer alone can't show the effect, the tests look into `bench.world`.
 */
import { seedId } from '../core/seeding';
import { hourMs, minuteMs } from '../core/time';
import { ordersFor } from '../orders/lists';
import { type Bench, openBench } from '../testing/bench';

let bench: Bench;
beforeEach(async () => {
  bench = await openBench();
});

/**
 * The same account as `bench.as(7)`: the owner acts on this path while the cook's own requests
 * show the effect.
 */
const cook = `/crew/${seedId('users', 7)}`;
/**
 * Gives the user on success and the bare status otherwise, so one helper serves both kinds of
 * expectation.
 */
const signIn = async (email: string, password: string) => {
  const { status, body } = await bench.nobody.post('/auth/login', { email, password });
  return status === 200 ? body.data.user : status;
};

test('a new account signs in, until it is switched off or deleted', async () => {
  const owner = bench.as(1);
  // The space in the mobile number is dropped before it is stored, but the one at the end of the
  // password counts and has to be sent again at sign-in.
  const fresh = { name: 'Nita', mobile: '90000 00555', password: 'Secret ', kitchenIds: ['kitchen', 'bar'] };
  const { data } = (await owner.post('/crew', fresh)).body;
  expect(data).toMatchObject({ role: 'crew_member', isActive: true, deviceStatus: 'offline' });
  expect(JSON.stringify(data)).not.toMatch(/secret|password/i);
  expect(await signIn('9000000555', 'Secret ')).toMatchObject({
    role: 'crew',
    staffRole: 'COOK',
    kitchenStation: 'kitchen',
  });
  // Both requests wait for their hash before the number is checked. Check and insert then run
  // without a pause, so the second finds the number taken. Sorting makes it irrelevant which one
  // wins.
  const again = await Promise.all([1, 2].map(() => owner.post('/crew', { ...fresh, mobile: '9000000556' })));
  expect(again.map(({ status }) => status).sort()).toEqual([200, 409]);
  expect((await owner.post('/crew', { name: 'Nita', password: 'x' })).status).toBe(400);

  const path = `/crew/${data._id}`;
  // Kitchen wins wherever it stands and however it is written; an unknown name alone falls back to
  // kitchen; " Bar" is trimmed; of dessert and bar the first counts.
  const stations = [['bar', 'KITCHEN'], ['tandoor'], [' Bar'], ['dessert', 'bar']];
  const worksAt = [];
  for (const kitchenIds of stations) {
    await owner.patch(path, { kitchenIds });
    worksAt.push((await signIn('9000000555', 'Secret ')).kitchenStation);
  }
  expect(worksAt).toEqual(['kitchen', 'kitchen', 'bar', 'dessert']);

  await owner.patch(path, { status: 'inactive' });
  expect(await signIn('9000000555', 'Secret ')).toBe(403);
  // An empty password means "keep the old one", so the next sign-in still uses the first password.
  await owner.patch(path, { status: 'active', password: '' });
  expect(await signIn('9000000555', 'Secret ')).toMatchObject({ name: 'Nita' });
  await owner.delete(path);
  expect(await signIn('9000000555', 'Secret ')).toBe(400);
});

test('the first cook finds what is ordered from now on, and what is still to come', async () => {
  const owner = bench.as(10);
  const order = async (more: object = {}) => {
    const items = [{ menuItem: seedId('dishes', 101), quantity: 1 }];
    return (await owner.post('/orders', { orderType: 'counter', items, ...more })).body.data._id;
  };
  // `now` works when taken off the world, because it is an arrow function that keeps its `this`.
  const { now } = bench.world;
  await order();
  const ahead = await order({ orderType: 'pre-order', scheduledAt: now() + hourMs });
  const hire = (mobile: string) =>
    owner.post('/crew', { name: 'Nita', mobile, password: 'Secret', kitchenIds: ['kitchen'] });
  const { _id: first } = (await hire('9000000555')).body.data;
  const later = await order();
  await owner.delete(`/crew/${first}`);
  // The second hire must not start the boards afresh, or `later` would be missing below. The very
  // first order stays hidden, as it came before there was a cook.
  const { _id: second } = (await hire('9000000556')).body.data;
  await bench.nobody.post('/__sandbox/clock', { advanceMs: hourMs });
  const cook = bench.world.users.everything().find(({ _id }) => _id === second)!;
  const shown = ordersFor(bench.world, cook, {}).map(({ _id }) => _id);
  expect(shown).toEqual([ahead, later]);
});

// The rows hold functions because the table is built before `beforeEach` has opened a bench.
test.each([
  ['a new password', () => bench.as(1).post(`${cook}/reset-password`, { password: 'New' })],
  ['a forced sign-out', () => bench.as(1).post(`${cook}/force-logout`)],
  ['switching it off', () => bench.as(1).patch(cook, { status: 'inactive' })],
  ['deleting it', () => bench.as(1).delete(cook)],
])('%s ends the sessions of an account', async (_what, end) => {
  const device = bench.as(7);
  expect((await device.get('/auth/me')).status).toBe(200);
  expect((await end()).status).toBe(200);
  expect((await device.get('/auth/me')).body.code).toBe('SESSION_INVALIDATED');
});

test('its work and its time on duty are counted', async () => {
  await bench.nobody.post('/__sandbox/reset', { now: '2026-03-05T09:00:00Z' });
  const beat = { deviceId: 'tablet-9', platform: 'android', printerConnected: true };
  const work = async (status: string) =>
    bench.as(7).put(`/orders/${seedId('orders', 1044)}/status`, { status });
  // Thirty beats a minute apart make the half hour expected below.
  for (let minute = 0; minute < 30; minute += 1) {
    await bench.as(7).post('/devices/heartbeat', beat);
    await bench.nobody.post('/__sandbox/clock', { advanceMs: minuteMs });
  }
  // The sample's own work of the day.
  bench.world.statusChanges.replaceAll([]);
  // The repeated status must not count twice: one order accepted, one prepared.
  await work('preparing');
  await work('preparing');
  await work('ready');
  const performance = async () => (await bench.as(1).get(`${cook}/performance`)).body.data;
  expect(await performance()).toEqual({
    ordersAcceptedToday: 1,
    ordersPreparedToday: 1,
    onlineHoursToday: 0.5,
    pendingPrintCount: 4,
  });
  const status = async () => {
    const { deviceStatus, printerStatus, todayOrdersCount } = (await bench.as(1).get(cook)).body.data;
    return [deviceStatus, printerStatus, todayOrdersCount];
  };
  expect(await status()).toEqual(['online', 'connected', 1]);
  // Three minutes without a beat put the tablet offline, and its printer with it, though the last
  // beat reported it connected. The work done today remains.
  await bench.nobody.post('/__sandbox/clock', { advanceMs: 3 * minuteMs });
  expect(await status()).toEqual(['offline', 'disconnected', 1]);
  // The clock now stands at 21:33 UTC, which is already the next local day, so the day's figures
  // start from zero.
  await bench.nobody.post('/__sandbox/clock', { advanceMs: 12 * hourMs });
  expect(await performance()).toMatchObject({ ordersPreparedToday: 0, onlineHoursToday: 0 });
});

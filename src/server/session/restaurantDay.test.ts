/*
 * A tablet's day with a real server: what its people notice, and what reaches the restaurants' books.
 */
import { seedId } from '@sandbox/core/seeding';
import { type Sandbox, samplePeople, startSandbox } from '@sandbox/index';
import { sandbox as device } from '@/platform/sandbox';
import { launchApp, type TestApp } from '@/testing/launchApp';
import { overHttp } from '@/testing/overHttp';

/**
 * Positions in samplePeople, which signIn below looks up. The last test needs the two to belong to
 * different restaurants.
 */
const OWNER = 0;
const OTHER_OWNER = 9;

let server: Sandbox;
let app: TestApp;

beforeAll(async () => {
  server = await startSandbox();
});
afterAll(() => server.close());

// One server serves all tests here, so its world starts anew for each of them, as the device does.
// Otherwise counts of heard requests would include those of earlier tests.
beforeEach(async () => {
  device.reset();
  device.set('appInfo.apiUrl', server.url);
  await control('/reset');
});
afterEach(() => app.session.stopWatchdog());

/**
 * Steers the server beside its API, under `/__sandbox`. It expects status 200 itself, so a control
 * that fails stops the test here and not at some later expectation.
 */
async function control(path: string, body: object = {}, method = 'POST') {
  const headers = { 'content-type': 'application/json' };
  const reply = await overHttp(`${server.url}/__sandbox`)({ method, path, headers, body, at: 0 });
  expect(reply).toMatchObject({ status: 200 });
}

/** Opens the app, anew when it was open: only what the device stores is still there. */
async function openApp() {
  // Two running apps would share one device store, so the old one's watchdog stops first. On the
  // very first call there is no app yet.
  app?.session.stopWatchdog();
  app = launchApp(overHttp(`${server.url}/api`));
  await app.useAuthStore.getState().checkAuth();
}

const signIn = (person: number) => {
  const { signIn, password } = samplePeople[person]!;
  return app.useAuthStore.getState().login(signIn, password);
};
const goOffline = () => device.set('network.state', { isConnected: false });
const goOnline = () => device.set('network.state', {});

const heard = (path: string) => server.world.log.list({ path });
const keys = (path: string) => heard(path).map(({ headers }) => headers['idempotency-key']);

/** An order with one dish, to be paid later. */
async function newOrder(): Promise<string> {
  const items = [{ menuItem: seedId('dishes', 5), quantity: 1 }];
  return (await app.apiClient.post('/orders', { orderType: 'takeaway', items })).data.data._id;
}

const orderAtServer = async (id: string) => (await app.apiClient.get(`/orders/${id}`)).data.data;

it('stays signed in over a restart, and shows the first screen before the server has answered', async () => {
  await openApp();
  expect(await signIn(OWNER)).toBe(true);
  // The answer takes 300 ms, so openApp can return before it only if it relies on what the device
  // stores.
  await control('/faults', { path: '/auth/me', delayMs: 300 });
  await openApp();
  expect(heard('/auth/me').map(({ status }) => status)).not.toContain(200);
  expect(app.useAuthStore.getState()).toMatchObject({
    isAuthenticated: true,
    isCheckingAuth: false,
    user: { name: 'Meera Salunke' },
  });
  await app.apiClient.get('/menu');
  // The one sign-in is that from before the restart: the menu was fetched with the stored token,
  // neither renewed nor asked for again.
  expect(heard('/auth/login')).toHaveLength(1);
  expect(heard('/auth/refresh')).toHaveLength(0);
});

// A token counts as good while it has 60 s left: 59 s calls for a refresh, 90 s does not.
it.each([
  [59, 1],
  [90, 0],
])('loads three screens with a token that ends in %i s: refreshes %i', async (accessSeconds, refreshes) => {
  await openApp();
  await control('/options', { accessSeconds }, 'PATCH');
  await signIn(OWNER);
  const old = app.session.getAccessToken();
  // Only the token from the sign-in is short-lived. The one from the refresh gets 900 s, or it
  // would have to be renewed again at once.
  await control('/options', { accessSeconds: 900 }, 'PATCH');
  const screens = ['/menu', '/tables', '/orders/list'];
  await Promise.all(screens.map((path) => app.apiClient.get(path)));

  expect(heard('/auth/refresh')).toHaveLength(refreshes);
  const sentWith = screens.flatMap(heard).map(({ headers }) => headers.authorization);
  expect(sentWith).toEqual(Array(3).fill(`Bearer ${app.session.getAccessToken()}`));
  expect(app.session.getAccessToken() !== old).toBe(refreshes > 0);
});

it('repeats a request under the same ids when its token was withdrawn', async () => {
  await openApp();
  await signIn(OWNER);
  // Only the access token is withdrawn. The refresh token still works, so the order is refused
  // once, one refresh follows and the order is repeated.
  await control('/session', { userId: seedId('users', 1), revoke: 'access' });
  expect(await newOrder()).toBeTruthy();
  const [refused, accepted] = heard('/orders');
  expect([refused?.status, accepted?.status]).toEqual([401, 200]);
  expect(accepted?.headers['x-request-id']).toBe(refused?.headers['x-request-id']);
  expect(accepted?.headers['idempotency-key']).toBe(refused?.headers['idempotency-key']);
  expect(heard('/auth/refresh')).toHaveLength(1);
});

it('stays signed in when the reply with its new tokens gets lost, and the line with it for hours', async () => {
  await openApp();
  await signIn(OWNER);
  // The server handles the refresh and only its reply is lost: it has given out new tokens while
  // the app still holds the old ones.
  await control('/faults', { path: '/auth/refresh', drop: 'after' });
  expect(await app.session.forceRefresh()).toMatchObject({ outcome: 'NETWORK_ERROR' });
  await control('/clock', { advanceMs: 3 * 3_600_000 });
  expect(await newOrder()).toBeTruthy();
});

// The last column counts the requests that reach the server: an offline payment arrives once, one
// with a lost answer arrives again from the queue.
it.each([
  ['made offline', goOffline, 1],
  [
    'whose first answer was lost',
    () => control('/faults', { path: '/orders/*/mark-paid', drop: 'after' }),
    2,
  ],
])('delivers a payment %s once, though the app was closed in between', async (_name, disturb, requests) => {
  await openApp();
  await signIn(OWNER);
  const order = await newOrder();
  const path = `/orders/${order}/mark-paid`;
  await disturb();
  const payment = app.apiClient.put(path, { paymentMethod: 'cash', clientPaymentId: 'payment-1' });
  // Both cases look alike to the caller: the write is kept on the device and reported as
  // ERR_OFFLINE.
  await expect(payment).rejects.toMatchObject({ code: 'ERR_OFFLINE' });

  goOnline();
  await openApp();
  expect(await app.flushQueuedMutations()).toEqual({ ok: 1, dead: 0, pending: 0 });
  // A second flush must find nothing left to send, or the count of keys below would be one higher.
  await app.flushQueuedMutations();
  expect(keys(path)).toEqual(Array(requests).fill('payment-1'));
  // The repeated payment reaches the server under the same key and is answered as a replay, so
  // just one request is booked.
  expect(heard(path).filter(({ replayed }) => !replayed)).toHaveLength(1);
  expect(await orderAtServer(order)).toMatchObject({ isPaid: true });
});

it('adds a dish twice when it was added twice offline', async () => {
  await openApp();
  await signIn(OWNER);
  const order = await newOrder();
  goOffline();
  const tea = { items: [{ menuItem: seedId('dishes', 21), quantity: 1 }] };
  // The two writes have the same path and body. They are still two wishes of the user, so the
  // queue must not merge them.
  for (let time = 0; time < 2; time++) {
    await app.apiClient.post(`/orders/${order}/add-items`, tea).catch(() => undefined);
  }
  goOnline();
  expect(await app.flushQueuedMutations()).toMatchObject({ ok: 2 });
  const { items } = await orderAtServer(order);
  const teas = items.filter((line: { menuItem: unknown }) =>
    JSON.stringify(line.menuItem).includes(seedId('dishes', 21)),
  );
  // Adding up the quantities gives 2 whether the server keeps two lines of one tea or one line of
  // two.
  expect(teas.reduce((sum: number, line: { quantity: number }) => sum + line.quantity, 0)).toBe(2);
});

it('keeps one restaurant’s writes out of another’s books and delivers them when its user is back', async () => {
  await openApp();
  await signIn(OWNER);
  goOffline();
  for (const clientOrderId of ['sale-1', 'sale-2']) {
    const sale = {
      clientOrderId,
      orderType: 'counter',
      items: [{ menuItem: seedId('dishes', 5), quantity: 1 }],
    };
    await expect(app.apiClient.post('/orders', sale)).rejects.toMatchObject({ code: 'ERR_OFFLINE' });
  }
  await app.useAuthStore.getState().logout();
  goOnline();

  await signIn(OTHER_OWNER);
  // Even `pending` is 0: the count leaves out what another user has waiting.
  expect(await app.flushQueuedMutations()).toEqual({ ok: 0, dead: 0, pending: 0 });
  expect(heard('/orders')).toHaveLength(0);
  await app.useAuthStore.getState().logout();

  await signIn(OWNER);
  await app.flushQueuedMutations();
  // The key is each sale's clientOrderId, and the sales arrive in the order in which they were
  // made.
  expect(keys('/orders')).toEqual(['sale-1', 'sale-2']);
  expect(new Set(heard('/orders').map(({ user }) => user)).size).toBe(1);
  expect(await app.getPendingMutationCount()).toBe(0);
});

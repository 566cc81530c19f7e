/*
 * Runs the auth store inside a launched test app whose server is a plain function from request to
 * reply. A test launches the app, calls the store's actions and then checks the store's state, the
 * device's storage and the requests that were sent. Timers are fake, so a delayed reply arrives
 * when the test moves the clock.
 */
import { sandbox } from '@/platform/sandbox';
import { launchApp, MINUTE, storeSession, type TestApp, tokenFor } from '@/testing/launchApp';
import type { Reply, SentRequest, Server } from '@/testing/transport';

let log: SentRequest[];
let app: TestApp;

beforeEach(() => {
  jest.useFakeTimers();
  sandbox.reset();
  log = [];
});

/**
 * Call it inside a test: it hands over the array that log holds at that moment, and each test gets
 * a new one. Waiting for checkAuth settles the stored session before the test acts.
 */
async function launch(server: Server) {
  app = launchApp(server, log);
  await app.useAuthStore.getState().checkAuth();
  return app.useAuthStore;
}

// The 500 has no message of its own, and an error with a status doesn't show its own text, so the
// fallback 'Login failed' is left.
it.each<[string, Reply | 'lost', string | RegExp]>([
  ['a reply without a token', { body: { data: {} } }, 'Invalid login response'],
  [
    'the server’s refusal',
    { status: 400, body: { message: 'E-mail or password is wrong.' } },
    'E-mail or password is wrong.',
  ],
  ['no network', 'lost', /^Cannot reach TavolEX servers. Check internet — /],
  ['a fault of the server in words', { status: 500 }, 'Login failed'],
])('shows %s', async (_name, reply, text) => {
  const store = await launch(() => reply);
  expect(await store.getState().login('a@b.test', ' secret ')).toBe(false);
  // The sign-in is the first request, since checkAuth asks for no user without a session. The
  // password keeps its spaces.
  expect(log[0]?.body).toEqual({ email: 'a@b.test', password: ' secret ' });
  const { error, loading, isAuthenticated } = store.getState();
  expect(error).toEqual(typeof text === 'string' ? text : expect.stringMatching(text));
  expect([loading, isAuthenticated]).toEqual([false, false]);
});

it('keeps the user as the server last told it, and only for its own session', async () => {
  const user = { _id: '1', name: 'Asha' };
  const store = await launch(({ path }) =>
    path === '/auth/login'
      ? { body: { token: 'a', user } }
      : { body: { data: { ...user, name: 'Asha P.' } }, delayMs: 50 },
  );
  await store.getState().login('a@b.test', 'x');
  // Not awaited yet: the reply is due after 50 ms of fake time, so waiting here would never end.
  const refreshed = store.getState().refreshUser();
  await jest.advanceTimersByTimeAsync(100);
  await refreshed;
  expect(store.getState().user?.name).toBe('Asha P.');
  expect(sandbox.memory('storage').get('tavolex_cached_user_json_v1')).toContain('Asha P.');

  // The session ends while this request is under way. Its reply finds another session id and must
  // bring the user back neither in memory nor on the device.
  void store.getState().refreshUser();
  await store.getState().logoutLocal();
  await jest.advanceTimersByTimeAsync(100);
  expect(store.getState().user).toBeNull();
  expect(sandbox.memory('storage').has('tavolex_cached_user_json_v1')).toBe(false);
});

it('keeps what was just saved though an earlier question is answered late', async () => {
  const names = ['Asha', 'Asha P.'];
  // The delay is worked out before a name is taken: the first request gets 'Asha' after 200 ms,
  // the second 'Asha P.' after 100 ms. The older answer thus comes last and must be dropped.
  const store = await launch(({ path }) =>
    path === '/auth/login'
      ? { body: { token: 'a', user: { _id: '1', name: 'Asha' } } }
      : { delayMs: names.length * 100, body: { data: { _id: '1', name: names.shift() } } },
  );
  await store.getState().login('a@b.test', 'x');
  void store.getState().refreshUser();
  await jest.advanceTimersByTimeAsync(10);
  void store.getState().refreshUser();
  await jest.advanceTimersByTimeAsync(1_000);
  expect(store.getState().user?.name).toBe('Asha P.');
});

it('tells of a sign-in and its user together: a cook never sees the till', async () => {
  const store = await launch(() => ({ body: { token: 'a', user: { _id: '1', staffRole: 'COOK' } } }));
  const seen: unknown[] = [];
  // A state that is signed in but has no user yet would add undefined to the list.
  store.subscribe(({ isAuthenticated, user }) => isAuthenticated && seen.push(user?._id));
  expect(await store.getState().login('a@b.test', 'x')).toBe(true);
  expect(seen).toEqual(['1']);
});

it('signs up without signing in', async () => {
  const store = await launch(() => ({
    body: { success: true, message: 'Submitted for review.', token: 'x' },
  }));
  const input = { name: ' Asha ', email: 'a@b.test ', password: ' p ', restaurantName: 'Rasoi', phone: ' ' };
  expect(await store.getState().register(input)).toEqual({ ok: true, message: 'Submitted for review.' });
  // The blank phone is left out, and name and email are trimmed. The token in the reply must not
  // start a session.
  expect(log[0]?.body).toEqual({
    name: 'Asha',
    email: 'a@b.test',
    password: ' p ',
    restaurantName: 'Rasoi',
    clientApplication: 'tavolex_native',
  });
  expect(store.getState().isAuthenticated).toBe(false);

  await store.getState().register({ ...input, logo: { uri: 'file:///logo', mimeType: 'image/png' } });
  expect(log[1]?.body).toBeInstanceOf(FormData);
  expect(log[1]?.headers['content-type']).not.toContain('json');
});

it('tells people without a network why they can’t sign up', async () => {
  const store = await launch(() => 'lost');
  const signUp = () =>
    store.getState().register({ name: 'Asha', email: 'a@b.test', password: 'p', restaurantName: 'Rasoi' });
  await signUp();
  expect(store.getState().error).toMatch(/^Cannot reach.*waiting for approval/);
  // Online, a lost request may still have reached the server, so the text adds that the account
  // may be waiting. Offline, nothing was sent and that sentence must be missing.
  sandbox.set('network.state', { isConnected: false });
  await signUp();
  expect(store.getState().error).toMatch(/^Cannot reach.*real device\.$/);
});

describe('with restaurant codes', () => {
  it('asks the registry for the restaurant’s server and signs in there', async () => {
    const store = await launch(() => ({ body: { token: 'a', user: { _id: '1' } } }));
    const baseUrl = require('@/server/http/baseUrl');
    const axios = require('axios');
    const { transportTo } = require('@/testing/transport') as typeof import('@/testing/transport');
    jest.spyOn(baseUrl, 'isMultitenantModeEnabled').mockReturnValue(true);
    const asked: SentRequest[] = [];
    let registry: Reply = {
      status: 400,
      body: { details: [{ message: 'Unknown code' }, { message: 'Ask us' }] },
    };
    // The reply is read anew for each request, so assigning registry later changes the answer.
    axios.defaults.adapter = transportTo(() => registry, asked);

    const signIn = (restaurantCode?: string) => store.getState().login('a@b.test', 'x', { restaurantCode });
    expect(await signIn()).toBe(false);
    expect(store.getState().error).toBe('Restaurant code is required');
    expect(await signIn('pune1')).toBe(false);
    expect(store.getState().error).toBe('Unknown code. Ask us');

    registry = { body: { data: { apiBaseUrl: 'https://pune.test' } } };
    expect(await signIn(' pune1 ')).toBe(true);
    // Two questions, from 'pune1' and ' pune1 ': the attempt without a code fails before asking.
    expect(asked.map(({ body }) => body)).toEqual(Array(2).fill({ restaurantCode: 'PUNE1' }));
    expect(app.session.getSnapshot()).toMatchObject({
      apiBaseUrl: 'https://pune.test/api',
      tenantKey: 'PUNE1',
    });
    await store.getState().logoutLocal();
    expect(await signIn('PUNE1')).toBe(true);
    // Still two: the stored code matches, and signing out has kept it.
    expect(asked).toHaveLength(2);
  });

  it('stays signed in though the device was busy when the app started', async () => {
    const tenant = { restaurantCode: 'PUNE1', apiBaseUrl: 'https://pune.test/api' };
    sandbox.memory('storage').set('tenant_config', JSON.stringify(tenant));
    storeSession({ accessToken: tokenFor(MINUTE), apiBaseUrl: tenant.apiBaseUrl });
    // One read fails, once; a passing fault must not count as having no session.
    sandbox.fail('storage.getItem', 'busy', 1);
    app = launchApp(() => 'lost');
    await app.session.hydrate();
    expect(app.session.getState()).toBe('AUTHENTICATED');
  });
});

/*
 * Drives the session through a launched app, with a scripted server, fake timers and a sandbox
 * device in place of the real ones. A test mostly stores a session, launches the app with a
 * function that answers its requests, and moves the time on by hand. What happened is then read
 * from the log of sent requests, the session events, the app's state and the device's memory. The
 * session must be stored before the app reads it, and work that waits for a timer can't be awaited
 * until the time has been advanced.
 */
import { sandbox } from '@/platform/sandbox';
import { launchApp, MINUTE, storeSession, type TestApp, tokenFor } from '@/testing/launchApp';
import type { Reply, SentRequest, Server } from '@/testing/transport';
import type { AuthEvent } from './types';

const USER = { _id: 'a'.repeat(24), name: 'Asha', restaurant_id: 'b'.repeat(24) };
/**
 * Both refusals are a 401 and differ in their code alone. As the answer to a refresh,
 * TOKEN_REVOKED ends the session with the outcome SESSION_REVOKED.
 */
const REFUSED: Reply = { status: 401, body: { code: 'TOKEN_REVOKED' } };
const EXPIRED: Reply = { status: 401, body: { code: 'TOKEN_EXPIRED' } };
const BROKEN: Reply = { status: 503 };

let log: SentRequest[];
let app: TestApp;
let events: AuthEvent[];

beforeEach(() => {
  jest.useFakeTimers({ now: 1_800_000_000_000 });
  sandbox.reset();
  // Emptied for each test but not by launch: when a test launches twice, the log counts the
  // requests of both apps, while `events` starts anew.
  log = [];
});
afterEach(() => jest.restoreAllMocks());

/**
 * By default each request is answered with an empty reply, which counts as a success with status
 * 200.
 */
function launch(server: Server = () => ({})) {
  app = launchApp(server, log);
  events = [];
  app.subscribeAuthEvents((event) => events.push(event));
}

/** An app with a user signed in, whose access token lives for so long. */
async function launchSignedIn(server: Server, lifeMs = 15 * MINUTE) {
  // Generation 3 is the mark to compare with: after one refresh the session is at 4, and a store
  // that holds 2 or 4 is older or newer.
  storeSession({ accessToken: tokenFor(lifeMs), refreshToken: 'r1', generation: 3, user: USER });
  launch(server);
  await app.session.hydrate();
}

/** What the device holds after each of its writes from now on: the app may be closed at any of them. */
function watchDevice() {
  const stores = ['secureStore', 'storage'].map((name) => sandbox.memory<string>(name));
  const moments: Map<string, string>[] = [];
  // Both stores go into one copy. It has to be a copy, since the stores themselves go on changing
  // after this moment.
  const look = () => moments.push(new Map(stores.flatMap((store) => [...store])));
  for (const store of stores) {
    // The real methods are taken before the spies replace them, and are called with the store as
    // `this`, which the methods of a Map need.
    const { set, delete: remove } = store;
    jest.spyOn(store, 'set').mockImplementation((key, text) => {
      set.call(store, key, text);
      look();
      return store;
    });
    jest.spyOn(store, 'delete').mockImplementation((key) => {
      const isGone = remove.call(store, key);
      look();
      return isGone;
    });
  }
  return moments;
}

/** The device's store never answers. */
function silenceSecureStore() {
  const { secureStore } = require('@/platform/secureStore') as typeof import('@/platform/secureStore');
  // The promise never settles, so a reading ends only when the app itself stops waiting for it.
  return jest.spyOn(secureStore, 'get').mockReturnValue(new Promise(() => undefined));
}

async function checkedAuth() {
  const check = app.useAuthStore.getState().checkAuth();
  // The check may wait for a silent device, and under fake timers no time passes by itself:
  // awaiting it before these 5 s would hang the test.
  await jest.advanceTimersByTimeAsync(5_000);
  await check;
}

const sent = (path: string) => log.filter((request) => request.path === path);
const stored = (key: 'access' | 'refresh') => sandbox.memory('secureStore').get(`tavolex_secure_${key}_v1`);
/**
 * Changes of state are left out, so that a test can name the other events in their order.
 */
const eventTypes = () => events.map(({ type }) => type).filter((type) => type !== 'STATE_CHANGED');
/**
 * The token is made when this is called. Inside a server function its 15 minutes therefore begin
 * with the request, not with the start of the test.
 */
const renewed = (name = 'renewed', delayMs = 0): Reply => ({
  body: { data: { accessToken: tokenFor(15 * MINUTE, name), refreshToken: `refresh-${name}` } },
  delayMs,
});

describe('start with a stored session', () => {
  // The limit is 60 s of remaining life: a token with exactly that is still used, one with 59 s is
  // renewed. A token without a readable end is used until the server objects, and a missing one is
  // fetched with the refresh token.
  it.each([
    ['a token that is good for a while', () => tokenFor(60_000), 0],
    ['a token that runs out in 59 s', () => tokenFor(59_000), 1],
    ['a token that tells no time', () => 'opaque', 0],
    ['only a refresh token', () => undefined, 1],
  ])('%s', async (_name, accessToken, expectedRefreshes) => {
    storeSession({ accessToken: accessToken(), refreshToken: 'r1' });
    launch(() => renewed());
    await app.useAuthStore.getState().checkAuth();
    await jest.advanceTimersByTimeAsync(0);
    expect(app.session.getSnapshot()).toMatchObject({ state: 'AUTHENTICATED', isAuthenticated: true });
    expect(sent('/auth/refresh')).toHaveLength(expectedRefreshes);
    expect(sent('/auth/me')).toHaveLength(1);
  });

  it('shows its user in the morning, while a dead line holds up the new token', async () => {
    // The token ran out ten hours ago, as after a night, so nothing can be fetched before a
    // refresh, and the server never answers that.
    storeSession({ accessToken: tokenFor(-600 * MINUTE), refreshToken: 'r1', user: USER });
    launch(() => 'silent');
    const shown: (string | undefined)[] = [];
    // Notes the name at each change while signed in. A moment without a user would leave an
    // undefined in the list.
    app.useAuthStore.subscribe(({ isAuthenticated, user }) => isAuthenticated && shown.push(user?.name));
    await app.useAuthStore.getState().checkAuth();
    expect(shown).toEqual(['Asha']);
    await jest.advanceTimersByTimeAsync(MINUTE);
    // How often the store changes in that minute doesn't matter, only that no other name and no
    // gap was ever shown.
    expect(new Set(shown)).toEqual(new Set(['Asha']));
    expect(app.useAuthStore.getState()).toMatchObject({ isAuthenticated: true, user: { name: 'Asha' } });
  });

  it('ends signed out when nothing is stored, the server refuses or the session is another server’s', async () => {
    launch();
    expect(await app.session.hydrate()).toMatchObject({ state: 'LOGGED_OUT' });
    expect(events.at(-1)).toMatchObject({ type: 'HYDRATED', accessToken: null });

    storeSession({ refreshToken: 'r1', generation: 1 });
    launch(() => REFUSED);
    await app.useAuthStore.getState().checkAuth();
    await jest.advanceTimersByTimeAsync(0);
    expect(app.session.getState()).toBe('LOGGED_OUT');
    expect(app.useAuthStore.getState().isAuthenticated).toBe(false);
    expect(stored('refresh')).toBeUndefined();

    // This session belongs to another server's address. It is dropped although its token still has
    // a minute to live.
    storeSession({ accessToken: tokenFor(MINUTE), apiBaseUrl: 'https://elsewhere.test/api' });
    launch();
    expect(await app.session.hydrate()).toMatchObject({ state: 'LOGGED_OUT', accessToken: null });
    // The log spans all three launches, so none of these endings has sent a sign-out to the
    // server.
    expect(sent('/auth/logout')).toHaveLength(0);
  });

  it('loses nobody when the device fails to answer or to write', async () => {
    storeSession({ accessToken: tokenFor(5 * MINUTE), user: USER });
    launch();
    const answer = silenceSecureStore();
    await checkedAuth();
    answer.mockRestore();
    // The first check got no answer from the device. That must not count as signed out for good:
    // the second check reads the session after all.
    await checkedAuth();
    expect(app.useAuthStore.getState()).toMatchObject({ isAuthenticated: true, user: { name: 'Asha' } });

    storeSession({ accessToken: tokenFor(5 * MINUTE), user: USER });
    launch();
    sandbox.fail('secureStore.set', 'The device store is locked', 1);
    await checkedAuth();
    expect(app.useAuthStore.getState().isAuthenticated).toBe(true);

    storeSession({ accessToken: tokenFor(5 * MINUTE), user: USER });
    launch();
    // The first reading of each value fails: four are read at once.
    sandbox.fail('secureStore.get', 'The device store is busy', 4);
    sandbox.fail('storage.getItem', 'The device store is busy', 1);
    await checkedAuth();
    expect(app.useAuthStore.getState()).toMatchObject({ isAuthenticated: true, user: { name: 'Asha' } });
  });

  it('lets its user leave at once, though the new token is still on its way', async () => {
    storeSession({ accessToken: tokenFor(-600 * MINUTE), refreshToken: 'r1', user: USER });
    launch(({ path }) => (path === '/auth/refresh' ? 'silent' : {}));
    await app.useAuthStore.getState().checkAuth();
    await jest.advanceTimersByTimeAsync(100);
    void app.useAuthStore.getState().logout();
    // Only 100 ms pass. A sign-out that waited for the silent refresh, which gives up after about
    // 12 s, would not be through by now.
    await jest.advanceTimersByTimeAsync(100);
    expect(app.useAuthStore.getState()).toMatchObject({ isAuthenticated: false, user: null });
    expect(app.session.getState()).toBe('LOGGED_OUT');
    expect(sent('/auth/logout')).toHaveLength(1);
  });

  it('learns later what the server knows of its user, when the line was too slow at first', async () => {
    storeSession({ accessToken: tokenFor(-600 * MINUTE), refreshToken: 'r1', user: USER });
    let isDead = true;
    launch(({ path }) => {
      if (isDead) return 'silent';
      return path === '/auth/refresh' ? renewed() : { body: { data: { ...USER, name: 'Asha P.' } } };
    });
    await app.useAuthStore.getState().checkAuth();
    // After 13 s the first refresh has given up. Only then does the line come back, so the name
    // must come from a later attempt, without a new checkAuth.
    await jest.advanceTimersByTimeAsync(13_000);
    isDead = false;
    await jest.advanceTimersByTimeAsync(2 * MINUTE);
    expect(app.useAuthStore.getState().user?.name).toBe('Asha P.');
    // One request in all: while the refresh failed, /auth/me was not even tried with the expired
    // token.
    expect(sent('/auth/me')).toHaveLength(1);
  });

  it('lets no request wait longer than its refresh on a dead line, and keeps what was written', async () => {
    storeSession({ accessToken: tokenFor(-600 * MINUTE), refreshToken: 'r1', user: USER });
    launch(() => 'silent');
    await app.useAuthStore.getState().checkAuth();
    const outcomes: string[] = [];
    app.apiClient.get('/customers').catch(({ code }) => outcomes.push(code));
    app.apiClient.post('/customers', { name: 'Uma' }).catch(({ code }) => outcomes.push(code));
    // Just over the 12 s after which a refresh gives up. The requests behind it must fail with it
    // and not begin a wait of their own.
    await jest.advanceTimersByTimeAsync(12_100);
    // The reading is lost and says so. The write is kept in the queue, which ERR_OFFLINE tells its
    // caller.
    expect(outcomes).toEqual(['ERR_NETWORK', 'ERR_OFFLINE']);
    expect(await app.getPendingMutationCount()).toBe(1);
    expect(sent('/customers')).toHaveLength(0);
  });

  it('is read once for everybody, and not at all once somebody has signed in', async () => {
    storeSession({ accessToken: tokenFor(5 * MINUTE, 'old'), refreshToken: 'r1' });
    launch();
    const signIn = app.session.establishSession({ accessToken: 'new', refreshToken: 'r2' });
    // The sign-in was begun first and nobody has awaited it. Both readers must get the same
    // object, with the new token and not the stored "old" one.
    const [first, second] = await Promise.all([app.session.hydrate(), app.session.hydrate(), signIn]);
    expect(first).toBe(second);
    expect(first).toMatchObject({ state: 'AUTHENTICATED', accessToken: 'new' });
  });
});

describe('sign-in', () => {
  it('works while the device doesn’t tell the stored session', async () => {
    storeSession({ accessToken: tokenFor(5 * MINUTE) });
    launch();
    silenceSecureStore();
    await checkedAuth();
    // FAILED means that the stored session could not be read, which differs from LOGGED_OUT: it
    // may still be there. A sign-in must be possible from here too.
    expect([app.session.getState(), app.useAuthStore.getState().isAuthenticated]).toEqual(['FAILED', false]);
    await app.session.establishSession({ accessToken: 'a', refreshToken: 'r' });
    expect(app.session.getSnapshot()).toMatchObject({ state: 'AUTHENTICATED', generation: 1 });
  });

  it('leaves nobody signed in when the tokens cannot be stored', async () => {
    launch(() => ({ body: { data: { accessToken: 'a', refreshToken: 'r', user: USER } } }));
    await app.session.hydrate();
    // Without a count the failure lasts, so trying again doesn't help and the sign-in has to be
    // taken back whole.
    sandbox.fail('secureStore.set', 'The device store is full');
    expect(await app.useAuthStore.getState().login('asha@example.test', 'secret')).toBe(false);
    expect(app.useAuthStore.getState()).toMatchObject({
      isAuthenticated: false,
      token: null,
      user: null,
      loading: false,
      error: 'Could not save login session. Please try again.',
    });
    expect(app.session.getSnapshot()).toMatchObject({ state: 'LOGGED_OUT', accessToken: null });
    expect(sandbox.memory('storage').has('tavolex_cached_user_json_v1')).toBe(false);
    // LOGIN may be told only once the tokens are stored, as listeners would otherwise act for a
    // user who is not signed in.
    expect(eventTypes()).not.toContain('LOGIN');
  });

  it('never leaves one user’s record beside another’s tokens, wherever the app is closed', async () => {
    await launchSignedIn(() => ({}));
    // Watching begins when the first user is already stored, so the moments show only the change
    // from one user to the next.
    const moments = watchDevice();
    const userJson = JSON.stringify({ _id: 'next' });
    await app.session.establishSession({ accessToken: 'next', refreshToken: 'next', userJson });
    const tokensBeside = moments
      .filter((held) => held.get('tavolex_cached_user_json_v1') === userJson)
      .flatMap((held) => [held.get('tavolex_secure_access_v1'), held.get('tavolex_secure_refresh_v1')]);
    // Beside the new user's record stand new tokens or none. The undefined is expected as well: at
    // some moment the record is there and a token is not yet.
    expect(new Set(tokensBeside)).toEqual(new Set([undefined, 'next']));
  });

  it('waits for a sign-out that is at work', async () => {
    await launchSignedIn(() => ({ delayMs: 300 }));
    const signOut = app.session.logout();
    // Begun while the sign-out still waits 300 ms for its answer. If the sign-in didn't wait its
    // turn, the clearing at the end of the sign-out would take the new tokens along.
    const signIn = app.session.establishSession({ accessToken: 'next', refreshToken: 'r2' });
    await jest.advanceTimersByTimeAsync(1000);
    await Promise.all([signOut, signIn]);
    expect(app.session.getSnapshot()).toMatchObject({ state: 'AUTHENTICATED', accessToken: 'next' });
    expect(stored('access')).toBe('next');
  });
});

describe('token refresh', () => {
  it('runs once for all who ask and holds their requests back until the new token is there', async () => {
    await launchSignedIn(({ path }) => (path === '/auth/refresh' ? renewed('new', 200) : {}), 61_000);
    // Of 61 s there are 59 left, just under the limit of 60, so the three requests below all find
    // a token that must be renewed.
    jest.advanceTimersByTime(2000);
    const requests = Promise.all(['/menu', '/tables', '/orders/list'].map((path) => app.apiClient.get(path)));
    await jest.advanceTimersByTimeAsync(500);
    await requests;
    expect(sent('/auth/refresh')).toHaveLength(1);
    // All three bear the new token: none was sent ahead with the old one.
    expect(
      log.filter(({ path }) => path !== '/auth/refresh').map(({ headers }) => headers.authorization),
    ).toEqual(Array(3).fill(`Bearer ${app.session.getAccessToken()}`));
    expect(eventTypes()).toEqual(
      expect.arrayContaining(['BACKGROUND_PAUSE', 'TOKEN_ROTATED', 'GENERATION_CHANGED', 'REFRESH']),
    );
    expect(app.session.getGeneration()).toBe(4);
  });

  it('leaves a failing server alone: five tries, 15 s of silence, one try', async () => {
    // With 30 s left the token is due for renewal at each call, so only the pause can keep a call
    // from sending a request.
    await launchSignedIn(() => BROKEN, 30_000);
    for (let second = 0; second < 14; second++) {
      await app.session.ensureFreshAccessToken();
      await jest.advanceTimersByTimeAsync(1000);
    }
    expect(sent('/auth/refresh')).toHaveLength(5);
    expect(await app.session.ensureFreshAccessToken()).toMatchObject({
      outcome: 'CIRCUIT_OPEN',
      sessionDead: false,
    });

    // With one try a second the fifth falls on second 4. The loop took 14 s, and 5 more make 19:
    // the 15 s of silence are over.
    await jest.advanceTimersByTimeAsync(5000);
    await app.session.ensureFreshAccessToken();
    // The one try that was allowed has failed, which starts the silence again: this call sends
    // nothing and the count stays at 6.
    await app.session.ensureFreshAccessToken();
    expect(sent('/auth/refresh')).toHaveLength(6);
    // The clock falls back by a day during the pause. A pause that ended at a time of day would
    // now last a day longer, yet the forced refresh must go out.
    jest.setSystemTime(Date.now() - 24 * 60 * MINUTE);
    await app.session.forceRefresh();
    expect(sent('/auth/refresh')).toHaveLength(7);
    expect(app.session.getState()).toBe('AUTHENTICATED');
  });

  // The last column tells whether the session ends. Only an answer of the API itself may do that:
  // a refusal, or a success without a usable token. A web page comes from something in between,
  // even with status 403, and a busy or silent server says nothing about the token.
  it.each<[string, Reply | 'lost' | 'silent', string, boolean]>([
    ['a refused token', { status: 403 }, 'INVALID_REFRESH', true],
    ['a revoked session', REFUSED, 'SESSION_REVOKED', true],
    ['a reply without token', { body: { data: { accessToken: '  ' } } }, 'INVALID_REFRESH', true],
    ['too many requests', { status: 429 }, 'SERVER_ERROR', false],
    ['a web page in its place', { body: '<html>Back soon</html>' }, 'NETWORK_ERROR', false],
    ['a web page that refuses', { status: 403, body: '<html>Sign in</html>' }, 'NETWORK_ERROR', false],
    ['no network', 'lost', 'NETWORK_ERROR', false],
    ['no answer', 'silent', 'TIMEOUT', false],
  ])('%s', async (_name, reply, outcome, ends) => {
    await launchSignedIn(() => reply);
    const token = app.session.getAccessToken();
    const result = app.session.forceRefresh();
    // Long enough for the row without an answer, where the refresh gives up after about 12 s.
    await jest.advanceTimersByTimeAsync(12_100);
    expect(await result).toMatchObject({ outcome, sessionDead: ends, accessToken: ends ? null : token });
    // The result is there before the sign-out that follows from it is finished.
    await jest.advanceTimersByTimeAsync(0);
    expect(app.session.getState()).toBe(ends ? 'LOGGED_OUT' : 'AUTHENTICATED');
    // False also in the rows where the session goes on: launchSignedIn reads the stored session
    // but doesn't run checkAuth, which fills this store.
    expect(app.useAuthStore.getState().isAuthenticated).toBe(false);
  });

  it('drops a reply about tokens that were replaced meanwhile, even a refusal', async () => {
    await launchSignedIn(() => ({ ...REFUSED, delayMs: 100 }));
    const refresh = app.session.forceRefresh();
    await jest.advanceTimersByTimeAsync(50);
    // The new tokens are in place at 50 ms. The refusal that arrives at 100 ms speaks of "r1",
    // which is no longer in use, so it must not end the session.
    await app.session.rotateTokens('after-password-change', 'r2');
    await jest.advanceTimersByTimeAsync(100);
    expect(await refresh).toMatchObject({
      outcome: 'STALE_GENERATION',
      accessToken: 'after-password-change',
    });
    expect(app.session.getState()).toBe('AUTHENTICATED');
    expect(stored('access')).toBe('after-password-change');
  });

  it('does not bring back a session that was signed out while it waited for its turn', async () => {
    await launchSignedIn(() => renewed());
    const signOut = app.session.logoutLocal();
    // Asked for while the sign-out is at work. When its turn comes it finds no refresh token and
    // sends nothing, so no reply can bring new tokens in.
    const refresh = app.session.forceRefresh();
    await signOut;
    expect(await refresh).toMatchObject({ outcome: 'NO_REFRESH_TOKEN', sessionDead: true });
    expect(stored('access')).toBeUndefined();
    expect(sent('/auth/refresh')).toHaveLength(0);
  });

  it('ends nothing while nobody is signed in, nor before the stored session was read', async () => {
    storeSession({ accessToken: tokenFor(5 * MINUTE), refreshToken: 'r1' });
    launch();
    // Memory is still empty here, though the device holds a session. "No refresh token" must not
    // lead to a sign-out, which would delete what hydrate reads next.
    expect(await app.session.forceRefresh()).toMatchObject({ outcome: 'NO_REFRESH_TOKEN' });
    expect(events).toEqual([]);
    expect((await app.session.hydrate()).state).toBe('AUTHENTICATED');
  });

  it('goes on wherever the app was closed while the new tokens were being stored', async () => {
    await launchSignedIn(() => renewed('new'));
    const moments = watchDevice();
    await app.session.forceRefresh();
    // The spies have to go first: the writes in the loop below would otherwise add moments to the
    // very list it walks through.
    jest.restoreAllMocks();
    // Makes sure that the writes were really watched, as the loop would prove nothing with an
    // empty list.
    expect(moments.length).toBeGreaterThan(2);
    for (const held of moments) {
      for (const [key, text] of held) sandbox.memory('secureStore').set(key, text);
      // This server gives tokens for the new refresh token alone and refuses "r1" as spent. So
      // whichever write was the last, the device must already lead to the new one.
      launch(({ body }) => (JSON.stringify(body).includes('refresh-new') ? renewed() : REFUSED));
      await app.session.hydrate();
      expect(await app.session.forceRefresh()).toMatchObject({ outcome: 'SUCCESS' });
    }
  });

  it('happens once for each token also on a tablet whose clock is wrong', async () => {
    // The server's clock is an hour behind the tablet's. A token of 15 minutes then seems to have
    // run out 45 minutes ago as soon as it arrives, and without correction each request would
    // fetch another.
    const atServer = (): Reply => {
      const now = Date.now();
      jest.setSystemTime(now - 60 * MINUTE);
      const reply = renewed();
      jest.setSystemTime(now);
      return reply;
    };
    const server: Server = ({ path }) => (path === '/auth/refresh' ? atServer() : {});
    // The first token has already run out, so the first of the three requests needs a refresh and
    // the other two must do without.
    await launchSignedIn(server, -MINUTE);
    for (let request = 0; request < 3; request++) await app.apiClient.get('/menu');
    expect(sent('/auth/refresh')).toHaveLength(1);
    launch(server);
    // Two readings of the storage fail during the restart. The clock's lead must be known all the
    // same, or the stored token would look expired and be renewed.
    sandbox.fail('storage.getItem', 'busy', 2);
    await app.session.hydrate();
    await app.apiClient.get('/menu');
    expect(sent('/auth/refresh')).toHaveLength(1);
    // Of the 15 minutes 30 s are left, so now a refresh is due. The time is set and not advanced,
    // so no timer runs on the way.
    jest.setSystemTime(Date.now() + 14.5 * MINUTE);
    await app.apiClient.get('/menu');
    expect(sent('/auth/refresh')).toHaveLength(2);
  });

  it('keeps the new tokens when the device fails to store them, and stores them later', async () => {
    await launchSignedIn(() => renewed('new'));
    sandbox.fail('secureStore.set', 'The device store is locked', 1);
    // The outcome is NETWORK_ERROR although the server has answered, since the tokens did not
    // reach the device. The caller still gets the token that memory holds.
    const { outcome, accessToken } = await app.session.forceRefresh();
    expect({ outcome, accessToken }).toEqual({
      outcome: 'NETWORK_ERROR',
      accessToken: app.session.getAccessToken(),
    });
    expect(stored('access')).not.toBe(accessToken);
    // Half a minute is enough for the store to be brought in line with memory, without another
    // request by the user.
    await jest.advanceTimersByTimeAsync(30_000);
    expect(stored('access')).toBe(accessToken);
  });
});

describe('a withdrawn access token', () => {
  // The refusal of /tables takes 300 ms, the refresh 100. It arrives when the others have long
  // been repeated, and must be answered with the token that is there by then, not with a second
  // refresh.
  const revokedUntilRefresh: Server = ({ path, headers }) => {
    if (path === '/auth/refresh') return renewed('new', 100);
    // Until the first refresh was asked for, even the app's present token is refused: that is the
    // withdrawal.
    return headers.authorization === `Bearer ${app.session.getAccessToken()}` &&
      sent('/auth/refresh').length > 0
      ? { body: { ok: true } }
      : { ...EXPIRED, delayMs: path === '/tables' ? 300 : 0 };
  };

  it('is replaced unseen: one refresh for all, each request repeated under its own ids', async () => {
    await launchSignedIn(revokedUntilRefresh);
    const replies = Promise.all([
      app.apiClient.post('/orders', { clientOrderId: 'c1' }),
      app.apiClient.get('/menu'),
      app.apiClient.get('/tables'),
    ]);
    await jest.advanceTimersByTimeAsync(1000);
    expect((await replies).map(({ data }) => data)).toEqual(Array(3).fill({ ok: true }));
    expect(sent('/auth/refresh')).toHaveLength(1);
    for (const path of ['/orders', '/menu', '/tables']) {
      const [first, second, ...more] = sent(path).map(({ headers }) => headers['x-request-id']);
      // The repeated request keeps its id, so the server can tell that both are one request.
      expect(second).toBe(first);
      expect(more).toHaveLength(0);
    }
  });

  it('does not sign out a user whose refresh still works, however many requests fail', async () => {
    await launchSignedIn(({ path }) => (path === '/auth/refresh' ? renewed() : EXPIRED));
    const failures = await Promise.allSettled(['/a', '/b', '/c'].map((path) => app.apiClient.get(path)));
    // Each request fails by itself with a passing error. A refresh that works shows that the
    // session is sound, so refusals elsewhere don't end it.
    expect(failures.map((failure) => failure.status === 'rejected' && failure.reason.name)).toEqual(
      Array(3).fill('AuthTransientError'),
    );
    expect(app.session.getState()).toBe('AUTHENTICATED');
    expect(eventTypes()).not.toContain('SESSION_EXPIRED');
  });

  it.each<[string, (path: string) => boolean]>([
    ['the server refuses its own new tokens', () => true],
    ['one route is at fault', (path) => path === '/menu'],
  ])('leads to few new tokens and to no sign-out when %s', async (_name, isRefused) => {
    let isFaulty = true;
    let tokens = 0;
    await launchSignedIn(({ path }) => {
      // Counts the refreshes and gives each new token its own name, so that no two are alike.
      tokens += Number(path === '/auth/refresh');
      if (path === '/auth/refresh') return renewed(`new-${tokens}`);
      return isFaulty && isRefused(path) ? EXPIRED : {};
    });
    const ask = (path: string) => app.apiClient.get(path).catch(() => undefined);
    // One round each 5 s makes 168 rounds in 14 minutes, which is just short of the 15 minutes a
    // new token lives.
    for (let second = 0; second < 14 * 60; second += 5) {
      void ask('/menu');
      void ask('/tables');
      await jest.advanceTimersByTimeAsync(5_000);
    }
    // A refresh for each refusal would make a hundred and more, so the app has to stop renewing
    // after a few that didn't help.
    expect(tokens).toBeLessThan(10);
    // The 168 rounds send one request each, and fewer than 10 repeats may come on top: most
    // refusals are passed on without a second try.
    expect(sent('/menu').length).toBeLessThan(14 * 12 + 10);
    expect(app.session.getState()).toBe('AUTHENTICATED');

    isFaulty = false;
    // Holding back new tokens must not hold back requests: the first one after the fault goes
    // through.
    expect(await ask('/menu')).toMatchObject({ status: 200 });
  });

  it('ends a session that nothing can renew', async () => {
    // There is no refresh token here, so the first refusal is final, and the error carries the
    // server's own code as its outcome.
    storeSession({ accessToken: tokenFor(5 * MINUTE), generation: 1 });
    launch(() => EXPIRED);
    await app.session.hydrate();
    await expect(app.apiClient.get('/menu')).rejects.toMatchObject({
      name: 'AuthSessionEndedError',
      outcome: 'TOKEN_EXPIRED',
    });
    expect(app.session.getState()).toBe('LOGGED_OUT');
  });

  it('ends the session when the refresh token is refused too', async () => {
    await launchSignedIn(() => REFUSED);
    await expect(app.apiClient.get('/menu')).rejects.toMatchObject({
      name: 'AuthSessionEndedError',
      outcome: 'SESSION_REVOKED',
    });
    await jest.advanceTimersByTimeAsync(0);
    expect(app.session.getState()).toBe('LOGGED_OUT');
    // From now on a request is turned down on the device. The count below stays at 1, the one sent
    // before the sign-out.
    await expect(app.apiClient.get('/menu')).rejects.toMatchObject({ outcome: 'STATE_BLOCKED' });
    expect(sent('/menu')).toHaveLength(1);
  });
});

describe('sign-out', () => {
  it('cancels what runs, tells the server and leaves nothing but what was written, with or without an answer', async () => {
    await launchSignedIn(() => 'silent');
    const running = app.apiClient.post('/orders/1/add-items', {});
    // The expectation is attached before the sign-out starts, because that rejects the write at
    // once and the rejection would otherwise have no handler.
    const outcome = expect(running).rejects.toMatchObject({ code: 'ERR_OFFLINE' });
    await jest.advanceTimersByTimeAsync(0);
    // Read now, since after the sign-out the app has no token to compare with.
    const token = app.session.getAccessToken();
    const twice = Promise.all([app.session.logout(), app.session.logout()]);
    await outcome;
    // At 4.9 s the sign-out still waits for the server, at 5.1 s it has finished without an
    // answer: the wait is limited to about 5 s.
    await jest.advanceTimersByTimeAsync(4900);
    expect(app.session.getState()).toBe('LOGGING_OUT');
    await jest.advanceTimersByTimeAsync(200);
    await twice;

    // Two calls, one request, and it still bears the token of the session that ends.
    expect(sent('/auth/logout').map(({ headers }) => headers.authorization)).toEqual([`Bearer ${token}`]);
    expect(app.session.getSnapshot()).toMatchObject({
      state: 'LOGGED_OUT',
      accessToken: null,
      generation: 0,
    });
    expect(sandbox.memory('secureStore').size).toBe(0);
    expect(eventTypes()).toEqual(['HYDRATED', 'LOGOUT', 'SESSION_DESTROY']);
    // Nobody knows whether the server has this write, so it is sent again under the same key.
    const kept = JSON.parse(String(sandbox.memory('storage').get('@tavolex/offline_mutations_v2')));
    expect(kept.items).toMatchObject([{ url: '/orders/1/add-items' }]);
  });

  it('takes back tokens that were still on their way to the device', async () => {
    await launchSignedIn(() => ({}));
    const { secureStore } = require('@/platform/secureStore') as typeof import('@/platform/secureStore');
    const { set } = secureStore;
    // Each write takes 20 ms, so the sign-out begins while the new tokens are only on their way.
    // If it cleared the store at once, they would arrive afterwards and stay.
    jest.spyOn(secureStore, 'set').mockImplementation(async (key, text) => {
      await new Promise((done) => setTimeout(done, 20));
      return set(key, text);
    });
    const done = Promise.all([app.session.rotateTokens('after', 'r2'), app.session.logoutLocal()]);
    await jest.advanceTimersByTimeAsync(1000);
    await done;
    expect(sandbox.memory('secureStore').size).toBe(0);
  });

  it('leaves the next user’s data alone, however long the print worker takes', async () => {
    await launchSignedIn(() => ({}));
    const { attachQueryClient } =
      require('@/server/cache/queryClientSingleton') as typeof import('@/server/cache/queryClientSingleton');
    const { QueryClient } = require('@tanstack/react-query') as typeof import('@tanstack/react-query');
    const { fillStartupSlots } = require('@/server/session/startupSlots') as typeof import('./startupSlots');
    // The worker needs 1 s for its part of the sign-out, long enough for another user to sign in
    // meanwhile.
    fillStartupSlots({ syncNativeQrKotConfig: () => new Promise((done) => setTimeout(done, 1000)) });
    // Unused entries are never collected with this setting, so data can vanish from the cache only
    // because the sign-out clears it.
    const queryClient = new QueryClient({
      defaultOptions: { queries: { gcTime: Number.POSITIVE_INFINITY } },
    });
    attachQueryClient(queryClient);
    queryClient.setQueryData(['orders'], 'of the last user');
    // Awaited without advancing the time, so it can return only if it doesn't wait for the worker.
    await app.session.logoutLocal();
    await jest.advanceTimersByTimeAsync(0);
    expect(queryClient.getQueryData(['orders'])).toBeUndefined();
    queryClient.setQueryData(['orders'], 'of the next user');
    // The worker ends during these 5 s. Whatever is cleaned up after it must leave the cache
    // alone, which now belongs to the next user.
    await jest.advanceTimersByTimeAsync(5000);
    expect(queryClient.getQueryData(['orders'])).toBe('of the next user');
  });

  it('lets no request through that waited for a refresh', async () => {
    // With 56 s left after the step below, both requests wait for a refresh of 100 ms. Other paths
    // never answer, so a request let through would keep the test waiting.
    await launchSignedIn(({ path }) => (path === '/auth/refresh' ? renewed('new', 100) : 'silent'), 61_000);
    jest.advanceTimersByTime(5000);
    const requests = Promise.allSettled(['/menu', '/tables'].map((path) => app.apiClient.get(path)));
    await jest.advanceTimersByTimeAsync(50);
    // Falls in the middle of the refresh: its reply comes 50 ms later and must not set the waiting
    // requests free.
    const signOut = app.session.logoutLocal();
    await jest.advanceTimersByTimeAsync(100);
    await signOut;
    expect((await requests).map(({ status }) => status)).toEqual(['rejected', 'rejected']);
  });
});

describe('watchdog', () => {
  it('renews a token in time, and tells it', async () => {
    await launchSignedIn(() => renewed(), 80_000);
    // Of 80 s there are 50 left, less than the 60 a token needs, and nobody has sent a request:
    // the watchdog alone renews it.
    await jest.advanceTimersByTimeAsync(30_000);
    expect(sent('/auth/refresh')).toHaveLength(1);
    expect(eventTypes().slice(-2)).toEqual(['WATCHDOG_REPAIR', 'TOKEN_ROTATED']);
  });

  it('tells of a new token once, though the device can’t store it', async () => {
    await launchSignedIn(() => renewed(), 80_000);
    // Each check finds that memory and store differ and tries to write again. Only the first
    // arrival of the token is news for the listeners.
    sandbox.fail('secureStore.set', 'The device store is locked');
    await jest.advanceTimersByTimeAsync(10 * MINUTE);
    expect(eventTypes().filter((type) => type === 'TOKEN_ROTATED')).toHaveLength(1);
  });

  // Memory holds generation 3. A store with 4 is newer and is taken over, one with 2 is older and
  // gets rewritten, so both sides end with the same token.
  it.each([
    ['newer', 4, 'from-store'],
    ['older', 2, 'in-memory'],
  ])('mends a store that holds %s tokens than memory', async (_name, storedGeneration, expected) => {
    storeSession({ accessToken: 'in-memory', refreshToken: 'r1', generation: 3 });
    launch();
    await app.session.hydrate();
    // Changes the store behind the running app's back. None of these tokens tells when it ends, so
    // no refresh mixes into the check.
    storeSession({ accessToken: 'from-store', refreshToken: 'r2', generation: storedGeneration });
    await app.session.runWatchdogTick();
    expect([app.session.getAccessToken(), stored('access')]).toEqual([expected, expected]);
  });

  it('keeps its hands off while tokens are being written', async () => {
    await launchSignedIn(() => renewed('new'));
    const refresh = app.session.forceRefresh();
    // Begins while the refresh is still at work. A comparison of memory and store would now meet
    // half-written tokens and could put old ones back.
    const tick = app.session.runWatchdogTick();
    const [{ accessToken }] = await Promise.all([refresh, tick]);
    expect([app.session.getAccessToken(), stored('access')]).toEqual([accessToken, accessToken]);
    expect(eventTypes()).not.toContain('WATCHDOG_REPAIR');
  });
});

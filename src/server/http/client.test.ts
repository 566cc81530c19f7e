import { sandbox } from '@/platform/sandbox';
import { launchApp, MINUTE, storeSession, type TestApp, tokenFor } from '@/testing/launchApp';
import type { SentRequest, Server } from '@/testing/transport';

const USER = { _id: 'a'.repeat(24), restaurant_id: 'b'.repeat(24) };

let log: SentRequest[];
let app: TestApp;

beforeEach(() => {
  jest.useFakeTimers();
  sandbox.reset();
  log = [];
});

async function launchSignedIn(server: Server = () => ({})) {
  storeSession({ accessToken: tokenFor(15 * MINUTE), refreshToken: 'r1', generation: 1, user: USER });
  app = launchApp(server, log);
  await app.session.hydrate();
}

const cutNetwork = () => sandbox.set('network.state', { isConnected: false });
const idsOf = (headers: object = {}) => {
  const { 'x-request-id': requestId, 'idempotency-key': key } = headers as Record<string, string>;
  return [requestId, key];
};

describe('request ids', () => {
  const FRESH = expect.stringMatching(/^[0-9a-f-]{36}$/);

  it.each([
    ['the order’s own key', 'POST', '/orders', { clientOrderId: 'c1' }, {}, ['c1', 'c1']],
    ['the payment’s own key', 'PUT', '/orders/1/mark-paid', { clientPaymentId: 'p1' }, {}, ['p1', 'p1']],
    ['no key for added items', 'POST', '/orders/1/add-items', { clientOrderId: 'c1' }, {}, [FRESH, FRESH]],
    [
      'the caller’s pair',
      'POST',
      '/orders',
      { clientOrderId: 'c1' },
      { 'X-Request-Id': 'x', 'Idempotency-Key': 'k' },
      ['x', 'k'],
    ],
    [
      'the caller’s half, doubled',
      'POST',
      '/orders',
      { clientOrderId: 'c1' },
      { 'idempotency-key': 'k' },
      ['k', 'k'],
    ],
    [
      'the caller’s half and a fresh id',
      'GET',
      '/orders',
      undefined,
      { 'Idempotency-Key': 'k' },
      [FRESH, 'k'],
    ],
  ])('%s', async (_name, method, url, data, headers, expected) => {
    await launchSignedIn();
    await app.apiClient.request({ method, url, data, headers });
    const ids = idsOf(log[0]?.headers);
    expect(ids).toEqual(expected);
    if (expected[0] === expected[1]) expect(ids[0]).toBe(ids[1]);
  });
});

describe('without a network', () => {
  it('keeps writes for later and sends everything else', async () => {
    await launchSignedIn(() => 'lost');
    cutNetwork();
    await expect(app.apiClient.post('/orders', { clientOrderId: 'c1' })).rejects.toMatchObject({
      message: 'OfflineError',
      code: 'ERR_OFFLINE',
      __queued: true,
    });
    expect(log).toHaveLength(0);
    expect(await app.listPendingMutations()).toEqual([
      expect.objectContaining({ dedupeKey: 'clientOrderId:c1', url: '/orders', replayHeaders: undefined }),
    ]);

    const form = new FormData();
    const unqueued = [
      app.apiClient.get('/menu'),
      app.apiClient.put('/restaurant', form),
      app.authAPI.changePassword({ currentPassword: 'a', newPassword: 'b' }),
      app.apiClient.post('/orders/1/messages', {}, { __skipOfflineQueue: true }),
    ];
    for (const request of unqueued) await expect(request).rejects.toMatchObject({ code: 'ERR_NETWORK' });
    expect(log).toHaveLength(4);
    expect(await app.getPendingMutationCount()).toBe(1);
  });

  it('keeps a write whose answer was lost, under the ids it was sent with', async () => {
    await launchSignedIn(({ path }) => (path === '/tables/1?t=1' ? 'lost' : { status: 503 }));
    const failure = await app.apiClient
      .patch('/tables/1', { seats: 4 }, { params: { t: 1 } })
      .catch((error) => error);
    expect(failure).toMatchObject({ code: 'ERR_OFFLINE', original: { code: 'ERR_NETWORK' } });
    await expect(app.apiClient.post('/orders', {})).rejects.toMatchObject({ response: { status: 503 } });

    const [entry, ...more] = await app.listPendingMutations();
    expect(more).toHaveLength(0);
    expect(entry?.url).toBe('/tables/1?t=1');
    expect(Object.values(entry?.replayHeaders ?? {})).toEqual(idsOf(log[0]?.headers));
  });

  it('takes a web page for no answer, and an empty or plain one for an answer', async () => {
    const page = '<!doctype html><title>We are back soon</title>';
    const STATUS: Record<string, number> = {
      '/orders/2/mark-paid': 403,
      '/orders/3/mark-paid': 404,
      '/orders/4/mark-paid': 405,
    };
    await launchSignedIn(({ path }) => {
      if (path === '/tables/2/free') return { body: '' };
      if (path === '/tables/3/free') return { body: 'OK' };
      if (path === '/old-route') return { status: 404, body: 'Cannot GET /old-route' };
      return { status: STATUS[path] ?? 200, body: page };
    });
    await expect(app.apiClient.get('/menu')).rejects.toMatchObject({ code: 'ERR_NETWORK' });
    for (const id of [1, 2, 3, 4]) {
      const payment = app.apiClient.put(`/orders/${id}/mark-paid`, { paymentMethod: 'cash' });
      await expect(payment).rejects.toMatchObject({ code: 'ERR_OFFLINE' });
    }
    expect(await app.flushQueuedMutations()).toEqual({ ok: 0, dead: 0, pending: 4 });
    for (const id of [2, 3]) {
      expect(await app.apiClient.post(`/tables/${id}/free`)).toMatchObject({ status: 200 });
    }
    // Older servers say so of routes that they don't have.
    await expect(app.apiClient.get('/old-route')).rejects.toMatchObject({ response: { status: 404 } });
  });

  it('takes a gateway’s page for no answer, and data for the server’s own', async () => {
    const isLate = { success: false, message: 'The kitchen is closed.' };
    const REPLIES: Record<string, object> = {
      '/page': { status: 502, body: '<html>Bad gateway</html>' },
      '/words': { status: 503, body: 'upstream connect error' },
      '/nothing': { status: 504, body: '' },
      '/own': { status: 503, body: isLate },
    };
    await launchSignedIn(({ path }) => REPLIES[path] ?? {});
    for (const path of ['/page', '/words', '/nothing']) {
      await expect(app.apiClient.get(path)).rejects.toMatchObject({ code: 'ERR_NETWORK' });
      await expect(app.apiClient.put(path, {})).rejects.toMatchObject({ code: 'ERR_OFFLINE' });
    }
    await expect(app.apiClient.put('/own', {})).rejects.toMatchObject({ response: { data: isLate } });
    expect(await app.getPendingMutationCount()).toBe(3);
  });

  it('says so when a write could not be kept', async () => {
    await launchSignedIn();
    cutNetwork();
    sandbox.fail('storage.setItem', 'The device store is full');
    const failure = await app.apiClient.post('/orders', { clientOrderId: 'c1' }).catch((error) => error);
    expect(failure).toMatchObject({ code: 'ERR_NETWORK', message: 'Network Error' });
    expect(app.isOfflineQueuedError(failure)).toBe(false);
    expect(await app.getPendingMutationCount()).toBe(0);
    // If it were still listed here, screens would go on showing the change.
    const { listUnderWay } =
      require('@/server/offline/writesUnderWay') as typeof import('@/server/offline/writesUnderWay');
    expect(listUnderWay()).toEqual([]);
  });
});

it('finds out whether a gateway’s failure hides a yes, where nobody else does', async () => {
  const done = new Set<unknown>();
  await launchSignedIn(({ method, headers }) => {
    if (method === 'GET' || done.has(headers['idempotency-key'])) return { body: { data: 'paid' } };
    done.add(headers['idempotency-key']);
    return { status: 502, body: { success: false } };
  });
  for (const body of [{ paymentMethod: 'cash' }, new FormData()]) {
    const { data } = await app.apiClient.put('/orders/1/mark-paid', body);
    expect(data).toEqual({ data: 'paid' });
    const [first, second] = log.splice(0);
    expect([second?.body, idsOf(second?.headers)]).toEqual([first?.body, idsOf(first?.headers)]);
  }
  const repeated = [
    app.apiClient.post('/orders', { clientOrderId: 'c1' }, { __isRepeated: true }),
    app.apiClient.post('/print-jobs/claim-key', {}),
    app.authAPI.login('a', 'b'),
  ];
  for (const write of repeated) await expect(write).rejects.toMatchObject({ response: { status: 502 } });
  expect(log).toHaveLength(3);
});

it('lets nobody wait twice as long for a write that a gateway has given up', async () => {
  await launchSignedIn(() => (log.length === 1 ? { status: 504, body: '', delayMs: 25_000 } : 'silent'));
  let answer: unknown;
  const write = app.apiClient.put('/restaurant', {}, { __skipOfflineQueue: true });
  void write.catch((error) => (answer = error.code));
  await jest.advanceTimersByTimeAsync(34_000);
  expect([log.length, answer]).toEqual([2, 'ECONNABORTED']);
});

describe('on a slow line', () => {
  const SECOND = 1_000;
  const pass = (ms: number) => jest.advanceTimersByTimeAsync(ms);
  const ask = (path: string) => void app.apiClient.get(path).catch(() => undefined);
  const sent = () => log.map(({ path }) => path);

  it('leaves a connection free for writes, and asks first for what was wanted last', async () => {
    await launchSignedIn(({ path }) => (path === '/slow' ? 'silent' : { delayMs: 3 * SECOND }));
    for (const path of ['/a', '/b', '/c', '/d', '/e']) ask(path);
    await pass(0);
    ask('/f');
    void app.apiClient.post('/orders', {});
    void app.apiClient.get('/healthz', { __goesAtOnce: true });
    await pass(0);
    expect(sent().sort()).toEqual(['/a', '/b', '/c', '/healthz', '/orders']);
    await pass(3 * SECOND);
    expect(sent().slice(5)).toEqual(['/f', '/e', '/d']);
  });

  it('keeps no read waiting while answers come quickly', async () => {
    await launchSignedIn(({ path }) => ({ delayMs: path.startsWith('/list') ? 2 * SECOND : 100 }));
    ask('/menu');
    await pass(100);
    for (const path of ['/list/1', '/list/2', '/list/3', '/list/4']) ask(path);
    await pass(0);
    expect(sent()).toHaveLength(5);
    await pass(SECOND);
    ask('/list/5');
    await pass(0);
    expect(sent()).toHaveLength(5);
  });

  it('gives the turn of a lost read to another one, and forgets none that waits', async () => {
    await launchSignedIn(({ path }) => (path.startsWith('/lost') ? 'silent' : { delayMs: 4 * SECOND }));
    for (const path of ['/lost/1', '/lost/2', '/lost/3', '/first', '/second']) ask(path);
    await pass(4 * SECOND);
    expect(sent()).toHaveLength(3);
    await pass(SECOND);
    // Four at most: all connections of the device would be lost otherwise.
    expect(sent().slice(3)).toEqual(['/second']);
    ask('/third');
    await pass(4 * SECOND);
    expect(sent().slice(4)).toEqual(['/third']);
    ask('/fourth');
    await pass(4 * SECOND);
    expect(sent().slice(5)).toEqual(['/first']);
    await pass(30 * SECOND);
    expect(sent().slice(6)).toEqual(['/fourth']);
  });

  it('gets lists through though writes never pause', async () => {
    await launchSignedIn(() => ({ delayMs: 4 * SECOND }));
    const write = () => void app.apiClient.post('/print-jobs/printed', {});
    for (let second = 0; second < 20; second += 1) {
      write();
      if (second === 4) for (const path of ['/first', '/second', '/third']) ask(path);
      await pass(SECOND);
    }
    expect(sent().filter((path) => path !== '/print-jobs/printed')).toEqual(['/first', '/second', '/third']);
  });

  it('asks once for what is wanted again before it was sent', async () => {
    const order = (path: string) => ({ body: { data: path }, delayMs: 3 * SECOND });
    await launchSignedIn(({ path }) => (path === '/broken' ? { status: 500 } : order(path)));
    for (const path of ['/a', '/b', '/c']) ask(path);
    await pass(0);
    const wanted = ['/list', '/broken', '/list', '/broken', '/list'];
    const answers = Promise.allSettled(wanted.map((path) => app.apiClient.get(path)));
    await pass(6 * SECOND);
    expect(sent().slice(3)).toEqual(['/list', '/broken']);
    const [first, , second, broken] = await answers;
    expect(first).toMatchObject({ value: { data: { data: '/list' } } });
    expect(second).toMatchObject({ value: { data: { data: '/list' } } });
    expect(broken).toMatchObject({ reason: { response: { status: 500 }, config: { url: '/broken' } } });
    // The next one is about what has happened since.
    ask('/list');
    await pass(0);
    expect(sent().slice(5)).toEqual(['/list']);
  });

  it('asks once for a list that is wanted again, though its address carries the time', async () => {
    await launchSignedIn(() => ({ delayMs: 4 * SECOND }));
    for (const path of ['/a', '/b', '/c']) ask(path);
    for (let times = 0; times < 4; times += 1) {
      await pass(900);
      void app.apiClient.get('/orders/list', { params: { limit: 100, cacheBust: Date.now() } });
    }
    await pass(30 * SECOND);
    expect(sent().slice(3)).toEqual([expect.stringMatching(/^\/orders\/list\?limit=100&cacheBust=\d+$/)]);
  });

  it('waits for no turn while a token is renewed, and for none of a signed-out user', async () => {
    let isRenewed = false;
    await launchSignedIn(({ path }) => {
      if (path === '/auth/refresh') {
        isRenewed = true;
        return { body: { data: { accessToken: tokenFor(15 * MINUTE, 'new'), refreshToken: 'r2' } } };
      }
      return isRenewed ? {} : { status: 401 };
    });
    const paths = ['/a', '/b', '/c', '/d', '/e'];
    const all = Promise.all(paths.map((path) => app.apiClient.get(path)));
    await pass(SECOND);
    expect(await all).toHaveLength(5);

    await launchSignedIn(() => 'silent');
    const waiting = paths.map((path) => app.apiClient.get(path).catch((error) => error.code));
    await pass(0);
    log.length = 0;
    void app.session.logout();
    await pass(0);
    expect(await Promise.all(waiting)).toEqual(paths.map(() => 'ERR_CANCELED'));
    expect(sent().filter((path) => paths.includes(path))).toEqual([]);
  });
});

it('sends nothing of a signed-out user but what signing in needs', async () => {
  app = launchApp(() => ({ status: 401, body: { message: 'The code is wrong.' } }), log);
  await app.session.hydrate();
  await expect(app.apiClient.get('/orders/list')).rejects.toMatchObject({ outcome: 'STATE_BLOCKED' });
  await expect(app.authAPI.verifyForgotPasswordOtp({ otp: '1' })).rejects.toMatchObject({
    response: { status: 401, data: { message: 'The code is wrong.' } },
  });
  expect(log.map(({ path, headers }) => [path, headers.authorization])).toEqual([
    ['/auth/verify-forgot-password-otp', undefined],
  ]);
});

it('builds paths that stay where they are', () => {
  const path = (value: string) => app.apiPath`/crm/customer-by-phone/${value}/notes`;
  expect(path('+91 98/7?x=1#')).toBe('/crm/customer-by-phone/%2B91%2098%2F7%3Fx%3D1%23/notes');
  expect(new URL(path('..'), 'https://api.test').pathname).toBe('/crm/customer-by-phone/%252E%252E/notes');
});

it.each([
  ['https://pos.test/', 'https://pos.test/api'],
  [' https://pos.test/api// ', 'https://pos.test/api'],
  ['https://pos.test/API', 'https://pos.test/API/api'],
  [' / ', ''],
  [7, ''],
])('reads the server address %p', (value, expected) => {
  expect(app.normalizeApiBaseUrl(value)).toBe(expected);
  app.configureApiBaseURL('https://before.test');
  app.configureApiBaseURL(value);
  expect(app.getApiBaseURL()).toBe(expected || 'https://before.test/api');
});

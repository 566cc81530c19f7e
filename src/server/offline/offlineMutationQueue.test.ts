import { sandbox } from '@/platform/sandbox';
import { launchApp, MINUTE, storeSession, type TestApp, tokenFor } from '@/testing/launchApp';
import type { Reply, SentRequest, Server } from '@/testing/transport';
import type { OfflineMutation } from './mutationTypes';

const QUEUE_KEY = '@tavolex/offline_mutations_v2';
const DEAD_KEY = '@tavolex/offline_mutations_dead_v1';
const ASHA = { _id: 'a'.repeat(24), restaurant_id: '1'.repeat(24) };
const BINA = { _id: 'b'.repeat(24), restaurant_id: '2'.repeat(24) };
const BROKEN: Reply = { status: 503, body: { message: 'Down for a moment.' } };

let log: SentRequest[];
let app: TestApp;

beforeEach(() => {
  jest.useFakeTimers({ now: 1_800_000_000_000 });
  sandbox.reset();
  log = [];
});

async function launchSignedIn(server: Server = () => ({}), user: object = ASHA) {
  // The app that ran before is closed.
  jest.clearAllTimers();
  storeSession({ accessToken: tokenFor(15 * MINUTE), refreshToken: 'r1', generation: 1, user });
  app = launchApp(server, log);
  await app.session.hydrate();
}

/** Signs out and somebody in, while the app goes on. */
async function replaceUser(user: object): Promise<void> {
  await app.session.logoutLocal();
  const userJson = JSON.stringify(user);
  await app.session.establishSession({ accessToken: tokenFor(15 * MINUTE), refreshToken: 'r2', userJson });
}

const write = (url: string, data?: unknown, method = 'POST') => app.enqueueMutation({ url, method, data });
const paths = () => log.map(({ path }) => path);
const stored = (key: string) => JSON.parse(sandbox.memory<string>('storage').get(key) ?? 'null');
const queued = async () => (await app.listPendingMutations()).map(({ url }) => url);

const renewal = (): Reply => ({ body: { accessToken: tokenFor(15 * MINUTE), refreshToken: 'r1' } });

async function flush() {
  const result = app.flushQueuedMutations();
  await jest.advanceTimersByTimeAsync(10_000);
  return result;
}

describe('what is kept', () => {
  it('tells two equal additions from one write repeated', async () => {
    await launchSignedIn();
    const tea = { items: [{ menuItem: 'tea', quantity: 1 }] };
    await write('/orders/1/add-items', tea);
    await write('/orders/1/add-items', tea);
    expect(await queued()).toHaveLength(2);

    const headers = (key: string) => ({ 'X-Request-Id': key, 'Idempotency-Key': key });
    for (const dedupeKey of ['clientOrderId:c1', 'clientOrderId:c1', 'clientOrderId:c2']) {
      await app.enqueueMutation({
        url: '/orders',
        method: 'post',
        dedupeKey,
        data: {},
        replayHeaders: headers(dedupeKey),
      });
    }
    await app.enqueueMutation({ url: '/orders/1', method: 'PUT', dedupeKey: 'clientOrderId:c1', data: {} });
    await write('/restaurant', { open: true }, 'PUT');
    await write('/restaurant', { open: true }, 'PUT');
    await write('/restaurant', { notes: 'x'.repeat(5000) }, 'PUT');
    await write('/restaurant', { notes: `${'x'.repeat(5000)}y` }, 'PUT');
    expect(await queued()).toEqual([
      ...Array(2).fill('/orders/1/add-items'),
      ...Array(2).fill('/orders'),
      '/orders/1',
      ...Array(3).fill('/restaurant'),
    ]);
  });

  it('ends with the value that was chosen last', async () => {
    await launchSignedIn();
    for (const available of [false, true, false, false]) await write('/menu/1', { available }, 'PATCH');
    expect((await app.listPendingMutations()).map(({ data }) => data)).toEqual([
      { available: false },
      { available: true },
      { available: false },
    ]);
  });

  it('refuses a new write when full, but takes a newer version of a kept one', async () => {
    await launchSignedIn();
    for (let index = 0; index < 500; index++) await write(`/tables/${index}`, {}, 'PATCH');
    expect(await write('/tables/500', {}, 'PATCH')).toEqual({ ok: false, reason: 'queue_full' });
    expect(await write('/tables/7', {}, 'PATCH')).toEqual({ ok: true });
    expect(await app.getPendingMutationCount()).toBe(500);
  });

  it('takes over the list of earlier versions for the user on the device', async () => {
    sandbox
      .memory('storage')
      .set(
        '@tavolex/offline_mutations_v1',
        JSON.stringify([{ id: 'old', url: '/orders/1/mark-paid', method: 'PUT', data: {} }]),
      );
    await launchSignedIn();
    expect(await app.listPendingMutations()).toEqual([
      expect.objectContaining({
        id: 'old',
        dedupeKey: 'old',
        retries: 0,
        account: expect.objectContaining({ userId: ASHA._id }),
      }),
    ]);
    expect(stored(QUEUE_KEY).items).toHaveLength(1);
    expect(stored('@tavolex/offline_mutations_v1')).toBeNull();
  });
});

describe('a flush', () => {
  it('sends in order, takes along what is added meanwhile and runs once however often it is asked for', async () => {
    await launchSignedIn(async ({ path }) => {
      if (path === '/first') {
        await write('/added');
        // A refresh of the session in the middle of a pass also starts a pass, through its event.
        void app.flushQueuedMutations();
      }
      return { delayMs: 10 };
    });
    await write('/first');
    await write('/second');
    const [one, other] = await Promise.all([flush(), app.flushQueuedMutations()]);
    expect(other).toBe(one);
    expect(one).toEqual({ ok: 3, dead: 0, pending: 0 });
    expect(paths()).toEqual(['/first', '/second', '/added']);
  });

  it('repeats nothing that was accepted before the app was closed in the middle', async () => {
    await launchSignedIn(({ path }) => (path === '/second' ? 'silent' : {}));
    for (const path of ['/first', '/second', '/third']) await write(path);
    void app.flushQueuedMutations();
    await jest.advanceTimersByTimeAsync(100);
    const [, unanswered] = log;

    await launchSignedIn();
    await flush();
    expect(paths()).toEqual(['/first', '/second', '/second', '/third']);
    expect(log[2]?.headers['idempotency-key']).toBe(unanswered?.headers['idempotency-key']);
  });

  it('waits longer before each new try and gives up only what the server will never take', async () => {
    await launchSignedIn(({ path }) =>
      path === '/refused' ? { status: 422, body: { message: 'No.' } } : BROKEN,
    );
    await write('/broken');
    await write('/refused');
    expect(await flush()).toEqual({ ok: 0, dead: 1, pending: 1 });
    const delays: number[] = [];
    for (let round = 0; round < 5; round++) {
      const startedAt = Date.now();
      await flush();
      delays.push(log.at(-1)!.at - startedAt);
    }
    expect(delays).toEqual([1000, 2000, 4000, 8000, 8000]);
    expect(await app.listPendingMutations()).toEqual([
      expect.objectContaining({ url: '/broken', retries: 6, lastError: 'Down for a moment.' }),
    ]);
    expect(stored(DEAD_KEY)).toEqual([
      expect.objectContaining({ url: '/refused', reason: 'No.', retries: 1 }),
    ]);

    await jest.advanceTimersByTimeAsync(5 * MINUTE);
    expect(await app.requeueDeadLetterMutations()).toBe(1);
    expect(await queued()).toEqual(['/broken', '/refused']);
    expect(await app.requeueDeadLetterMutations()).toBe(0);
  });

  it('keeps what was done to one record in order, and comes back for what had to wait', async () => {
    let isDown = true;
    await launchSignedIn(({ path }) => (isDown && path === '/orders/1/add-items' ? 'lost' : {}));
    await write('/orders/1/add-items');
    await write('/orders/1/mark-paid', {}, 'PUT');
    await write('/orders/2/mark-paid', {}, 'PUT');
    expect(await flush()).toEqual({ ok: 1, dead: 0, pending: 2 });
    isDown = false;
    await jest.advanceTimersByTimeAsync(3 * MINUTE);
    expect(paths()).toEqual([
      '/orders/1/add-items',
      '/orders/2/mark-paid',
      '/orders/1/add-items',
      '/orders/1/mark-paid',
    ]);
  });

  it('lets no record wait for another, and pauses only until the server takes something', async () => {
    await launchSignedIn(() => BROKEN);
    const urls = ['/menu/categories/1', '/menu/categories/2', '/menu/categories', '/menu/categories/1'];
    for (const url of urls) await write(url, { url, at: log.length }, url.endsWith('s') ? 'POST' : 'PUT');
    await write('/menu/categories', {});
    await flush();
    expect(paths()).toEqual([...urls.slice(0, 3), '/menu/categories']);

    log.length = 0;
    await launchSignedIn(({ path }) => (path === '/menu/categories/1' ? { status: 500 } : {}));
    const startedAt = Date.now();
    expect(await flush()).toMatchObject({ ok: 3 });
    expect(log.map(({ at }) => at - startedAt)).toEqual([1000, 2000, 2000, 2000]);
  });

  it('tries a refused write ever more rarely, tells of it once, and sends it when its user signs in', async () => {
    await launchSignedIn(({ path }) => (path.startsWith('/orders') ? { status: 409 } : renewal()));
    const told: string[] = [];
    app.setRefusalListener(({ url }) => told.push(url));
    await write('/orders/1/mark-paid', {}, 'PUT');
    // Each time that somebody comes back to the app, refused writes may be tried again: here once a minute, all day.
    for (let minute = 0; minute < 24 * 60; minute++) {
      await app.requeueDeadLetterMutations();
      void app.flushQueuedMutations();
      await jest.advanceTimersByTimeAsync(MINUTE);
    }
    const tries = log.filter(({ path }) => path.startsWith('/orders')).map(({ at }) => at);
    const gaps = tries.slice(1).map((at, place) => Math.round((at - tries[place]!) / MINUTE));
    expect(gaps).toEqual([5, 10, 20, 40, 80, 160, 320, 640]);
    expect(told).toEqual(['/orders/1/mark-paid']);

    log.length = 0;
    await replaceUser(ASHA);
    await jest.advanceTimersByTimeAsync(100);
    expect(paths()).toContain('/orders/1/mark-paid');
  });

  it('writes little on the device for hundreds of refused payments', async () => {
    await launchSignedIn(() => ({ status: 409 }));
    for (let index = 0; index < 200; index++) await write(`/orders/${index}/mark-paid`, {}, 'PUT');
    const writes = jest.spyOn(sandbox.memory('storage'), 'set');
    expect(await flush()).toMatchObject({ dead: 200 });
    expect(writes.mock.calls.length).toBeLessThan(5);
  });

  it('comes soon for a write whose answer was lost while the network stayed up', async () => {
    let isAway = true;
    await launchSignedIn(({ path }) => (isAway && path === '/orders/1/status' ? 'lost' : {}));
    const accepting = app.apiClient.put('/orders/1/status', { status: 'confirmed' });
    await expect(accepting).rejects.toMatchObject({ code: 'ERR_OFFLINE' });
    await jest.advanceTimersByTimeAsync(8_000);
    isAway = false;
    await jest.advanceTimersByTimeAsync(30_000);
    expect(await queued()).toEqual([]);
    expect(paths()).toHaveLength(3);
  });

  it('brings back no value that was changed since', async () => {
    let isAway = true;
    await launchSignedIn(() => (isAway ? 'lost' : {}));
    const set = (fields: object) => app.apiClient.patch('/menu/1', fields).catch(() => undefined);
    await set({ isAvailable: false });
    await set({ price: 90 });
    isAway = false;
    await jest.advanceTimersByTimeAsync(1000);
    await set({ isAvailable: true });
    await jest.advanceTimersByTimeAsync(3 * MINUTE);
    expect(log.slice(2).map(({ body }) => body)).toEqual([{ isAvailable: true }, { price: 90 }]);
  });

  it('holds up nothing behind writes that the server never answers', async () => {
    await launchSignedIn(({ path }) => (path.startsWith('/orders/bad') ? 'lost' : {}));
    for (let index = 0; index < 5; index++) await write(`/orders/bad${index}/status`, {}, 'PUT');
    await write('/orders/9/mark-paid', {}, 'PUT');
    await flush();
    expect(paths()).toContain('/orders/9/mark-paid');
  });

  it('holds up nothing behind a write whose route refuses every token', async () => {
    await launchSignedIn(({ path }) => {
      if (path === '/auth/refresh') return renewal();
      return path === '/crm/customer/7' ? { status: 401 } : {};
    });
    await write('/crm/customer/7', { name: 'Uma' }, 'PUT');
    await write('/orders/9/mark-paid', {}, 'PUT');
    expect(await flush()).toEqual({ ok: 1, dead: 0, pending: 1 });
    expect(await queued()).toEqual(['/crm/customer/7']);
  });

  it('leaves a server alone that is not there, instead of asking it for every write', async () => {
    await launchSignedIn(() => 'lost');
    for (let index = 0; index < 40; index++) await write(`/orders/${index}/mark-paid`, {}, 'PUT');
    await jest.advanceTimersByTimeAsync(60 * MINUTE);
    expect(paths().filter((path) => path.startsWith('/orders')).length).toBeLessThan(110);
  });

  it('comes back for an addition that the server could not take', async () => {
    let isDown = true;
    await launchSignedIn(() => (isDown ? BROKEN : {}));
    await write('/crm/customer', { name: 'Uma' });
    await flush();
    isDown = false;
    await jest.advanceTimersByTimeAsync(3 * MINUTE);
    expect(await queued()).toEqual([]);
  });

  it('holds back what needs something else to reach the server first, until that is there', async () => {
    await launchSignedIn();
    let isThere = false;
    app.setGoesFirst(
      async () =>
        ({ url }) =>
          !isThere && url === '/needs-goods',
    );
    for (const path of ['/needs-goods', '/other']) await write(path);
    expect(await flush()).toEqual({ ok: 1, dead: 0, pending: 1 });
    isThere = true;
    await flush();
    expect(paths()).toEqual(['/other', '/needs-goods']);
  });

  it('deletes no category before its dishes have moved out of it', async () => {
    await launchSignedIn(({ path }) => (path.endsWith('move-items') ? BROKEN : {}));
    await write('/menu/categories/move-items', { from: 'c1', to: 'c2' });
    await write('/menu/categories/c1', undefined, 'DELETE');
    await write('/menu/categories/c3', undefined, 'DELETE');
    await flush();
    expect(paths()).toEqual(['/menu/categories/move-items', '/menu/categories/c3']);
  });

  describe('with colleagues at the same device', () => {
    const CHETAN = { ...ASHA, _id: 'c'.repeat(24) };
    const DEVI = { ...ASHA, _id: 'd'.repeat(24) };
    const refuse =
      (...refused: string[]): Server =>
      ({ path }) =>
        refused.includes(path) ? { status: 403 } : {};

    it('delivers the restaurant’s orders, tables and payments; any other change waits for its own user', async () => {
      await launchSignedIn();
      const shared = ['/orders/1/mark-paid', '/online-orders/1/accept', '/tables/1/free', '/hold-orders'];
      const own = ['/menu/1', '/restaurant', '/crew/1', '/auth/profile', '/orders-settings'];
      for (const url of [...own, ...shared]) await write(url, { url }, 'PUT');
      await launchSignedIn(() => ({}), CHETAN);
      expect(await queued()).toEqual(shared);
      expect(await flush()).toEqual({ ok: 4, dead: 0, pending: 0 });
      expect(paths()).toEqual(shared);

      await launchSignedIn();
      await flush();
      expect(paths()).toEqual([...shared, ...own]);
    });

    it('leaves a cook’s steps to cooks of his station, for they count for its dishes alone', async () => {
      const cook = (_id: string, kitchenStation: string) => ({
        ...{ _id, kitchenStation, restaurant_id: ASHA.restaurant_id },
        ...{ role: 'crew', staffRole: 'COOK' },
      });
      await launchSignedIn(undefined, cook('grill', 'kitchen'));
      await write('/orders/1/status', { status: 'ready' }, 'PUT');
      for (const other of [ASHA, cook('barman', 'bar'), cook('tandoor', 'kitchen')]) {
        expect(paths()).not.toContain('/orders/1/status');
        await launchSignedIn(undefined, other);
        await flush();
      }
      expect(paths()).toContain('/orders/1/status');
    });

    it('leaves what one has no right to, and what follows from it, to the next who has', async () => {
      await launchSignedIn();
      await write('/orders/1/mark-paid', {}, 'PUT');
      await write('/orders/1/preorder-status', {}, 'PUT');
      await launchSignedIn(refuse('/orders/1/mark-paid'), CHETAN);
      await write('/orders/1/status', {}, 'PUT');
      for (let pass = 0; pass < 2; pass++) await flush();
      expect(paths()).toEqual(['/orders/1/mark-paid', '/orders/1/status']);

      log.length = 0;
      await launchSignedIn(() => ({}), DEVI);
      await flush();
      expect(paths()).toEqual(['/orders/1/mark-paid', '/orders/1/preorder-status']);
    });

    it('lets nobody’s rights pass what its own user was refused', async () => {
      await launchSignedIn(refuse('/menu/1'));
      await write('/menu/1', { price: 1 }, 'PUT');
      expect(await flush()).toMatchObject({ dead: 1 });
      log.length = 0;
      await launchSignedIn(() => ({}), CHETAN);
      jest.setSystemTime(Date.now() + 10 * MINUTE);
      expect(await app.requeueDeadLetterMutations()).toBe(0);
      await flush();
      expect(paths()).toEqual([]);

      await launchSignedIn();
      jest.setSystemTime(Date.now() + 10 * MINUTE);
      expect(await app.requeueDeadLetterMutations()).toBe(1);
    });

    it('doesn’t send a change with the rights of a colleague who signs in right before it goes', async () => {
      let isDown = true;
      await launchSignedIn(() => (isDown ? BROKEN : {}));
      await write('/menu/1', { price: 90 }, 'PATCH');
      await flush();
      isDown = false;
      log.length = 0;
      // This pass pauses before its second try.
      void app.flushQueuedMutations();
      await jest.advanceTimersByTimeAsync(500);
      await replaceUser(CHETAN);
      await flush();
      expect(paths()).toEqual([]);
      await replaceUser(ASHA);
      await flush();
      expect(paths()).toEqual(['/menu/1']);
    });

    it('ends with the value that anybody chose last', async () => {
      await launchSignedIn();
      await write('/menu/1', { price: 90 }, 'PATCH');
      await write('/menu/1', { available: false }, 'PATCH');
      await launchSignedIn(() => ({}), CHETAN);
      await write('/menu/1', { available: true }, 'PATCH');
      await flush();
      await launchSignedIn();
      await flush();
      expect(log.map(({ body }) => body)).toEqual([{ available: true }, { price: 90 }]);
    });
  });

  it('keeps a write whose user is signed out right before it goes', async () => {
    await launchSignedIn(({ path }) => {
      if (path === '/menu/1') app.useAuthStore.getState().setUser(null);
      return {};
    });
    await app.enqueueMutation({ url: '/menu/1', method: 'PATCH', data: { price: 90 }, seen: {} });
    expect(await flush()).toMatchObject({ ok: 0 });
    expect(stored(QUEUE_KEY).items).toHaveLength(1);
  });

  it('sends everything though the device can note nothing, and then the same again under the same ids', async () => {
    await launchSignedIn(({ path }) => (path === '/refused' ? { status: 422 } : {}));
    for (const path of ['/first', '/refused', '/last']) await write(path);
    sandbox.fail('storage.setItem', 'The device store is full');
    await flush();
    expect(paths()).toEqual(['/first', '/refused', '/last']);
    sandbox.fail('storage.setItem', null);
    expect(await flush()).toEqual({ ok: 2, dead: 1, pending: 0 });
    const keys = log.map(({ headers }) => headers['idempotency-key']);
    expect(keys.slice(3)).toEqual(keys.slice(0, 3));
  });

  it('stops at a session error and leaves everything as it was', async () => {
    await launchSignedIn(({ path }) => (path === '/auth/refresh' ? 'lost' : { status: 401 }));
    await write('/orders/1/mark-paid', {}, 'PUT');
    await write('/orders/2/mark-paid', {}, 'PUT');
    expect(await flush()).toEqual({ ok: 0, dead: 0, pending: 2 });
    expect((await app.listPendingMutations()).map(({ retries }) => retries)).toEqual([0, 0]);
    expect(paths()).not.toContain('/orders/2/mark-paid');
  });

  it('never sends one account’s writes under another’s session', async () => {
    await launchSignedIn(() => BROKEN);
    await write('/orders/asha');
    await flush();
    // This pass pauses before its second try, and meanwhile somebody else signs in.
    void app.flushQueuedMutations();
    await jest.advanceTimersByTimeAsync(500);
    await replaceUser(BINA);
    await write('/orders/bina');
    log.length = 0;
    await flush();
    expect(paths()).toEqual(['/orders/bina']);

    await launchSignedIn(() => ({}), ASHA);
    await flush();
    expect(paths()).toEqual(['/orders/bina', '/orders/asha']);
    expect(await queued()).toEqual([]);
    expect(stored(QUEUE_KEY).items).toEqual([expect.objectContaining({ url: '/orders/bina' })]);
  });
});

it('lets payments and orders be the last dead letters to go', async () => {
  await launchSignedIn(() => ({ status: 400 }));
  for (let index = 0; index < 60; index++) {
    await write(`/orders/${index}/mark-paid`, {}, 'PUT');
    await write(`/tables/${index}`, {}, 'PATCH');
  }
  expect(await flush()).toMatchObject({ dead: 120 });
  const letters: OfflineMutation[] = stored(DEAD_KEY);
  expect(letters.filter(({ url }) => url.startsWith('/orders'))).toHaveLength(60);
  expect(letters.filter(({ url }) => url.startsWith('/tables')).map(({ url }) => url)).toEqual(
    Array.from({ length: 50 }, (_, index) => `/tables/${index + 10}`),
  );
});

it('keeps what was refused, with reason, user and time, until the server takes it or staff dismiss it', async () => {
  let isRefused = true;
  const refusal: Reply = { status: 422, body: { message: 'The day is closed.' } };
  await launchSignedIn(() => (isRefused ? refusal : {}), { ...ASHA, name: 'Asha' });
  const { listRefusedMutations, dismissRefusedMutation, putBackRefusedMutations } =
    require('./refusedMutations') as typeof import('./refusedMutations');
  const refused = async () => (await listRefusedMutations()).map(({ url }) => url);
  for (const path of ['/menu/1', '/orders/1/status', '/menu/2']) await write(path, {}, 'PUT');
  await flush();
  expect(await refused()).toEqual(['/menu/2', '/orders/1/status', '/menu/1']);
  const [latest] = await listRefusedMutations();
  expect(latest).toMatchObject({
    reason: 'The day is closed.',
    userName: 'Asha',
    failedAt: expect.any(Number),
  });

  await Promise.all([dismissRefusedMutation(latest!.id), dismissRefusedMutation(latest!.id)]);
  expect(await refused()).toEqual(['/orders/1/status', '/menu/1']);
  expect(await putBackRefusedMutations()).toBe(2);
  expect(await flush()).toMatchObject({ ok: 0, dead: 2 });
  expect((await refused()).sort()).toEqual(['/menu/1', '/orders/1/status']);
  isRefused = false;
  await putBackRefusedMutations();
  expect(await flush()).toMatchObject({ ok: 2, dead: 0 });
  expect(await refused()).toEqual([]);
});

it('reports a write without the customers’ data in it', async () => {
  sandbox.set('crash.enabled', true);
  await launchSignedIn();
  await write('/crm/customer?phone=9000000001', { phone: '9000000001' });
  await app.enqueueMutation({
    url: '/orders',
    method: 'POST',
    dedupeKey: 'clientOrderId:c1',
    data: { clientOrderId: 'c1' },
  });
  await jest.advanceTimersByTimeAsync(0);
  const reports = sandbox.calls.filter(({ args }) => args[0] === 'pos:offline_queue_enqueue');
  expect(JSON.stringify(reports)).not.toContain('9000000001');
  expect(JSON.stringify(reports[1])).toContain('"dedupeKey":"clientOrderId:c1"');
});

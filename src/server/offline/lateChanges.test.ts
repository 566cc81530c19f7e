import { sandbox } from '@/platform/sandbox';
import { launchApp, MINUTE, storeSession, type TestApp, tokenFor } from '@/testing/launchApp';
import type { Reply, SentRequest } from '@/testing/transport';

const GUEST = '/crm/customer/7';
const ASHA = { _id: 'a'.repeat(24), restaurant_id: '1'.repeat(24), name: 'Asha' };

/** What the server has of every record. */
let books: Record<string, unknown>;
let isAway: boolean;
let refusal: Reply | undefined;
let log: SentRequest[];
let app: TestApp;

/** Sets what is sent, as the server does. */
function serve({ method, path, body }: SentRequest): Reply | 'lost' {
  if (isAway) return 'lost';
  if (method === 'GET') return { body: { data: books } };
  if (refusal) return refusal;
  if (path === GUEST) books = { ...books, ...(body as object) };
  return {};
}

beforeEach(async () => {
  jest.useFakeTimers({ now: 1_800_000_000_000 });
  sandbox.reset();
  log = [];
  books = { _id: '7', name: 'Nandini', allergies: '' };
  isAway = false;
  refusal = undefined;
  storeSession({ accessToken: tokenFor(60 * MINUTE), refreshToken: 'r1', generation: 1, user: ASHA });
  app = launchApp(serve, log);
  await app.session.hydrate();
});

const refused = () =>
  (require('./refusedMutations') as typeof import('./refusedMutations')).listRefusedMutations();
const bodies = () => log.filter(({ method }) => method !== 'GET').map(({ body }) => body);

/** Saves with the record in view as it is, or as `seen` says. */
async function save(fields: object, seen: object | undefined = books, url = GUEST): Promise<void> {
  await app.apiClient.put(url, fields, { __seen: seen }).catch(() => undefined);
  await jest.advanceTimersByTimeAsync(1_000);
}

async function comeBack(): Promise<void> {
  isAway = false;
  await jest.advanceTimersByTimeAsync(3 * MINUTE);
}

test.each([
  ['an old value isn’t sent after a newer one', { name: 'Uma', price: 300 }, { price: 320 }, { name: 'Uma' }],
  [
    'a setting outlives another one',
    { settings: { payAtCounter: false, sound: true } },
    { settings: { sound: false } },
    { settings: { payAtCounter: false } },
  ],
])('%s', async (_what, earlier, newer, left) => {
  for (const isAnswerLost of [false, true]) {
    log.length = 0;
    isAway = true;
    await save(earlier, undefined, '/restaurant');
    isAway = isAnswerLost;
    await save(newer, undefined, '/restaurant');
    await comeBack();
    expect(bodies().slice(2)).toEqual(isAnswerLost ? [left, newer] : [left]);
  }
});

test('what fails late was made before what has arrived meanwhile, and stays behind it', async () => {
  let lose = () => {};
  const { adapter } = app.apiClient.defaults;
  app.apiClient.defaults.adapter = (config) =>
    new Promise((_, reject) => {
      lose = () => reject(Object.assign(new Error('Network Error'), { code: 'ERR_NETWORK', config }));
    });
  const first = save({ name: 'Nandni', allergies: 'Nuts' });
  await jest.advanceTimersByTimeAsync(10);
  app.apiClient.defaults.adapter = adapter;
  await save({ name: 'Nandini K.' });
  lose();
  await first;
  await comeBack();
  expect(books).toMatchObject({ name: 'Nandini K.', allergies: 'Nuts' });
});

test.each([
  ['has no answer', 'lost'],
  ['is refused', { status: 409, body: { message: 'No.' } }],
] as const)('what was set anew while its sending runs stays so when that %s', async (_what, end) => {
  isAway = true;
  await save({ name: 'Uma', price: 300 }, undefined, '/restaurant');
  isAway = false;
  const { adapter } = app.apiClient.defaults;
  let answer = () => {};
  app.apiClient.defaults.adapter = (config) =>
    new Promise((_, reject) => {
      const response =
        end === 'lost' ? undefined : { status: end.status, data: end.body, headers: {}, config };
      const error = { code: response ? 'ERR_BAD_REQUEST' : 'ERR_NETWORK', config, response };
      answer = () => reject(Object.assign(new Error('Failed'), error));
    });
  void app.flushQueuedMutations();
  await jest.advanceTimersByTimeAsync(2_000);
  app.apiClient.defaults.adapter = adapter;
  await save({ price: 320 }, undefined, '/restaurant');
  answer();
  await comeBack();
  await app.requeueDeadLetterMutations({ isOwnTurn: true });
  await comeBack();
  await app.flushQueuedMutations();
  expect(bodies().slice(1)).toEqual([{ price: 320 }, { name: 'Uma' }]);
});

test('a colleague’s value that waits here counts as seen by whoever types over it', async () => {
  isAway = true;
  await save({ name: 'Nandni' });
  // The app that ran before is closed, which also sets the clock back.
  jest.clearAllTimers();
  jest.setSystemTime(1_800_000_000_000 + MINUTE);
  const bina = { ...ASHA, _id: 'b'.repeat(24), name: 'Bina' };
  storeSession({ accessToken: tokenFor(60 * MINUTE), refreshToken: 'r2', generation: 1, user: bina });
  app = launchApp(serve, log);
  await app.session.hydrate();
  await save({ name: 'Nandini K.' }, { ...books, name: 'Nandni' });
  await comeBack();
  expect([books.name, await refused()]).toEqual(['Nandini K.', []]);
});

test('an older change that was refused goes back to its place', async () => {
  refusal = { status: 409, body: { message: 'No.' } };
  isAway = true;
  await save({ name: 'Nandni' }, undefined);
  await comeBack();
  await app.enqueueMutation({ url: GUEST, method: 'put', data: '{"name":"Nandini K."}' });
  await app.requeueDeadLetterMutations({ isOwnTurn: true });
  const waiting = await app.listPendingMutations();
  expect(waiting.map(({ data }) => JSON.parse(data as string).name)).toEqual(['Nandni', 'Nandini K.']);
});

test('a typed value that goes out late replaces only what its user had seen', async () => {
  isAway = true;
  await save({ allergies: 'Peanuts' });
  books = { ...books, allergies: 'Peanuts and shellfish' };
  await comeBack();
  expect(books.allergies).toBe('Peanuts and shellfish');
  expect(await refused()).toEqual([
    expect.objectContaining({
      userName: 'Asha',
      data: expect.stringContaining('Peanuts'),
      now: { allergies: 'Peanuts and shellfish' },
      reason: 'Not sent: “Peanuts and shellfish” stands there now. Type yours again if it is right.',
    }),
  ]);

  // Neither sending everything again nor the passing of time may choose between the two values.
  const { putBackRefusedMutations } = require('./refusedMutations') as typeof import('./refusedMutations');
  await putBackRefusedMutations();
  await jest.advanceTimersByTimeAsync(20 * MINUTE);
  await app.requeueDeadLetterMutations({ isOwnTurn: true });
  await app.flushQueuedMutations();
  expect([books.allergies, (await refused()).length]).toEqual(['Peanuts and shellfish', 1]);

  await save({ allergies: 'Peanuts, shellfish' });
  expect([books.allergies, await refused()]).toEqual(['Peanuts, shellfish', []]);
});

test('what the same user had typed there before counts as seen', async () => {
  isAway = true;
  await save({ allergies: 'Peanut' });
  await save({ allergies: 'Peanuts' }, { ...books, allergies: 'Peanut' });
  await comeBack();
  expect([books.allergies, await refused()]).toEqual(['Peanuts', []]);

  // The name typed first is refused. It was on the screen when the second one was typed, so the second may be sent.
  isAway = true;
  await save({ name: 'Nandni' });
  refusal = { status: 409, body: { message: 'No.' } };
  await comeBack();
  isAway = true;
  await save({ name: 'Nandini K.' }, { ...books, name: 'Nandni' });
  refusal = undefined;
  await comeBack();
  expect([books.name, await refused()]).toEqual(['Nandini K.', []]);
});

test('what an earlier version has stored is sent as it was then', async () => {
  const entry = { id: 'old', dedupeKey: 'old', url: GUEST, method: 'put', data: '{"allergies":"Nuts"}' };
  const items = [{ ...entry, enqueuedAt: 1, retries: 0, lastError: null }];
  sandbox.memory('storage').set('@tavolex/offline_mutations_v2', JSON.stringify({ items }));
  app = launchApp(serve, log);
  await app.session.hydrate();
  books = { ...books, allergies: 'Shellfish' };
  void app.flushQueuedMutations();
  await jest.advanceTimersByTimeAsync(1_000);
  expect(books.allergies).toBe('Nuts');
});

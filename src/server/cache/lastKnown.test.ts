import { QueryClient, QueryObserver } from '@tanstack/react-query';
import { sandbox } from '@/platform/sandbox';
import { pause } from '@/utils/pause';

type Answer = () => Promise<{ _id: string }[]>;

const KEY = ['orders', 'tab'];
const MINUTE = 60_000;
const pass = (ms: number) => jest.advanceTimersByTimeAsync(ms);
const texts = () => sandbox.memory<string>('storage');
/** The keys of each. */
const writes = () =>
  sandbox.calls
    .filter(({ name }) => name === 'storage.multiSet')
    .map(({ args }) => (args[0] as [string, string][]).map(([key]) => key));

beforeEach(() => {
  jest.useFakeTimers({ now: new Date('2027-01-02T20:00:00+05:30') });
  sandbox.reset();
});
afterEach(async () => {
  // The apps of this test store what they still have.
  await pass(10_000);
  jest.useRealTimers();
});

/** Starts the app anew: what it has stored is still there. `answer`: the server's. */
function start(answer: Answer, userId = 'meera') {
  jest.resetModules();
  jest.doMock('@/platform/sandbox', () => ({ sandbox }));
  const load = <Module>(path: string): Module => require(path);
  const { setCachedUserJson } = load<typeof import('@/server/session/cachedUser')>(
    '@/server/session/cachedUser',
  );
  const { storage } = load<typeof import('@/platform/storage')>('@/platform/storage');
  const { attachQueryClient } = load<typeof import('./queryClientSingleton')>('./queryClientSingleton');
  const { keepLastKnown, answeredData } = load<typeof import('./lastKnown')>('./lastKnown');
  const { clearServerData } = load<typeof import('@/server/session/sessionEnd')>(
    '@/server/session/sessionEnd',
  );
  setCachedUserJson(JSON.stringify({ _id: userId, restaurantId: 'r' }));
  const client = new QueryClient();
  attachQueryClient(client);
  keepLastKnown([
    {
      name: 'orders',
      madeOf: [KEY],
      pack: () => client.getQueryData<object[]>(KEY) ?? [],
      answers: [[['orders'], (records, { isOld }) => (isOld ? undefined : records)]],
    },
  ]);
  const query = { queryKey: KEY, queryFn: answer, retry: false, gcTime: Number.POSITIVE_INFINITY };
  const observer = new QueryObserver<{ _id: string }[]>(client, query);
  observer.subscribe(() => undefined);
  return {
    client,
    storage,
    clearServerData,
    shown: () => observer.getCurrentResult().data,
    answered: () => answeredData(KEY),
    ask: () => observer.refetch(),
  };
}

const silent: Answer = () => new Promise(() => undefined);
const fails =
  (status?: number): Answer =>
  async () => {
    throw Object.assign(new Error('failed'), status && { isAxiosError: true, response: { status } });
  };
const dal = [{ _id: 'dal' }];

test('what was last known stands in for an answer that doesn’t come, until one does', async () => {
  start(async () => dal);
  await pass(2_000);

  const failed = start(fails());
  await pass(100);
  expect([failed.shown(), failed.answered()]).toEqual([dal, undefined]);

  let answer: Answer = silent;
  const app = start(() => answer());
  await pass(1_900);
  expect(app.shown()).toBeUndefined();
  await pass(200);
  expect(app.shown()).toEqual(dal);
  answer = async () => [];
  void app.ask();
  await pass(10);
  expect([app.shown(), app.answered()]).toEqual([[], []]);
});

test('a device that reads it slowly leaves an answer alone that has come meanwhile', async () => {
  start(async () => dal);
  await pass(2_000);
  const app = start(() => pause(2_050).then(() => []));
  const read = app.storage.getItem;
  app.storage.getItem = (key) => pause(100).then(() => read(key));
  await pass(10_000);
  expect([app.shown(), app.answered()]).toEqual([[], []]);
});

test('nobody else sees it, and nothing of it stays after the sign-out', async () => {
  const app = start(async () => dal);
  await pass(2_000);
  for (const other of [start(fails(), 'ravi'), start(fails(403))]) {
    await pass(3_000);
    expect(other.shown()).toBeUndefined();
  }
  await app.clearServerData();
  expect([...texts().keys()].filter((key) => key.includes('last-known'))).toEqual([]);
});

test('on the next day it is out of date, unless it was read again then', async () => {
  const evening = start(async () => dal);
  await pass(2_000);
  jest.setSystemTime(new Date('2027-01-03T09:00:00+05:30'));
  const morning = start(fails());
  await pass(3_000);
  expect(morning.shown()).toBeUndefined();
  await evening.ask();
  await pass(6_000);
  const later = start(fails());
  await pass(3_000);
  expect(later.shown()).toEqual(dal);
});

test('a change is stored a second later, of many one every five seconds, and the last when the app leaves the front', async () => {
  const { client } = start(async () => [...dal, { _id: 'tea' }]);
  const change = (status: string) =>
    client.setQueryData(KEY, (known: object[] = []) => [{ _id: 'dal', status }, ...known.slice(1)]);
  await pass(MINUTE);
  const storedBefore = writes().length;
  await pass(MINUTE);
  expect(writes()).toHaveLength(storedBefore);
  change('ready');
  await pass(1_100);
  expect(writes().slice(storedBefore)).toEqual([[expect.stringMatching(/dal$/)]]);
  for (let second = 0; second < 20; second++) {
    change(`step ${second}`);
    await pass(1_000);
  }
  expect(writes().length - storedBefore).toBeLessThan(7);
  change('paid');
  sandbox.set('appState.current', 'background');
  await pass(10);
  expect([...texts().values()]).toContain('{"_id":"dal","status":"paid"}');
});

test('a device without room, or whose app ends meanwhile, has the former list, and no text is too long to be read', async () => {
  const long = Array.from({ length: 50 }, (_, n) => ({ _id: `o${n}`, notes: 'मसाला '.repeat(1_000) }));
  const app = start(async () => [...long, { _id: 'photo', picture: 'x'.repeat(3_000_000) }]);
  await pass(3_000);
  const sizes = [...texts().values()].map((text) => Buffer.byteLength(text));
  expect(Math.max(...sizes)).toBeLessThan(1_500_000);

  app.client.setQueryData(KEY, [...long.slice(1), { _id: 'new' }]);
  sandbox.fail('storage.multiSet', 'full');
  await pass(10_000);
  sandbox.fail('storage.multiSet', null);
  const next = start(fails());
  await pass(3_000);
  expect(next.shown()?.map(({ _id }) => _id)).toEqual([...long.map(({ _id }) => _id), 'photo']);
});

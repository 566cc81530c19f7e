import { sandbox } from '@/platform/sandbox';
import { launchApp, MINUTE, storeSession, tokenFor } from '@/testing/launchApp';
import type { SentRequest, Server } from '@/testing/transport';

const WEB_PAGE = { body: '<!doctype html><title>Welcome to our Wi-Fi</title>' };

let answer: ReturnType<Server>;
let log: SentRequest[];
let client: ReturnType<typeof launchApp>['apiClient'];
let internet: typeof import('./internet');
let isServerReached: () => Promise<boolean>;

beforeEach(async () => {
  jest.useFakeTimers();
  sandbox.reset();
  storeSession({ accessToken: tokenFor(15 * MINUTE), refreshToken: 'r', generation: 1 });
  answer = {};
  log = [];
  const app = launchApp(() => answer, log);
  client = app.apiClient;
  internet = require('./internet');
  ({ isServerReached } = require('./askServer') as typeof import('./askServer'));
  await app.session.hydrate();
});

const pass = (ms: number) => jest.advanceTimersByTimeAsync(ms);

async function ask(reply: typeof answer): Promise<boolean> {
  answer = reply;
  await client.get('/menu').catch(() => undefined);
  return internet.hasInternet();
}

test.each<[string, typeof answer]>([
  ['nothing', 'lost'],
  ['the page of a Wi-Fi that wants a sign-in', WEB_PAGE],
])('there is no internet where %s comes back again and again', async (_name, reply) => {
  expect([await ask(reply), await ask(reply)]).toEqual([true, true]);
  await pass(1_000);
  expect(await ask(reply)).toBe(false);
  expect(await ask({ status: 500 })).toBe(true);
  await pass(5_000);
  expect(await ask(reply)).toBe(true);
});

test.each([200, 403, 404, 500, 502])('a server that answers %i is reached', async (status) => {
  await ask('lost');
  await pass(1_000);
  expect([await ask({ status }), await ask('lost')]).toEqual([true, true]);
});

test('a request that gets lost among others says nothing', async () => {
  answer = 'silent';
  const slow = ['/reports/1', '/reports/2'].map((path, place) =>
    client.get(path, { timeout: 20_000 + 5_000 * place }).catch(() => undefined),
  );
  await pass(1_000);
  await ask({});
  await pass(30_000);
  await Promise.all(slow);
  expect(internet.hasInternet()).toBe(true);
});

test('the live line tells that the internet is gone, but not while requests are answered', async () => {
  internet.noteLine('up');
  await ask('lost');
  await pass(5_000);
  expect(await ask('lost')).toBe(true);

  internet.noteLine('broken');
  expect(internet.hasInternet()).toBe(true);
  await pass(1_500);
  internet.noteLine('broken');
  expect(internet.hasInternet()).toBe(false);
  internet.noteLine('up');
  expect(internet.hasInternet()).toBe(true);

  internet.noteLine('broken');
  await ask({ status: 503 });
  for (let attempt = 0; attempt < 20; attempt += 1) {
    await pass(5_000);
    internet.noteLine('broken');
  }
  expect(internet.hasInternet()).toBe(true);
});

test('the first answer after hours of sleep, or in another network, counts', async () => {
  await ask('lost');
  await pass(1_000);
  expect(await ask('lost')).toBe(false);
  answer = 'silent';
  const old = client.get('/menu').catch(() => undefined);
  await pass(0);
  jest.setSystemTime(Date.now() + 3 * 60 * MINUTE);
  expect(await ask({})).toBe(true);
  await pass(40_000);
  await old;
  expect(internet.hasInternet()).toBe(true);
});

test('where staff have waited in vain, nobody waits again until the server is heard', async () => {
  const { withPatience } = require('./patience') as typeof import('./patience');
  internet.noteLine('up');
  answer = 'silent';
  const wait = async () => {
    const begin = Date.now();
    const request = client.get('/menu', { timeout: 20_000 });
    const waiting = withPatience(request).then(
      () => 0,
      () => Date.now() - begin,
    );
    request.catch(() => undefined);
    await pass(5_000);
    return waiting;
  };
  expect([await wait(), internet.hasInternet(), await wait()]).toEqual([4_000, false, 500]);

  // What is kept and sent again gives up as soon, all else has its time.
  const times = [{}, { __skipOfflineQueue: true }].map(async (options) => {
    const begin = Date.now();
    await client.put('/menu/1', {}, options).catch(() => undefined);
    return Date.now() - begin;
  });
  await pass(30_000);
  expect(await Promise.all(times)).toEqual([4_000, 30_000]);

  expect(await ask({})).toBe(true);
  answer = 'silent';
  expect(await wait()).toBe(4_000);
});

test('who has to know now hears it within two seconds', async () => {
  const decide = async (ms: number) => {
    let said: boolean | undefined;
    void isServerReached().then((isReached) => {
      said = isReached;
    });
    await pass(ms);
    return said;
  };
  expect(await decide(0)).toBe(true);
  answer = { status: 500 };
  expect(await decide(0)).toBe(true);
  internet.noteLine('up');
  answer = 'silent';
  expect([await decide(1_900), await decide(2_000)]).toEqual([undefined, false]);

  // The line loses the first one.
  answer = 'lost';
  setTimeout(() => {
    answer = {};
  }, 100);
  expect(await decide(500)).toBe(true);

  log = [];
  sandbox.set('network.state', { isConnected: false });
  expect(await decide(0)).toBe(false);
});

import { type Sandbox, samplePeople, startSandbox } from '@sandbox/index';
import { sandbox as device } from '@/platform/sandbox';
import { launchApp, type TestApp } from '@/testing/launchApp';
import { overHttp } from '@/testing/overHttp';
import type { OrdersTabBundle } from './types';

let server: Sandbox;
let app: TestApp;

beforeAll(async () => {
  server = await startSandbox();
  device.reset();
  device.set('appInfo.apiUrl', server.url);
  app = launchApp(overHttp(`${server.url}/api`));
  await app.useAuthStore.getState().checkAuth();
  const { signIn, password } = samplePeople[0]!;
  await app.useAuthStore.getState().login(signIn, password);
});
afterAll(async () => {
  app.session.stopWatchdog();
  await server.close();
});

async function fetchTab() {
  const { fetchOrdersTabBundleData }: typeof import('./ordersTab') = require('./ordersTab');
  server.world.log.clear();
  return fetchOrdersTabBundleData(24);
}
const asked = () => server.world.log.list({}).map(({ path }) => path);

test('a server that doesn’t know the tab’s routes gives it the same lists', async () => {
  const sorted = await fetchTab();
  expect(asked()).toEqual(['/orders/list/tab']);
  expect(sorted.allOrders.length).toBeGreaterThan(3);

  server.world.options.ordersTabRoutes = false;
  const built = await fetchTab();
  expect(asked()).toEqual(['/orders/list/tab', '/orders/tab', '/orders/list']);
  expect(built).toEqual(sorted);
  server.world.options.ordersTabRoutes = true;
});

test('a server in trouble is not taken for an older one', async () => {
  await overHttp(`${server.url}/__sandbox`)({
    method: 'POST',
    path: '/faults',
    headers: { 'content-type': 'application/json' },
    body: { path: '/orders/list/tab', status: 500 },
    at: 0,
  });
  await expect(fetchTab()).rejects.toMatchObject({ response: { status: 500 } });
  expect(asked()).toEqual(['/orders/list/tab']);
});

test('a list tells that it lacks ended orders only when the server has held some back', () => {
  const { lacksEndedOrders }: typeof import('./ordersTab') = require('./ordersTab');
  const made = (count: number, hoursAgo: number) =>
    Array.from({ length: count }, () => ({
      createdAt: new Date(Date.now() - hoursAgo * 3_600_000).toISOString(),
    }));
  const lacks = (total: number, listed: { createdAt: string }[], hours?: number) =>
    lacksEndedOrders({ hoursAgo: 24, counts: { total } } as OrdersTabBundle, listed, hours);
  expect(lacks(235, made(223, 1))).toBe(true);
  // Unpaid ones of last week are listed too.
  expect(lacks(201, [...made(200, 1), ...made(30, 90)])).toBe(true);
  expect(lacks(223, made(223, 1))).toBe(false);
  // The first of the day have left the last 24 hours since the server counted.
  expect(lacks(150, [...made(140, 1), ...made(10, 25)])).toBe(false);
  // All of the last three hours are there.
  const evening = [...made(150, 1), ...made(50, 5)];
  expect([lacks(235, evening), lacks(235, evening, 3)]).toEqual([true, false]);
});

/*
 * Fetches the orders tab over HTTP from a sandbox server, with an app that has signed in to it.
 * The server's request log shows which routes were tried, which tells a fallback from an error
 * that is passed on. Both tests share one server, so an option switched off has to be switched on
 * again.
 */
import { type Sandbox, samplePeople, startSandbox } from '@sandbox/index';
import { sandbox as device } from '@/platform/sandbox';
import { launchApp, type TestApp } from '@/testing/launchApp';
import { overHttp } from '@/testing/overHttp';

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
  // Loaded on call: a static import would load the module before beforeAll has launched the app.
  const { fetchOrdersTabBundleData }: typeof import('./ordersTab') = require('./ordersTab');
  server.world.log.clear();
  return fetchOrdersTabBundleData(24);
}
const asked = () => server.world.log.list({}).map(({ path }) => path);

test('a server that doesn’t know the tab’s routes gives it the same lists', async () => {
  const sorted = await fetchTab();
  expect(asked()).toEqual(['/orders/list/tab']);
  // Without orders, two empty results would be equal as well and prove nothing.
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
  // A 500 doesn't count as a missing route, so it is thrown on before the next route is asked.
  expect(asked()).toEqual(['/orders/list/tab']);
});

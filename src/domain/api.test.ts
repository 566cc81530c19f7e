/*
 * Checks the requests that the app's API modules make: path, body, headers, time limit and what
 * happens offline. Each test launches an app with a stored session on a fake transport, which
 * notes what is sent in `log` and answers with the current value of `answer`. The session has to
 * be stored before `hydrate` reads it. Offline tests also look at the number of writes that wait
 * in the client's queue.
 */
import { sandbox } from '@/platform/sandbox';
import { launchApp, MINUTE, storeSession, type TestApp, tokenFor } from '@/testing/launchApp';
import type { SentRequest } from '@/testing/transport';
import type { CreateOrderPayload } from './orders/types';

let log: SentRequest[];
let app: TestApp;
let answer: 'silent' | object;

beforeEach(async () => {
  jest.useFakeTimers();
  sandbox.reset();
  log = [];
  answer = {};
  const user = { _id: 'a'.repeat(24), restaurant_id: 'b'.repeat(24) };
  storeSession({ accessToken: tokenFor(15 * MINUTE), refreshToken: 'r1', generation: 1, user });
  // `answer` is passed as a function, so a test can change it after the launch and the next
  // request gets the new value.
  app = launchApp(() => answer, log);
  await app.session.hydrate();
});
// Stops what the session keeps running, so that it doesn't reach into the next test.
afterEach(() => app.session.stopWatchdog());

const sale: CreateOrderPayload = {
  clientOrderId: 'sale-1',
  orderType: 'counter',
  items: [],
  paymentMethod: 'cash',
  paymentStatus: 'paid',
  skipStockDeduction: true,
};

// Each row gives a call, the path it should ask for and the body, undefined where none is sent.
// The menu rows show which option wins: without options `pos` is 1, a check of the ingredients
// turns it to 0, and an explicit `pos` of 1 beats that check. The order rows show that ids are
// trimmed and encoded, and that a blank reason or a refused addition is left out of the body.
test.each<[name: string, send: (app: TestApp) => Promise<unknown>, path: string, body: unknown]>([
  [
    'the menu, quick',
    ({ menuAPI }) => menuAPI.getMenuItems(),
    '/menu?page=1&limit=200&includeTotal=0&pos=1',
    undefined,
  ],
  [
    'the menu with its stock',
    ({ menuAPI }) => menuAPI.getMenuItems({ page: 2, ingredientCheck: '1' }),
    '/menu?page=2&limit=200&includeTotal=0&pos=0',
    undefined,
  ],
  [
    'the menu, quick although asked for its stock',
    ({ menuAPI }) => menuAPI.getMenuItems({ pos: '1', ingredientCheck: true }),
    '/menu?page=1&limit=200&includeTotal=0&pos=1',
    undefined,
  ],
  [
    'the day',
    ({ businessDayAPI }) => businessDayAPI.getCurrentDay(),
    '/business-day/current?ensure=true',
    undefined,
  ],
  [
    'the day as it is',
    ({ businessDayAPI }) => businessDayAPI.getCurrentDay({ ensure: false }),
    '/business-day/current',
    undefined,
  ],
  [
    'the day’s end with a note',
    ({ businessDayAPI }) => businessDayAPI.closeDay('Done'),
    '/business-day/close',
    { notes: 'Done', closedReason: 'END_OF_DAY' },
  ],
  [
    'an order by the device’s id',
    ({ orderAPI }) => orderAPI.resolveOrderByClientId(' a/b '),
    '/orders/client/a%2Fb',
    undefined,
  ],
  [
    'a refusal',
    ({ orderAPI }) => orderAPI.updateOrderStatus('1', 'cancelled', { qrRejectionReason: ' Closed ' }),
    '/orders/1/status',
    { status: 'cancelled', qrRejectionReason: 'Closed' },
  ],
  [
    'an acceptance without additions',
    ({ orderAPI }) =>
      orderAPI.updateOrderStatus('1', 'confirmed', { acceptGuestQrAddOns: false, qrRejectionReason: ' ' }),
    '/orders/1/status',
    { status: 'confirmed' },
  ],
])('asks for %s', async (_name, send, path, body) => {
  await send(app);
  // The list must match in length too, so a second request would fail the test.
  expect(log).toMatchObject([{ path }]);
  // A request without a body stops at the `&&` and gives undefined. Otherwise the body is compared
  // in the form it has after a trip through JSON.
  expect(log[0]?.body && JSON.parse(JSON.stringify(log[0].body))).toEqual(body);
});

test('an order write names its key in both headers, and payments and changes in their body too', async () => {
  const { orderAPI } = app;
  const intent = { idempotencyKey: 'key-1' };
  // A creation has no separate option for its key here: the headers take it from `clientOrderId`.
  await orderAPI.createOrder({ ...sale, clientOrderId: 'key-1' });
  await orderAPI.addItemsToOrder('1', [], intent);
  await orderAPI.markOrderAsPaid('1', 'cash', intent);
  await orderAPI.updateOrderStatus('1', 'ready', intent);
  await orderAPI.updatePreOrderStatus('1', 'COMPLETED', intent);
  for (const { headers } of log) {
    expect(headers).toMatchObject({ 'x-request-id': 'key-1', 'idempotency-key': 'key-1' });
  }
  // The order of this list is the order of the calls above, which are awaited one by one.
  expect(log.map(({ body }) => body)).toMatchObject([
    { clientOrderId: 'key-1' },
    { items: [] },
    { paymentMethod: 'cash', clientPaymentId: 'key-1' },
    { status: 'ready', idempotencyKey: 'key-1' },
    { preOrderStatus: 'COMPLETED' },
  ]);
});

test('a creation gives up after 20 s and never waits in the client’s queue', async () => {
  answer = 'silent';
  // The `catch` is attached at once, since the rejection comes while the clock is being moved. It
  // turns the error into the value that is checked below.
  const creation = app.orderAPI.createOrder(sale).catch((error) => error);
  // The asynchronous variant lets promises settle between timers; with the plain one the request
  // might not have started yet.
  await jest.advanceTimersByTimeAsync(20_000);
  expect(await creation).toMatchObject({ name: 'CanceledError', code: 'ERR_CANCELED' });

  sandbox.set('network.state', { isConnected: false });
  answer = {};
  // Resolves although the device counts as offline: the creation is sent anyway and not put aside.
  await app.orderAPI.createOrder(sale);
  expect(await app.getPendingMutationCount()).toBe(0);
});

test('without a network, payments wait on the device unless their caller keeps them; answers to guests fail', async () => {
  sandbox.set('network.state', { isConnected: false });
  const { orderAPI, tableAPI } = app;
  // The caller sees a rejection, yet this payment is the one write that the queue holds at the
  // end.
  await expect(orderAPI.markOrderAsPaid('1', 'cash')).rejects.toMatchObject({ code: 'ERR_OFFLINE' });
  await Promise.all([
    orderAPI.markOrderAsPaid('1', 'cash', { skipOfflineQueue: true }),
    orderAPI.addItemsToOrder('1', [], { skipOfflineQueue: true }),
    tableAPI.freeTable('1', { skipBill: true }, { skipOfflineQueue: true }),
    orderAPI.sendOrderMessage('1', 'Coming'),
    orderAPI.acceptOrderRequest('1', 'r1'),
    orderAPI.regenerateOnlineOrderingQr(),
  ]);
  // The six calls in `Promise.all` went straight to the transport. The first payment is not among
  // them, because it was queued and not sent.
  expect(log).toHaveLength(6);
  expect(await app.getPendingMutationCount()).toBe(1);
});

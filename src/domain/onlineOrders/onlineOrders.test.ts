import { QueryClient } from '@tanstack/react-query';
import type { AxiosRequestConfig } from 'axios';
import { useToastStore } from '@/domain/notifications/toastStore';
import type { PosOrder } from '@/domain/orders/types';
import { attachQueryClient } from '@/server/cache/queryClientSingleton';
import { apiClient, OfflineQueuedError } from '@/server/http';
import { isOnlyAdditionWaiting, nextActions, patchOrderAfterAction } from './actions';
import { answerCustomerRequest, changeOnlineOrder, changeOnlineOrders } from './changes';
import {
  areOpeningTimes,
  deliverySettingsBody,
  isAmountText,
  isPositionText,
  readDeliverySettings,
} from './deliverySettings';
import { isOnlineOrdersApiUnavailable } from './fallback';
import { onlineOrderKotTableLabel } from './kot';
import { cleanTokenPrefix, fetchTableCodes, readOnlineStore } from './store';
import { buildOnlineOrdersSummaryFromList } from './summary';

const client = new QueryClient({ defaultOptions: { queries: { gcTime: Number.POSITIVE_INFINITY } } });
attachQueryClient(client);
afterAll(() => client.clear());
// What a change sets off a moment later would come in the next test.
beforeAll(() => void jest.useFakeTimers());
afterEach(() => jest.clearAllTimers());
afterEach(() => jest.restoreAllMocks());

/** What the server says about single orders. */
const serverHas = (...orders: PosOrder[]) =>
  jest.spyOn(apiClient, 'get').mockImplementation(async (path) => ({
    data: { data: orders.find(({ _id }) => path === `/orders/${_id}`) },
  }));
const ordersOf = (...ids: string[]): PosOrder[] => ids.map((_id) => ({ _id, status: 'pending' }));

const refusal = (status: number, message = '') => ({ response: { status, data: { message } } });

describe('stages', () => {
  const guests: PosOrder = { _id: 'a', onlineOrder: true, orderType: 'delivery', items: [{ quantity: 1 }] };

  test('each order offers its next step, and becomes what the step makes of it', () => {
    let order: PosOrder = { ...guests, status: 'pending' };
    const offered: string[] = [];
    for (let [next, no] = nextActions(order); next; [next, no] = nextActions(order)) {
      offered.push(`${next.label}, or ${no?.label}`);
      order = patchOrderAfterAction(order, next.action);
    }
    expect(offered).toEqual(['Accept, or Reject', 'Start Cooking, or Reject', 'Packed, or Reject']);
    const atTable = { ...guests, table: { tableNumber: '4' }, status: 'confirmed' };
    expect(nextActions(atTable).map(({ label }) => label)).toEqual(['Start Cooking']);
    expect(order).toMatchObject({ status: 'completed', fulfillmentStage: 'packed' });
    // A completed order has no bill left to pay.
    expect(patchOrderAfterAction(atTable, 'packed').status).toBe('served');
    expect(patchOrderAfterAction({ ...atTable, paymentStatus: 'paid' }, 'packed').status).toBe('completed');
  });

  test('an answer about added dishes leaves the order itself alone', () => {
    const order: PosOrder = {
      _id: 'a',
      customerTableQrOrder: true,
      guestQrAddOnPending: true,
      status: 'preparing',
      fulfillmentStage: 'cooking',
      items: [{ name: 'Tea' }, { name: 'Cake', awaitingGuestQrAddonAccept: true }],
    };
    expect(isOnlyAdditionWaiting(order)).toBe(true);
    expect(patchOrderAfterAction(order, 'reject')).toMatchObject({
      status: 'preparing',
      items: [{ name: 'Tea' }],
    });
    expect(patchOrderAfterAction(order, 'accept').items).toEqual([{ name: 'Tea' }, { name: 'Cake' }]);
  });
});

describe('a server without routes for online orders', () => {
  test.each([
    [refusal(404), true],
    [refusal(500, 'Route NOT found: Online-Orders'), true],
    [refusal(500, 'Not found'), false],
    [new Error('Network Error'), false],
  ])('%j: %p', (error, isMissing) => {
    expect(isOnlineOrdersApiUnavailable(error)).toBe(isMissing);
  });

  test('steps go through the order’s status, under the same key', async () => {
    jest.spyOn(apiClient, 'post').mockRejectedValue(refusal(404));
    const put = jest.spyOn(apiClient, 'put').mockResolvedValue({ data: {} });
    const order = { _id: 'a', status: 'pending', onlineOrder: true };
    serverHas(order);
    await changeOnlineOrder(order, 'reject', 'k1');
    const [path, body, config] = put.mock.calls[0] as [string, object, AxiosRequestConfig];
    expect(path).toBe('/orders/a/status');
    expect(body).toMatchObject({
      status: 'cancelled',
      idempotencyKey: 'k1',
      qrRejectionReason: 'STAFF_REJECTED',
    });
    expect(config.__skipOfflineQueue).toBe(true);
  });

  test('one failure among many is told, and keeps none of the others back', async () => {
    jest.spyOn(apiClient, 'post').mockRejectedValue(refusal(404));
    jest.spyOn(apiClient, 'put').mockImplementation(async (path) => {
      if (path.includes('/b/')) throw refusal(409);
      return { data: {} };
    });
    expect(await changeOnlineOrders(ordersOf('a', 'b', 'c'), 'packed', 'k')).toEqual({
      failedIds: ['b'],
      isQueued: false,
    });
  });
});

test('a refused step has the lists fetched anew: another device was faster', async () => {
  const list = ['online-orders', 'list'];
  jest.spyOn(apiClient, 'post').mockRejectedValue(refusal(409));
  const order = { _id: 'a', status: 'pending' };
  serverHas(order);
  const steps = [
    () => changeOnlineOrder(order, 'accept', 'k1'),
    () => changeOnlineOrders([order], 'reject', 'k2'),
    () => answerCustomerRequest(order, 'r1', 'accept'),
  ];
  for (const step of steps) {
    client.setQueryData(list, { rows: [], total: 0 });
    await expect(step()).rejects.toEqual(refusal(409));
    expect(client.getQueryState(list)?.isInvalidated).toBe(true);
  }
});

test('staff hear that the kitchen doesn’t know yet of what they accept without a network', async () => {
  const order = { _id: 'a', status: 'pending', onlineOrder: true };
  serverHas(order);
  jest.spyOn(apiClient, 'post').mockRejectedValue(new OfflineQueuedError());
  const told = () => useToastStore.getState().queue.map(({ title }) => title);
  await expect(changeOnlineOrder(order, 'start-cooking', 'k1')).rejects.toThrow();
  expect(told()).not.toContain('The kitchen doesn’t know yet');
  await expect(changeOnlineOrder(order, 'accept', 'k2')).rejects.toThrow();
  expect(told()).toContain('The kitchen doesn’t know yet');
});

test('what another device has changed meanwhile is neither rejected nor packed', async () => {
  const post = jest.spyOn(apiClient, 'post').mockResolvedValue({ data: {} });
  const [waiting, accepted, extended] = ordersOf('waiting', 'accepted', 'extended') as [
    PosOrder,
    PosOrder,
    PosOrder,
  ];
  const addition = { customerTableQrOrder: true, guestQrAddOnPending: true };
  serverHas({ ...waiting, isPaid: true });
  await expect(changeOnlineOrder(waiting, 'reject', 'k0')).rejects.toThrow(/look at it again/);
  serverHas(waiting, { ...accepted, status: 'confirmed' }, { ...extended, ...addition, status: 'confirmed' });
  for (const order of [accepted, extended]) {
    await expect(changeOnlineOrder(order, 'reject', 'k1')).rejects.toThrow(/look at it again/);
  }
  expect(post).not.toHaveBeenCalled();
  const cooking = { ...accepted, fulfillmentStage: 'cooking', items: [{}] };
  serverHas(waiting, { ...cooking, items: [{}, {}] });
  await expect(changeOnlineOrder(cooking, 'packed', 'k3')).rejects.toThrow(/look at it again/);
  expect(post).not.toHaveBeenCalled();
  const { failedIds } = await changeOnlineOrders([waiting, accepted], 'reject', 'k2');
  expect(failedIds).toEqual(['accepted']);
  expect(post.mock.calls.map(([, body]) => body)).toEqual([{ orderIds: ['waiting'], action: 'reject' }]);
});

test('what the cook has called ready a moment ago is packed all the same', async () => {
  const post = jest.spyOn(apiClient, 'post').mockResolvedValue({ data: {} });
  const cooking = { _id: 'a', status: 'preparing', fulfillmentStage: 'cooking', items: [{}] };
  serverHas({ ...cooking, status: 'ready', fulfillmentStage: 'packed' });
  await changeOnlineOrder(cooking, 'packed', 'k');
  expect(post.mock.calls.map(([path]) => path)).toEqual(['/online-orders/a/packed']);
});

test('a rejection of which only the reply got lost is told as done, and counts once', async () => {
  const lost = Object.assign(new Error('Network Error'), { code: 'ERR_NETWORK' });
  const post = jest.spyOn(apiClient, 'post').mockRejectedValueOnce(lost).mockResolvedValue({ data: {} });
  const order = { _id: 'a', status: 'pending' };
  serverHas(order);
  await changeOnlineOrder(order, 'reject', 'k');
  const [first, second, ...others] = post.mock.calls;
  expect([second, others]).toEqual([first, []]);
});

test('many orders go out 50 at a time, and what wasn’t changed is told', async () => {
  const ids = Array.from({ length: 120 }, (_, n) => `o${n}`);
  const post = jest
    .spyOn(apiClient, 'post')
    .mockResolvedValueOnce({ data: { data: { results: [{ id: 'o7', success: false }] } } })
    .mockRejectedValueOnce(refusal(500));
  const { failedIds } = await changeOnlineOrders(ordersOf(...ids), 'accept', 'k');
  expect(post.mock.calls.map(([, body]) => (body as { orderIds: string[] }).orderIds.length)).toEqual([
    50, 50,
  ]);
  expect(failedIds).toEqual(['o7', ...ids.slice(50)]);
  post.mockRejectedValueOnce(refusal(500));
  await expect(changeOnlineOrders(ordersOf(...ids), 'accept', 'k')).rejects.toEqual(refusal(500));
});

test('figures counted on the device: yesterday’s late order is in the window, not in today', () => {
  jest.setSystemTime(new Date(2027, 0, 2, 9));
  const order = { onlineOrder: true, status: 'confirmed' };
  const summary = buildOnlineOrdersSummaryFromList([
    { ...order, _id: 'a', createdAt: new Date(2027, 0, 1, 23, 59).toISOString(), totalAmount: 900 },
    { ...order, _id: 'b', createdAt: new Date(2027, 0, 2, 8).toISOString(), totalAmount: 100.5 },
    { ...order, _id: 'c', createdAt: new Date(2027, 0, 2, 8).toISOString(), totalAmount: 200 },
    { ...order, _id: 'd', status: 'cancelled' },
  ]);
  expect(summary.counts).toEqual({ total: 4, new: 3, cooking: 0, packed: 0, cancelled: 1 });
  expect(summary.today).toEqual({ orders: 2, revenue: 301, averageTicket: 150 });
});

test.each<[PosOrder, string]>([
  [{ orderType: 'takeaway', tokenNumber: 'A7' }, 'Takeaway'],
  [{ orderType: 'delivery', table: { tableNumber: 5 }, tokenNumber: '#8' }, 'Table 5'],
  [{ customerTableQrOrder: true, id: 'abcdefgh' }, 'Table QR'],
  [{ globalQrOrder: true, customerName: 'Abcdefghijklmnopqrst', tokenNumber: 7 }, 'Abcdefghijklmnop · #7'],
  [{ globalQrOrder: true, tokenNumber: 7 }, 'Pickup #7'],
  [{ globalQrOrder: true }, 'Store QR'],
  [{ orderType: 'dine-in' }, 'Online'],
])('the ticket of %j is for %s', (order, place) => {
  expect(onlineOrderKotTableLabel(order)).toBe(place);
});

test('delivery settings: the usual where the server is silent, and no amount that can’t be', () => {
  const form = readDeliverySettings({
    latitude: 18.5,
    onlineOrdering: {
      serviceablePincodes: [1, 2],
      businessHours: { monday: { open: '08:00', closed: 'yes' } },
    },
  });
  expect(form).toMatchObject({
    isOpen: true,
    enableDelivery: false,
    latitude: '18.500000',
    serviceablePincodes: '1, 2',
  });
  expect(form.businessHours.monday).toEqual({ open: '08:00', close: '22:00', closed: false });
  expect(form.businessHours.saturday.close).toBe('23:00');
  expect(isPositionText(form)).toBe(false);

  const typed = {
    ...form,
    deliveryRadiusKm: '0',
    preparationTimeMinutes: '',
    minOrderAmount: ' 99.5 ',
    latitude: '',
  };
  expect(['0', '', ' 99.5 '].every(isAmountText)).toBe(true);
  const { monday } = form.businessHours;
  const businessHours = { ...form.businessHours, monday: { ...monday, closed: true } };
  // What a colleague sets meanwhile stays.
  expect(deliverySettingsBody({ ...typed, busyMode: true, businessHours }, form)).toEqual({
    onlineOrdering: {
      busyMode: true,
      deliveryRadiusKm: 5,
      preparationTimeMinutes: 30,
      minOrderAmount: 99.5,
      businessHours: { monday: { ...monday, closed: true } },
    },
  });
  expect(['-5', '12 km', '1,5', 'x'].filter(isAmountText)).toEqual([]);
});

test('opening times are times of the day, or what the server has sent', () => {
  const found = { open: '09:00', close: '24:00', closed: false };
  const isRight = (close: string) => areOpeningTimes({ ...found, close }, found);
  expect(['22:00', '9:30', '00:00', '24:00'].filter((close) => !isRight(close))).toEqual([]);
  expect(['9 pm', '22', '25:00', '22:60', '22:00 h', ''].filter(isRight)).toEqual([]);
});

test('the restaurant’s page: links from what the server sends, settings from what it says', () => {
  const bare = readOnlineStore({ store: { slug: ' My-Shop ', settings: { enableDineIn: false } } }, 'r1');
  expect(bare.storeLink).toMatch(/\/store\/my-shop$/);
  expect(bare.counterLink).toMatch(/\/qr\/global\/r1$/);
  expect(bare.settings).toMatchObject({
    enableDineIn: false,
    enableTakeaway: true,
    allowDineInWithoutTable: false,
    pickupTokenPrefix: 'A',
  });
  expect(readOnlineStore({}, '')).toMatchObject({
    storeLink: '',
    storeQrImage: '',
    restaurantName: 'Restaurant',
  });
  expect(cleanTokenPrefix('b-1cd')).toBe('B1C');
});

test('table codes are read page by page, 20 pages at most', async () => {
  let page = 0;
  jest.spyOn(apiClient, 'get').mockImplementation(async () => {
    page += 1;
    const rows = [{ _id: `t${page}`, tableNumber: '' }, {}, { _id: 'out of use', isActive: false }];
    return { data: { data: rows, pagination: { pages: 25 } } };
  });
  const codes = await fetchTableCodes();
  expect(codes.map(({ tableNumber }) => tableNumber)).toEqual(
    Array.from({ length: 20 }, (_, n) => `t${n + 1}`),
  );
});

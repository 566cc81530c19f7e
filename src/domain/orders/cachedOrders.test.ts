import { QueryClient } from '@tanstack/react-query';
import { attachQueryClient } from '@/server/cache/queryClientSingleton';
import {
  countOnlineOrdersNewFromQueryCache,
  getMergedOrdersFromQueryCache,
  listGuestQrPendingInQueryCache,
} from './cachedOrderCounts';
import { type OrdersTabData, patchCachedOrder, putCachedOrder } from './cachedOrders';
import { orderKeys } from './keys';
import { buildOrdersTabBundleFromList } from './rules/tabs';
import type { PosOrder } from './types';

const client = new QueryClient({ defaultOptions: { queries: { gcTime: Number.POSITIVE_INFINITY } } });

const LISTS = {
  all: orderKeys.list({}),
  filtered: orderKeys.list({ status: 'ready' }),
  t1: orderKeys.table('t1', 'd1', null),
  preOrders: ['orders', 'preorders', 168],
  guests: ['orders', 'guest-qr', null, null],
};
const TAB = orderKeys.tab(24);
const ONLINE = ['online-orders', 'list', 24, 'takeaway', '', ''];

const at = (minute: number) => `2025-03-05T08:${String(minute).padStart(2, '0')}:00.000Z`;
const dineIn: PosOrder = {
  _id: 'dine',
  orderType: 'dine-in',
  tableId: 't1',
  createdBy: 'u1',
  status: 'confirmed',
  updatedAt: at(10),
};
const guest: PosOrder = { _id: 'guest', customerTableQrOrder: true, status: 'pending', updatedAt: at(10) };

const tabData = (orders: PosOrder[]): OrdersTabData => ({
  bundle: buildOrdersTabBundleFromList(orders, 24),
  allOrders: orders,
});
const idsIn = (key: readonly unknown[]) => client.getQueryData<PosOrder[]>(key)?.map(({ _id }) => _id) ?? [];
const snapshot = () => client.getQueriesData({ queryKey: [] }).map(([, data]) => data);

beforeEach(() => {
  attachQueryClient(client);
  client.clear();
  for (const key of Object.values(LISTS)) client.setQueryData(key, [{ ...dineIn }]);
  client.setQueryData(TAB, tabData([{ ...dineIn }, { ...guest }]));
  client.setQueryData(ONLINE, { rows: [], total: 7 });
  client.setQueryData(orderKeys.summary('d1', null), { totalOrders: 1 });
});
afterAll(() => client.clear());

test('a patch reaches every list, leaves the rest as it is, and can be taken back', () => {
  const before = snapshot();
  const tab = client.getQueryData<OrdersTabData>(TAB);
  const undo = patchCachedOrder('dine', (order) => ({ ...order, status: 'ready' }));

  for (const key of Object.values(LISTS)) {
    expect(client.getQueryData<PosOrder[]>(key)).toEqual([{ ...dineIn, status: 'ready' }]);
  }
  const patched = client.getQueryData<OrdersTabData>(TAB);
  expect(patched?.bundle.categories['dine-in'].data[0]?.status).toBe('ready');
  expect(patched?.allOrders[0]?.status).toBe('ready');
  expect(patched?.allOrders[1]).toBe(tab?.allOrders[1]);
  expect(patched?.bundle.categories.qr).toBe(tab?.bundle.categories.qr);

  // An order that comes meanwhile outlives the way back.
  putCachedOrder({ ...guest, _id: 'late', orderType: 'takeaway' });
  undo();
  expect(idsIn(LISTS.all)).toEqual(['late', 'dine']);
  client.setQueryData<PosOrder[]>(LISTS.all, (rows) => rows?.slice(1));
  expect(client.getQueryData(LISTS.all)).toEqual(before[0]);
  expect(client.getQueryData<OrdersTabData>(TAB)?.allOrders.at(-2)).toEqual(dineIn);
});

test('a change that changes nothing keeps every object, and no change makes old data look fresh', async () => {
  await client.invalidateQueries({ queryKey: LISTS.all });
  const { dataUpdatedAt } = client.getQueryState(LISTS.t1) ?? {};
  const before = snapshot();
  patchCachedOrder('dine', (order) => ({ ...order, status: 'confirmed' }));
  patchCachedOrder('unknown', () => ({}));
  patchCachedOrder('', () => ({}));
  putCachedOrder({ ...dineIn });
  snapshot().forEach((data, place) => {
    expect(data).toBe(before[place]);
  });

  patchCachedOrder('dine', (order) => ({ ...order, totalAmount: 90 }));
  expect(client.getQueryState(LISTS.all)?.isInvalidated).toBe(true);
  expect(client.getQueryState(LISTS.t1)?.dataUpdatedAt).toBe(dataUpdatedAt);
});

test('a new order goes to the head of the lists that it belongs to', () => {
  putCachedOrder({ _id: 'parcel', orderType: 'takeaway', createdBy: 'u1' });
  putCachedOrder({ _id: 'ahead', orderType: 'pre-order', createdBy: 'u1' });
  putCachedOrder({ _id: 'store', orderType: 'takeaway', onlineOrder: true });
  putCachedOrder({ ...dineIn, _id: 'second' });
  expect(idsIn(LISTS.all)).toEqual(['second', 'store', 'ahead', 'parcel', 'dine']);
  expect(idsIn(LISTS.t1)).toEqual(['second', 'dine']);
  expect(idsIn(LISTS.preOrders)).toEqual(['ahead', 'dine']);
  expect(idsIn(LISTS.guests)).toEqual(['store', 'dine']);
  expect(idsIn(LISTS.filtered)).toEqual(['dine']);
  expect(client.getQueryData(ONLINE)).toMatchObject({ rows: [{ _id: 'store' }], total: 8 });
  expect(client.getQueryData<OrdersTabData>(TAB)?.bundle).toMatchObject({
    counts: { 'dine-in': 2, counter: 2, qr: 2, total: 6 },
    categories: { counter: { count: 2, data: [{ _id: 'ahead' }, { _id: 'parcel' }] } },
  });
});

test('a known order is replaced in its place, but never by an older copy', () => {
  putCachedOrder({ _id: 'parcel', orderType: 'takeaway' });
  putCachedOrder({ ...dineIn, status: 'served', updatedAt: at(12) });
  putCachedOrder({ ...dineIn, status: 'preparing', updatedAt: at(11) });
  expect(client.getQueryData<PosOrder[]>(LISTS.all)).toMatchObject([{ _id: 'parcel' }, { status: 'served' }]);
});

test('guests’ orders that wait are counted once, in the tab’s record too, and by their newest copy', () => {
  expect(listGuestQrPendingInQueryCache(client)).toHaveLength(1);
  const accepted = { ...guest, _id: 'accepted', status: 'confirmed', updatedAt: at(20) };
  client.setQueryData(LISTS.guests, [guest, { ...guest, _id: 'other' }, accepted]);
  client.setQueryData(LISTS.all, [{ ...accepted, status: 'pending', updatedAt: at(19) }]);
  client.setQueryData(LISTS.t1, [{ ...guest, _id: 'only at its table' }]);
  expect(listGuestQrPendingInQueryCache(client)).toHaveLength(2);

  const merged = getMergedOrdersFromQueryCache(client);
  expect(merged.find(({ _id }) => _id === 'accepted')?.status).toBe('confirmed');
  expect(new Set(merged.map(({ _id }) => _id)).size).toBe(merged.length);
  expect([listGuestQrPendingInQueryCache(null), getMergedOrdersFromQueryCache(null)]).toEqual([[], []]);
});

test('new online orders are those that the server last told of', () => {
  client.setQueryData(['online-orders', 'summary', 6], { counts: { new: 0 } });
  client.setQueryData(['online-orders', 'summary', 24], { counts: { new: 4.7 } });
  expect(countOnlineOrdersNewFromQueryCache(client)).toBe(4);
  client.setQueryData(['online-orders', 'summary', 6], { counts: { new: 1500 } });
  expect(countOnlineOrdersNewFromQueryCache(client)).toBe(999);
});

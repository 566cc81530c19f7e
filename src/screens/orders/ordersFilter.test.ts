/*
 * Checks which orders pass each status, source and search filter and in what order, and that the
 * numbers on the chips fit those lists. One fixed set of seven orders feeds the table of filters
 * and the counts. The last test makes its own delivery, as an unread message keeps an ended order
 * active only while the order is recent.
 */
import type { PosOrder } from '@/domain/orders/types';
import { countBySource, countByStatus, filterOrders, type OrdersFilter } from './ordersFilter';

/**
 * The minutes decide the expected order, newest first: parcel 5, guest 4, ahead 3, store 2, table
 * 1. The two orders without a time come last.
 */
const at = (minute: number) => new Date(Date.UTC(2027, 0, 1, 8, minute)).toISOString();

const orders: PosOrder[] = [
  { _id: 'table', orderType: 'dine-in', status: 'confirmed', createdBy: 'u', createdAt: at(1) },
  {
    _id: 'parcel',
    orderType: 'takeaway',
    status: 'confirmed',
    isPaid: true,
    createdBy: 'u',
    createdAt: at(5),
  },
  { _id: 'ahead', orderType: 'pre-order', status: 'confirmed', createdBy: 'u', createdAt: at(3) },
  { _id: 'guest', orderType: 'dine-in', customerTableQrOrder: true, status: 'pending', createdAt: at(4) },
  { _id: 'store', orderType: 'takeaway', globalQrOrder: true, status: 'pending', createdAt: at(2) },
  { _id: 'paid guest', orderType: 'dine-in', customerTableQrOrder: true, status: 'completed', isPaid: true },
  { _id: 'refused', orderType: 'dine-in', status: 'cancelled', createdBy: 'u', customerName: 'Asha' },
];

const all: OrdersFilter = { status: 'all', source: 'all', search: '' };

test.each<[Partial<OrdersFilter>, ids: string[]]>([
  [{}, ['parcel', 'guest', 'ahead', 'store', 'table', 'paid guest', 'refused']],
  [{ status: 'active' }, ['guest', 'ahead', 'store', 'table']],
  [{ status: 'completed' }, ['parcel', 'paid guest', 'refused']],
  [{ source: 'dine-in' }, ['table', 'refused']],
  [{ source: 'counter' }, ['parcel', 'store']],
  [{ source: 'pre-order' }, ['ahead']],
  [{ source: 'qr' }, ['guest', 'store', 'paid guest']],
  [{ search: ' asha ', status: 'completed' }, ['refused']],
])('%j shows %j', (filter, ids) => {
  // A case names only the fields it changes; the others stay at "all" or an empty search.
  expect(filterOrders(orders, { ...all, ...filter }).map(({ _id }) => _id)).toEqual(ids);
});

test('the chips count what they lead to, a guest at the counter once', () => {
  // "store" shows under the filter "counter" but counts under "qr" alone, so the four numbers add
  // up to the seven orders: 2 + 1 + 1 + 3.
  expect(countBySource(orders)).toEqual({ 'dine-in': 2, counter: 1, 'pre-order': 1, qr: 3 });
  expect(countByStatus(orders, 'all')).toEqual({ active: 4, ready: 0, completed: 3, all: 7 });
  expect(countByStatus(orders, 'qr')).toEqual({ active: 2, ready: 0, completed: 1, all: 3 });
});

test('a delivery stays active while its guest asks where it is, for the day', () => {
  const delivery: PosOrder = {
    _id: 'd',
    orderType: 'delivery',
    globalQrOrder: true,
    status: 'completed',
    isPaid: true,
    createdAt: new Date().toISOString(),
  };
  const active = { ...all, status: 'active' } as const;
  const isShown = (order: PosOrder, unread = {}) => filterOrders([order], active, unread).length === 1;
  expect(isShown(delivery)).toBe(false);
  expect(isShown(delivery, { d: 1 })).toBe(true);
  expect(countByStatus([delivery], 'all', { d: 1 }).active).toBe(1);
  // The same unread message no longer helps an order made long ago.
  expect(isShown({ ...delivery, createdAt: '2026-01-01T08:00:00Z' }, { d: 1 })).toBe(false);
  expect(isShown({ ...delivery, orderType: 'takeaway' }, { d: 1 })).toBe(false);
});

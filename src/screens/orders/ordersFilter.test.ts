import type { PosOrder } from '@/domain/orders/types';
import { learnServerTime } from '@/server/session/jwt';
import {
  countBySource,
  countByStatus,
  filterOrders,
  type OrdersFilter,
  ordersOfLastHours,
} from './ordersFilter';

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
  expect(filterOrders(orders, { ...all, ...filter }).map(({ _id }) => _id)).toEqual(ids);
});

test('the chips count what they lead to, a guest at the counter once', () => {
  expect(countBySource(orders)).toEqual({ 'dine-in': 2, counter: 1, 'pre-order': 1, qr: 3 });
  expect(countByStatus(orders, 'all')).toEqual({ active: 4, ready: 0, completed: 3, all: 7 });
  expect(countByStatus(orders, 'qr')).toEqual({ active: 2, ready: 0, completed: 1, all: 3 });
});

test('the last hours are those of the server, also on a tablet that is dated a day ahead', () => {
  const yesterday = Date.now() - 24 * 3_600_000;
  const order = { _id: 'new', createdAt: new Date(yesterday - 60_000).toISOString() };
  expect(ordersOfLastHours([order], 3)).toEqual([]);
  const claims = btoa(JSON.stringify({ iat: Math.round(yesterday / 1000) }));
  learnServerTime(`header.${claims}.signature`);
  expect(ordersOfLastHours([order], 3)).toEqual([order]);
});

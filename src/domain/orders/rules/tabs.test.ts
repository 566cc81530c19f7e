import type { PosOrder } from '@/domain/orders/types';
import { getStatusBadge } from './statusLabels';
import {
  buildOrdersTabBundleFromList,
  countOpenKitchenOrders,
  filterOrdersByPrimaryTab,
  mergeTabBundleOrders,
} from './tabs';

test.each<[PosOrder, tab: string, badge: string]>([
  [{ orderType: 'dine-in', status: 'ready' }, 'active', 'Ready'],
  [{ orderType: 'dine-in', status: 'ready', isPaid: true }, 'completed', 'Paid'],
  [{ orderType: 'dine-in', status: 'preparing', isPaid: true }, 'active', 'Paid'],
  [{ orderType: 'dine-in', status: 'completed', isPaid: true }, 'completed', 'Paid'],
  [{ orderType: 'dine-in', status: 'cancelled' }, 'completed', 'Cancelled'],
  [{ orderType: 'dine-in', status: 'canceled' }, 'active', 'New'],
  [{ orderType: 'takeaway', isPaid: true }, 'completed', 'Paid'],
  [{ orderType: 'counter', status: 'assigned' }, 'active', 'In progress'],
  [{ orderType: 'counter', status: 'served' }, 'active ready', 'Ready'],
  [{ orderType: 'takeaway', status: 'completed' }, 'active', 'New'],
  [{ orderType: 'delivery', status: 'ready' }, 'active ready', 'Ready'],
  [{ _id: 'paid', onlineOrder: true, status: 'pending', isPaid: true }, 'active', 'Paid'],
  [{ orderType: 'delivery', status: 'ready', tableId: 't1' }, 'active', 'Ready'],
])('%j is in the tabs %p', (order, expected, badge) => {
  const tabs = ['active', 'ready', 'completed'].filter((tab) => filterOrdersByPrimaryTab([order], tab)[0]);
  expect(tabs).toEqual(expected.split(' '));
  expect(getStatusBadge(order).label).toBe(badge);
});

test('a plain list becomes the three tabs, and these one list again', () => {
  const dineIn = { _id: '1', orderType: 'dine-in' };
  const counter = { _id: '2', orderType: 'counter', status: 'canceled' };
  const guest = { _id: '3', customerTableQrOrder: true, status: 'pending' };
  const refused = { _id: '4', orderType: 'dine-in', status: 'cancelled' };
  const paidGuest = { _id: '5', customerTableQrOrder: true, isPaid: true };
  const all = [guest, refused, paidGuest, counter, dineIn];
  const bundle = buildOrdersTabBundleFromList(all, 6);
  expect(bundle).toMatchObject({ hoursAgo: 6, counts: { 'dine-in': 2, counter: 1, qr: 2, total: 5 } });
  expect(mergeTabBundleOrders(bundle)).toEqual([refused, dineIn, counter, guest, paidGuest]);

  bundle.categories.qr.data.push({ ...dineIn, status: 'ready' });
  expect(mergeTabBundleOrders(bundle)[1]).toBe(dineIn);
  expect(mergeTabBundleOrders(bundle)).toHaveLength(5);
  expect(countOpenKitchenOrders(all)).toBe(3);
});

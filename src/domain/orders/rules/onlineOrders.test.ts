import type { PosOrder } from '@/domain/orders/types';
import {
  filterOnlineCustomerOrders,
  getOnlineOrderStage,
  type OnlineOrderFilter,
  type OnlineOrderStage,
} from './onlineOrders';
import { orderMatchesSearch, orderWithinHoursAgo, sortOrders } from './search';

test.each<[PosOrder, OnlineOrderStage]>([
  [{ status: 'ready', fulfillmentStage: 'cooking' }, 'packed'],
  [{ status: 'confirmed', fulfillmentStage: 'Picked_Up' }, 'packed'],
  [{ status: 'preparing', fulfillmentStage: 'cooking' }, 'cooking'],
  [{ status: 'preparing' }, 'new'],
  [{ status: 'cancelled', fulfillmentStage: 'packed' }, 'cancelled'],
  [{}, 'pending'],
  [{ status: '', items: [{ quantity: 1 }] }, 'new'],
  [{ _id: 'o1', status: '' }, 'pending'],
])('%j is at the stage %p', (order, stage) => {
  expect(getOnlineOrderStage(order)).toBe(stage);
});

const minutesAgo = (minutes: number) => new Date(Date.now() - minutes * 60_000).toISOString();

test('the online list: guests only, by window, channel, stage and search, newest first', () => {
  const online = { onlineOrder: true, items: [{ menuItem: { name: 'Masala Dosa' } }] };
  const orders: PosOrder[] = [
    { ...online, _id: 'old', createdAt: minutesAgo(90), orderType: 'delivery', status: 'preparing' },
    { ...online, _id: 'new', createdAt: minutesAgo(5), orderType: 'takeaway', status: 'pending' },
    { ...online, _id: 'gone', createdAt: minutesAgo(200), orderType: 'takeaway', status: 'pending' },
    { _id: 'staff', createdAt: minutesAgo(1), orderType: 'dine-in', createdBy: 'u1' },
  ];
  const idsOf = (filter?: OnlineOrderFilter) =>
    filterOnlineCustomerOrders(orders, filter).map(({ _id }) => _id);
  expect(idsOf()).toEqual(['new', 'old', 'gone']);
  expect(idsOf({ hoursAgo: 2, channel: 'all', status: 'new' })).toEqual(['new', 'old']);
  expect(idsOf({ channel: 'Delivery' })).toEqual(['old']);
  expect(idsOf({ status: 'pending', search: ' dosa' })).toEqual(['new', 'gone']);
});

test('searching, sorting and the hours window', () => {
  const order: PosOrder = {
    orderNumber: 1043,
    tokenNumber: 'A005',
    table: { tableNumber: 'G2' },
    customerName: 'Asha',
    customerPhone: '+91 98450-12377',
  };
  const finds = (text: string) => orderMatchesSearch(order, text);
  const found = ['104', '#1043', '#a005', 'g2', 'ASHA', ' ', '98450 12', '012377'];
  expect(found.filter((text) => !finds(text))).toEqual([]);
  expect(['dosa', '77', '9845 dosa'].filter(finds)).toEqual([]);

  const [small, big, undated] = [
    { createdAt: minutesAgo(10), totalAmount: 10 },
    { createdAt: minutesAgo(50), totalAmount: 90 },
    { createdAt: 'soon' },
  ];
  expect(sortOrders([undated, small, big])).toEqual([small, big, undated]);
  expect(sortOrders([small, undated, big], 'oldest')).toEqual([undated, big, small]);
  expect(sortOrders([small, big, undated], 'amount-desc')).toEqual([big, small, undated]);

  const within = [big, { createdAt: minutesAgo(70) }, undated, {}].map((one) => orderWithinHoursAgo(one, 0));
  expect(within).toEqual([true, false, true, true]);
});

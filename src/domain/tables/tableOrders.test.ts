import type { PosOrder } from '@/domain/orders/types';
import {
  countOpenGuestQrOrdersForTable,
  countOpenTableOrdersForTable,
  enrichCurrentOrderFromOrdersList,
  listOpenTableOrdersForTable,
} from './tableOrders';

const dineIn: PosOrder = {
  _id: 'a',
  tableId: 't1',
  orderType: 'dine-in',
  createdBy: 'u1',
  createdAt: '2025-03-05T08:00:00Z',
};
const guest: PosOrder = {
  _id: 'b',
  table: { _id: 't1' },
  customerTableQrOrder: true,
  status: 'pending',
  createdAt: '2025-03-05T09:00:00Z',
};
const orders: PosOrder[] = [
  dineIn,
  guest,
  { ...dineIn, _id: 'paid', isPaid: true },
  { ...dineIn, _id: 'done', status: 'completed' },
  { ...dineIn, _id: 'called off', status: 'cancelled' },
  { ...dineIn, _id: 'parcel', orderType: 'takeaway' },
  { ...dineIn, _id: 'elsewhere', tableId: 't2' },
];

test('the open orders of a table', () => {
  expect(listOpenTableOrdersForTable('t1', orders)).toEqual([guest, dineIn]);
  expect(countOpenTableOrdersForTable('t1', [{ ...guest, activeQrOrder: false }])).toBe(1);
  expect(countOpenGuestQrOrdersForTable('t1', [{ ...guest, activeQrOrder: false }])).toBe(0);
  expect(countOpenGuestQrOrdersForTable('t1', orders)).toBe(1);
  // A guest who has paid ahead still waits for an answer.
  expect(countOpenTableOrdersForTable('t1', [{ ...guest, isPaid: true }])).toBe(1);
  // An empty list of all orders says nothing about a table; an empty list of guests' orders does.
  expect([countOpenTableOrdersForTable('t1', []), countOpenTableOrdersForTable('', orders)]).toEqual([
    -1, -1,
  ]);
  expect([countOpenGuestQrOrdersForTable('t1', []), countOpenGuestQrOrdersForTable('t1', null)]).toEqual([
    0, -1,
  ]);
});

test('the order of a table row takes from the list what it lacks', () => {
  const items = [{ name: 'Tea', quantity: 1 }];
  const listed: PosOrder = { ...guest, sendToKitchen: false, items, totalAmount: 40, customerName: 'Asha' };
  const short = {
    _id: 'b',
    status: 'confirmed',
    customerTableQrOrder: false,
    sendToKitchen: true,
    items: [],
    totalAmount: 0,
    customerName: ' ',
  };
  expect(enrichCurrentOrderFromOrdersList(short, 't1', [dineIn, listed])).toMatchObject({
    status: 'confirmed',
    customerTableQrOrder: true,
    sendToKitchen: false,
    createdBy: null,
    items,
    totalAmount: 40,
    customerName: 'Asha',
  });

  const full = { _id: 'b', items: [{ name: 'Thali', quantity: 2 }], totalAmount: 300, customerName: 'Ravi' };
  expect(enrichCurrentOrderFromOrdersList(full, 't1', [listed])).toMatchObject(full);

  // Another order of the table fills gaps only.
  const other = { _id: 'unlisted', totalAmount: 0, sendToKitchen: true };
  expect(enrichCurrentOrderFromOrdersList(other, 't1', [dineIn, listed])).toMatchObject({ ...other, items });

  const unknown = { _id: 'unlisted' };
  expect(enrichCurrentOrderFromOrdersList(unknown, 't9', orders)).toBe(unknown);
  expect(enrichCurrentOrderFromOrdersList('b', 't1', orders)).toBe('b');
});

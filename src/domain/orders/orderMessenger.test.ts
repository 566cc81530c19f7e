/*
 * Checks on plain order objects how an order is named, which number its bill falls back to, and
 * when its guest can be written to.
 */
import {
  orderBillInvoiceNumber,
  orderMessengerChatAllowed,
  orderMessengerDisplayId,
  orderMessengerSubtitle,
} from './orderMessenger';
import type { PosOrder } from './types';

// A number of more than 12 characters keeps its last ten: 20270101000311 becomes 0101000311. A
// blank tableNumber doesn't give way to the name, as only null or undefined does, so that row
// shows no table.
test.each<[PosOrder, string]>([
  [{ tokenNumber: 12, orderNumber: '7' }, '#12'],
  [{ tokenNumber: '#12' }, '#12'],
  [{ orderNumber: '#A1' }, '#A1'],
  [{ orderNumber: '#20270101000311' }, '#0101000311'],
  [{ _id: '5a0000000000000000a1b2c3' }, '#a1b2c3'],
  [{ _id: 'abc' }, '#—'],
  [{ table: { tableNumber: 4 }, tokenNumber: 12 }, 'Table 4 · #12'],
  [{ table: { tableNumber: ' ', name: 'T4' }, tokenNumber: 12 }, '#12'],
  [{ table: { name: 'T4' }, tokenNumber: 12 }, 'Table T4 · #12'],
  [{ table: '5a05', tokenNumber: 12 }, '#12'],
])('%j is called %s', (order, name) => {
  expect(orderMessengerSubtitle(order)).toBe(name);
  expect(name).toContain(orderMessengerDisplayId(order));
});

test('a bill without a number of its own carries the order’s', () => {
  // The fallback is the display id "#12" without its first character.
  expect(orderBillInvoiceNumber({ tokenNumber: 12 })).toBe('12');
  expect(orderBillInvoiceNumber({ tokenNumber: 12, billNumber: 'INV-9' })).toBe('INV-9');
});

test('guests can be written to while their order runs', () => {
  const order: PosOrder = { _id: 'a', customerTableQrOrder: true, orderType: 'dine-in' };
  expect(orderMessengerChatAllowed(order)).toBe(true);
  // Once completed, only a delivery can keep its chat, and this order is dine-in.
  expect(orderMessengerChatAllowed({ ...order, status: 'Completed' })).toBe(false);
  expect(orderMessengerChatAllowed({ ...order, _id: undefined })).toBe(false);
  expect(orderMessengerChatAllowed({ _id: 'a', orderType: 'counter', createdBy: 'u' })).toBe(false);
});

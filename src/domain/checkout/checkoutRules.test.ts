import { displayInvoiceFromOrder, formatDisplayInvoiceNumber } from '@/domain/billing/invoiceNumber';
import { type Cart, useCartStore } from '@/domain/cart/cartStore';
import { findSaleObstacle } from './saleObstacles';
import { buildSaleRecord } from './saleRecord';
import type { SaleChoices, UnfinishedSale } from './types';

const choices: SaleChoices = {
  paymentMethod: 'pay_later',
  printBill: true,
  printKot: true,
  sendReceipt: false,
  deliveryMode: 'device_share',
};

const preOrder: Partial<Cart> = {
  items: [{ menuItem: { _id: 'tea', name: 'Tea', price: 20 }, quantity: 2, notes: '' }],
  orderType: 'pre-order',
  preOrderSetupComplete: true,
  customer: { name: ' Asha ', phone: '+91 98765 43210' },
  preOrderFulfillmentType: 'delivery',
  preOrderFulfillmentDetails: { deliveryAddress: ' 5 MG Road ', deliveryLandmark: ' ', guestCount: 0 },
  scheduledAtIso: '2026-03-06T10:00:00.000Z',
};

test.each<[string, Partial<Cart>, Partial<SaleChoices>]>([
  ['Cart', { items: [] }, {}],
  ['Dine-in', { orderType: 'dine-in' }, {}],
  ['Pre-order setup', { preOrderSetupComplete: false }, {}],
  ['Customer name', { customer: { name: ' ', phone: '9876543210' } }, {}],
  ['Mobile number', { customer: { name: 'Asha', phone: '98765' } }, {}],
  ['Fulfillment type', { preOrderFulfillmentType: null }, {}],
  ['Schedule', { scheduledAtIso: null }, {}],
  ['Delivery address', { preOrderFulfillmentDetails: { deliveryAddress: ' ' } }, {}],
  ['WhatsApp receipt', { orderType: 'counter', customer: null }, { sendReceipt: true }],
])('"%s" stands between the cart and its sale', (title, change, wish) => {
  useCartStore.setState({ ...preOrder, ...change });
  expect(findSaleObstacle({ ...choices, ...wish })?.title).toBe(title);
  useCartStore.setState(preOrder);
  expect(findSaleObstacle(choices)).toBeNull();
});

test('the server gets a pre-order without its blank fields', () => {
  const cart = { ...useCartStore.getInitialState(), ...preOrder };
  const sale = {
    id: 'sale-1',
    timestamp: 5,
    orderType: 'pre-order',
    lines: cart.items,
    billing: { grandTotal: 42, gstEnabled: true, discountAmount: 0 },
    customer: cart.customer,
    orderNotes: '',
    choices,
  } as unknown as UnfinishedSale;
  expect(buildSaleRecord(sale, cart)).toEqual({
    clientOrderId: 'sale-1',
    orderType: 'pre-order',
    items: [expect.objectContaining({ menuItem: 'tea', quantity: 2, price: 20, source: 'catalog' })],
    paymentMethod: null,
    paymentStatus: 'pending',
    totalAmount: 42,
    gstEnabled: true,
    createdAt: 5,
    customerName: 'Asha',
    customerPhone: '9876543210',
    scheduledAt: '2026-03-06T10:00:00.000Z',
    manualPreOrder: true,
    preOrderSource: 'pos_manual',
    preOrderFulfillmentType: 'delivery',
    deliveryAddress: '5 MG Road',
    skipStockDeduction: true,
  });
});

test.each([
  ['INV-250101-000942', 'x7-q', 'INV-250101-000X7Q'],
  ['12', 'ab9', '12AB9'],
  ['INV-7', 'z', 'INV-7'],
  [' ', 'a-1', 'A1'],
])('bill number %p with the token %p is shown as %p', (billNumber, token, shown) => {
  expect(formatDisplayInvoiceNumber(billNumber, token)).toBe(shown);
});

test('the number of an order is that of its bill', () => {
  const numbers = { displayInvoiceNumber: '', invoiceNumber: 'X-1' };
  expect(displayInvoiceFromOrder({ ...numbers, billNumber: 'B-17' })).toBe('B-17');
  expect(displayInvoiceFromOrder({ invoiceNumber: 'X-1', billNumber: 'B-17' })).toBe('X-1');
  expect(displayInvoiceFromOrder(numbers)).toBe('');
});

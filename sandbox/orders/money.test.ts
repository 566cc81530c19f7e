import { orderTotals, round2 } from './money';

test.each([
  [1.005, 1.01],
  [2.675, 2.68],
  [10.125, 10.13],
  [1.004999, 1],
  [0.1 + 0.2, 0.3],
  [99999.995, 100000],
])('%d is rounded to %d', (amount, rounded) => {
  expect(round2(amount)).toBe(rounded);
});

const exclusive = { gstEnabled: true, gstMode: 'exclusive', defaultGstPercent: 5, igstPercent: 0 } as const;
const counter = {
  orderType: 'counter',
  customerTableQrOrder: false,
  gstEnabled: true,
  discountAmount: 0,
} as const;
const lines = (...prices: number[]) => prices.map((price) => ({ price, quantity: 1 }));

test.each([
  [
    'tax on top, after the discount',
    { ...counter, discountAmount: 70, items: lines(500) },
    exclusive,
    {
      subtotal: 430,
      taxAmount: 21.5,
      cgstAmount: 10.75,
      sgstAmount: 10.75,
      totalAmount: 451.5,
      receiptType: 'tax_invoice',
    },
  ],
  [
    'tax inside the prices',
    { ...counter, items: lines(105.5) },
    { ...exclusive, gstMode: 'inclusive' } as const,
    { subtotal: 100.48, taxAmount: 5.02, cgstAmount: 2.51, sgstAmount: 2.51, totalAmount: 105.5 },
  ],
  [
    'an odd paisa goes to the second half',
    { ...counter, items: lines(35) },
    { ...exclusive, defaultGstPercent: 5.1 },
    { taxAmount: 1.79, cgstAmount: 0.9, sgstAmount: 0.89, totalAmount: 36.79 },
  ],
  [
    'sales to another state',
    { ...counter, items: lines(200) },
    { ...exclusive, igstPercent: 5 },
    { taxAmount: 10, cgstAmount: 0, sgstAmount: 0, igstAmount: 10, totalAmount: 210 },
  ],
  [
    'a discount above the items',
    { ...counter, discountAmount: 70, items: lines(50) },
    exclusive,
    { subtotal: 0, taxAmount: 0, totalAmount: 0, receiptType: 'customer_receipt' },
  ],
  [
    'GST off for this order',
    { ...counter, gstEnabled: false, items: lines(200) },
    exclusive,
    { subtotal: 200, taxAmount: 0, totalAmount: 200, gstEnabled: false },
  ],
  [
    'a restaurant without tax',
    { ...counter, items: lines(200) },
    { ...exclusive, gstMode: 'no_tax' } as const,
    { subtotal: 200, taxAmount: 0, totalAmount: 200, gstEnabled: false, receiptType: 'customer_receipt' },
  ],
  [
    'a table: no tax, and nothing for lines that wait for staff',
    {
      ...counter,
      orderType: 'dine-in' as const,
      items: [...lines(240, 35.5), { price: 60, quantity: 2, awaitingGuestQrAddonAccept: true }],
    },
    exclusive,
    { subtotal: 275.5, taxAmount: 0, totalAmount: 275.5, gstEnabled: false, receiptType: 'customer_receipt' },
  ],
])('%s', (_title, order, settings, expected) => {
  expect(orderTotals(order, settings)).toMatchObject(expected);
});

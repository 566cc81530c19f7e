/*
 * Checks how an order's amounts are worked out: tax on top or inside the prices, discounts,
 * delivery, and sales whose tax settings changed afterwards. Small fixed orders pin down single
 * rules with exact amounts. A long run of generated orders then compares the result with the app's
 * own billing function, so the two calculations can't drift apart unnoticed. Both the settings and
 * the order are built from shared bases, and each case overrides only what it is about.
 */
import { computeOrderBilling } from '@/domain/billing/orderBilling';
import { fixedRandom } from '../core/seeding';
import { deliveryChargeOf, orderTotals } from './money';
import type { Order } from './types';

/**
 * An igstPercent of 0 means the tax is split into two halves. Above 0 it only moves the whole tax
 * to igstAmount, as the rate still comes from defaultGstPercent.
 */
const exclusive = { gstEnabled: true, gstMode: 'exclusive', defaultGstPercent: 5, igstPercent: 0 } as const;
const counter = {
  orderType: 'counter',
  customerTableQrOrder: false,
  gstEnabled: true,
  discountAmount: 0,
} as const;
const lines = (...prices: number[]) => prices.map((price) => ({ price, quantity: 1 }));

// With tax on top, 500 - 70 = 430, 5 percent of that is 21.50, and the total is 451.50. With tax
// inside, 105.50 / 1.05 gives 100.48 and the other 5.02 is tax. For 35 at 5.1 percent the tax is
// 1.79: cgstAmount is rounded to 0.90 and sgstAmount takes the remaining 0.89, so the halves
// always add up. At the table, the waiting 2 x 60 is left out of 275.50.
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
  // No charged amount is passed, so the settings alone decide about the tax. Only the fields named
  // in a case are compared.
  expect(orderTotals(order, settings)).toMatchObject(expected);
});

test.each([
  ['another rate', exclusive, { ...exclusive, defaultGstPercent: 18 }],
  ['tax inside the prices', exclusive, { ...exclusive, gstMode: 'inclusive' as const }],
  ['tax on top', { ...exclusive, gstMode: 'inclusive' as const }, exclusive],
  ['no tax', exclusive, { ...exclusive, gstEnabled: false, gstMode: 'no_tax' as const }],
])('a sale keeps the tax that was charged, though the restaurant has %s by now', (_name, then, now) => {
  // With tax on top, 75 was charged as 78.75. That is more than the lines cost, so the 3.75 stays
  // tax even at 18 percent or with tax switched off. With tax inside, exactly 75 was charged,
  // which again gives 71.43 and 3.57.
  const order = { ...counter, items: lines(75) };
  const { totalAmount } = orderTotals(order, then);
  expect(orderTotals(order, now, totalAmount)).toEqual(orderTotals(order, then));
});

// The dishes cost 210 - 20 = 190. Tax on top adds 9.50 and the delivery 30, which makes 229.50.
// The delivery charge never enters the subtotal or the tax.
test.each([
  ['tax on top', exclusive, { subtotal: 190, taxAmount: 9.5, totalAmount: 229.5 }],
  [
    'tax inside the prices',
    { ...exclusive, gstMode: 'inclusive' as const },
    { subtotal: 180.95, taxAmount: 9.05, totalAmount: 220 },
  ],
  ['no tax', { ...exclusive, gstEnabled: false }, { subtotal: 190, taxAmount: 0, totalAmount: 220 }],
])('a delivery is paid beside the dishes, untaxed: %s', (_name, settings, expected) => {
  const order = { ...counter, discountAmount: 20, deliveryCharge: 30, items: lines(210) };
  expect(orderTotals(order, settings)).toMatchObject(expected);
  // The charged total includes the delivery, which has to come off before the comparison with the
  // dishes: 229.50 - 30 = 199.50 is above 190, so tax was on top. Left in, the 30 would pass for
  // tax in the other two cases.
  expect(orderTotals(order, settings, expected.totalAmount)).toMatchObject(expected);
});

// Reaching the limit is enough for free delivery, and a limit of 0 switches free delivery off.
test.each([
  ['below the limit', 599.99, 600, 30],
  ['that just reach it', 600, 600, 0],
  ['where no delivery is free', 5000, 0, 30],
])('what it costs to have dishes brought %s', (_name, price, freeDeliveryAbove, charge) => {
  const costOf = (kind: Pick<Order, 'orderType' | 'preOrderFulfillmentType'>) =>
    deliveryChargeOf({ ...kind, items: lines(price) }, { deliveryCharge: 30, freeDeliveryAbove });
  expect(costOf({ orderType: 'delivery' })).toBe(charge);
  expect(costOf({ orderType: 'pre-order', preOrderFulfillmentType: 'delivery' })).toBe(charge);
  expect(costOf({ orderType: 'takeaway' })).toBe(0);
});

test('the books have the total that the cashier sees, to the paisa', () => {
  const random = fixedRandom();
  for (let order = 0; order < 5000; order += 1) {
    // One to four lines, each priced in whole paise up to 500.
    const items = lines(
      ...Array.from({ length: 1 + (order % 4) }, () => Math.round(random() * 50_000) / 100),
    );
    const discountAmount = order % 3 === 0 ? Math.round(random() * 10_000) / 100 : 0;
    // Mode and rate change in steps of 2 and 3, so six orders in a row cover each pair. The
    // discount follows the same step as the rate and comes with 5 percent.
    const settings = {
      ...exclusive,
      gstMode: order % 2 === 0 ? 'exclusive' : 'inclusive',
      defaultGstPercent: [5, 12, 18][order % 3]!,
    } as const;
    const { subtotal, taxAmount, cgstAmount, sgstAmount, grandTotal } = computeOrderBilling(
      items.reduce((sum, { price, quantity }) => sum + price * quantity, 0),
      { ...settings, showGstBreakup: true },
      true,
      discountAmount,
    );
    expect(orderTotals({ ...counter, discountAmount, items }, settings)).toMatchObject({
      subtotal,
      taxAmount,
      cgstAmount,
      sgstAmount,
      totalAmount: grandTotal,
    });
  }
});

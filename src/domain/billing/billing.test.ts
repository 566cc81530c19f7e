import { round2 } from '@/utils/money';
import { type RestaurantBillingSettings, readBillingSettings } from './billingSettings';
import { billMessagesToPrintFields, resolveBillMessages } from './billMessages';
import { previewInvoiceNumber } from './invoiceNumber';
import { computeOrderBilling, type OrderBilling } from './orderBilling';

const settingsOf = (settings: RestaurantBillingSettings) => readBillingSettings({ settings });
const exclusive = settingsOf({});
const inclusive = settingsOf({ gstMode: 'inclusive' });
const untaxed = {
  subtotal: 100,
  taxAmount: 0,
  grandTotal: 100,
  gstMode: 'no_tax',
  receiptType: 'customer_receipt',
  gstBreakdown: null,
} as const;

test.each<[string, OrderBilling, Partial<OrderBilling>]>([
  [
    'tax on top, after the discount',
    computeOrderBilling(1000, exclusive, null, 100),
    { subtotal: 900, taxAmount: 45, cgstAmount: 22.5, sgstAmount: 22.5, grandTotal: 945 },
  ],
  [
    'tax inside the prices',
    computeOrderBilling(1000, inclusive, null, 100),
    { subtotal: 857.14, taxAmount: 42.86, cgstAmount: 21.43, sgstAmount: 21.43, grandTotal: 900 },
  ],
  [
    'an odd paisa of tax',
    computeOrderBilling(1, exclusive),
    { taxAmount: 0.05, cgstAmount: 0.03, sgstAmount: 0.02, grandTotal: 1.05 },
  ],
  [
    'a half that floating point holds as a little less',
    computeOrderBilling(999, settingsOf({ gstMode: 'inclusive', cgstPercent: 9, sgstPercent: 9 })),
    { subtotal: 846.61, taxAmount: 152.39, cgstAmount: 76.19, sgstAmount: 76.2, grandTotal: 999 },
  ],
  [
    'a sale to another state',
    computeOrderBilling(999, settingsOf({ igstPercent: 18 })),
    { taxAmount: 179.82, cgstAmount: 0, sgstAmount: 0, igstAmount: 179.82, grandTotal: 1178.82 },
  ],
  [
    'a discount above the items',
    computeOrderBilling(50, exclusive, true, 80),
    { ...untaxed, subtotal: 0, grandTotal: 0, discountAmount: 50 },
  ],
  ['tax switched off for the order', computeOrderBilling(100, exclusive, false), untaxed],
  ['a restaurant without tax', computeOrderBilling(100, settingsOf({ gstEnabled: false }), true), untaxed],
  [
    'the breakup kept off the bill',
    computeOrderBilling(100, settingsOf({ showGstBreakupOnBill: false })),
    { taxAmount: 5, receiptType: 'tax_invoice', gstBreakdown: null },
  ],
])('%s', (_case, billing, expected) => {
  expect(billing).toMatchObject(expected);
});

test('whatever the amounts, the halves add up to the tax and the steps to the total', () => {
  for (const gstMode of ['exclusive', 'inclusive'] as const) {
    for (const defaultGstPercent of [5, 5.1, 12, 18]) {
      const settings = settingsOf({ gstMode, defaultGstPercent });
      for (let paise = 1; paise < 40_000; paise += 149) {
        const bill = computeOrderBilling(paise / 100, settings, null, (paise % 7) / 10);
        const { subtotal, taxAmount, cgstAmount, sgstAmount, grandTotal, itemsSubtotal } = bill;
        expect(round2(cgstAmount + sgstAmount)).toBe(taxAmount);
        expect(round2(subtotal + taxAmount)).toBe(grandTotal);
        if (gstMode === 'inclusive') {
          expect(grandTotal).toBe(round2(Math.max(0, itemsSubtotal - bill.discountAmount)));
        }
      }
    }
  }
});

test('gaps and older names in the stored settings', () => {
  expect(readBillingSettings(null)).toMatchObject({
    gstEnabled: true,
    gstMode: 'exclusive',
    defaultGstPercent: 5,
    cgstPercent: 2.5,
    invoicePrefix: 'INV',
    invoiceSequenceStart: 1,
  });
  expect(readBillingSettings({ includeGST: false, gstNumber: ' 27aaaaa0000a1z5 ' })).toMatchObject({
    gstEnabled: false,
    gstMode: 'no_tax',
    gstNumber: '27AAAAA0000A1Z5',
  });
  expect(settingsOf({ includeGST: false, gstEnabled: true, gstInclusivePricing: true }).gstMode).toBe(
    'inclusive',
  );
  expect(settingsOf({ cgstPercent: 9, sgstPercent: 9 }).defaultGstPercent).toBe(18);
  expect(settingsOf({ igstPercent: 12 }).defaultGstPercent).toBe(12);
});

const may = new Date(2025, 4, 15, 12);
test.each<[Parameters<typeof previewInvoiceNumber>[0], Date, string]>([
  [{ invoicePrefix: '  ', invoiceNumberFormat: 'sequential' }, may, 'INV-000001'],
  [{ invoiceNumberFormat: 'sequential', invoiceSequenceStart: 1_000_000 }, may, 'INV-1000000'],
  [{ invoiceNumberFormat: 'branch_sequential', branchCode: 'PUNE01X' }, may, 'PUNE01-000001'],
  [{ invoiceNumberFormat: 'branch_sequential', branchCode: ' ' }, may, 'RST-000001'],
  [{ invoiceNumberFormat: 'fy_sequential' }, may, 'FY25-26-000001'],
  [{ invoiceNumberFormat: 'fy_sequential' }, new Date(2025, 1, 10), 'FY24-25-000001'],
  // Past midnight in India, not yet in London.
  [{ invoiceNumberFormat: 'fy_sequential' }, new Date('2026-03-31T18:30:00Z'), 'FY26-27-000001'],
  [{}, new Date('2025-05-14T20:00:00Z'), 'INV-20250515-000001'],
  [{ nextBillNumber: ' INV-7 ' }, may, 'INV-7'],
])('the next invoice number of %j', (settings, now, expected) => {
  expect(previewInvoiceNumber(settings, 1, now)).toBe(expected);
});

test('bill messages hold nothing that a receipt printer can’t print', () => {
  expect(billMessagesToPrintFields(resolveBillMessages('cafe_branded', '☕️  Neel • Café'))).toEqual({
    welcomeMessage: 'Welcome to Neel - Café\nFresh Food - Great Taste\nHappy Service',
    thankYouMessage: 'Thank You For Your Order\nGood Food Brings People Together.\nSee You Again Soon!',
  });
  expect(resolveBillMessages('unheard of', '🍛️').welcomeLines[0]).toBe('Welcome to Our Restaurant');
  expect(billMessagesToPrintFields(resolveBillMessages('none', 'Neel'))).toEqual({
    thankYouMessage: 'Thank you!',
  });
});

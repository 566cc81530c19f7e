/*
 * Checks the rules for a delivery without drawing anything: which fault is told before a save,
 * what a new delivery holds, and how a refused one is turned back into typed text and lines. One
 * order feeds all the cases; receivingLines makes its lines, and each test lays typed values over
 * them.
 */
import type { ReceivingLine } from '@/domain/procurement/arrivingGoods';
import { newBillHead } from '@/domain/procurement/billForm';
import type { Delivery } from '@/domain/procurement/deliveries';
import type { PurchaseOrder } from '@/domain/procurement/types';
import { translations } from '@/i18n/translations';
import { newDelivery, receivingFault, receivingLines, typedBefore } from './typedGoods';

/**
 * Tomatoes have come in part, which leaves 10 - 2.4 = 7.6 open. Saffron has no price, so receiving
 * it needs one to be typed. The spaces around the gstin are there to be trimmed.
 */
const order: PurchaseOrder = {
  _id: 'order',
  status: 'partially_received',
  vendor: { _id: 'v', name: '', phone: '', gstin: ' 27AAA ', address: '' },
  items: [
    {
      ingredient: { _id: 't', name: 'Tomato', name_en: 'Tomato', unit: 'kg' },
      ...{ orderedQuantity: 10, receivedQuantity: 2.4, purchasePricePerUnit: 42 },
    },
    {
      ingredient: { _id: 's', name: 'Saffron', name_en: 'Saffron', unit: 'grams' },
      ...{ orderedQuantity: 4, receivedQuantity: 0, purchasePricePerUnit: 0 },
    },
  ],
  ...{ totalAmount: 0, createdAt: '', updatedAt: '' },
};

/**
 * Typed values are matched to lines by place, not by id: an empty object skips the tomatoes so
 * that the next one reaches the saffron.
 */
const lines = (...typed: Partial<ReceivingLine>[]) =>
  receivingLines(order, [], undefined).map((line, place) => ({ ...line, ...typed[place] }));
const bill = { ...newBillHead(), paymentStatus: 'Partial' as const, paidAmount: '500' };

// A row holds the case, the typed lines, the paid amount and the message expected, with null where
// a save may go ahead. 7.7 is just over the 7.6 still open and is refused; the last row receives
// exactly 7.6 and also shows that a decimal comma is read.
test.each<[string, Partial<ReceivingLine>[], string, RegExp | null]>([
  ['nothing has come', [], '0', /^Enter received quantity/],
  ['a quantity is no number', [{ receivedQty: '1..5' }], '0', /^Tomato: enter a number/],
  ['more came than is open', [{ receivedQty: '7.7' }], '0', /^"Tomato" received quantity exceeds/],
  ['a price is missing', [{}, { receivedQty: '4' }], '0', /^Enter unit price for "Saffron"/],
  ['a price is no number', [{ receivedQty: '1', price: '4..2' }], '0', /^Tomato, Price/],
  ['the tax is a price', [{ receivedQty: '1', gstPct: '105' }], '0', /^Tomato, GST/],
  ['the tax is no number', [{ receivedQty: '1', gstPct: 'five' }], '0', /^Tomato, GST/],
  ['the payment is no number', [{ receivedQty: '1' }], 'half', /^Paid amount: enter a number/],
  ['all is there', [{ receivedQty: '7,6' }], '1,5', null],
])('before a save: %s', (_, typed, paidAmount, fault) => {
  const told = receivingFault(lines(...typed), { ...bill, paidAmount }, translations.en);
  // The patterns match the start of the message, which for a fault in a line names the ingredient
  // or field at issue.
  if (fault) expect(told).toMatch(fault);
  else expect(told).toBeNull();
});

test('what was given back is on the screen as it was typed; goods that are in the books stay fixed', () => {
  // 7.6 at 42 is 319.20, and 18 percent tax makes it 376.66. The saffron has no quantity, so it
  // isn't among the items, while `seen` still notes what had been received of both lines.
  const made = newDelivery(order, lines({ receivedQty: '7,6', gstPct: '18' }), bill);
  expect(made).toMatchObject({
    seen: [2.4, 0],
    goods: { items: [{ ingredientId: 't', receivedQuantity: 7.6, purchasePricePerUnit: 42 }] },
    // It comes to 376.66 with tax. 500 covers that, so it isn't paid in part.
    bill: {
      supplierId: 'v',
      supplierName: 'Supplier',
      gstin: '27AAA',
      paymentStatus: 'Paid',
      paidAmount: 500,
    },
  });

  const back = { ...made, id: 'd', refused: 'No.', goodsInAt: 1 } as Delivery;
  // Numbers become text again for the fields, so the 7,6 typed with a comma comes back as 7.6.
  const typed = typedBefore(back);
  expect(typed.lines).toEqual({ t: { receivedQty: '7.6', price: '42', gstPct: '18' } });
  expect(typed.bill).toMatchObject({ paidAmount: '500', isInterState: false });
  const [tomato, saffron] = order.items;
  // The order now counts all 10 tomatoes as received. The line must still show 2.4 before and 7.6
  // open, as the delivery saw it, or its own goods would be counted twice; the saffron, which
  // wasn't part of it, has no line.
  const now = { ...order, items: [{ ...tomato!, receivedQuantity: 10 }, saffron!] };
  expect(receivingLines(now, [], back)).toMatchObject([
    { ingredientId: 't', receivedSoFar: 2.4, remaining: 7.6, receivedQty: '7.6' },
  ]);
});

/*
 * Checks movements from the server's record to the text on the screen. The records go through
 * `readMovement` first, so a change in how it finds kind, sign, unit or day shows up here too.
 * Fixed values of `now` keep the expected days and times independent of the clock.
 */
import { computeTodayTimeline, groupTransactionsByDay } from './movementDays';
import { formatHistoryTime, txnQtyWithUnit, txnSourceLabel } from './movementTexts';
import { readMovement } from './readMovement';

/**
 * The quantity is 2 unless a case gives its own, which is why many expected texts say 2.
 */
const movement = (record: object) => readMovement({ _id: 'm', quantity: 2, ...record });
const rawMaterial = { name: 'Paneer', unit: 'kg' };

// The direction comes from the kind, from the sign of the quantity, or from the stock before and
// after: 10 to 8 makes an adjustment of 2 read "−2 KG". Without any of these an adjustment counts
// as added.
test.each([
  [{ type: 'STOCK_DEDUCTED', rawMaterial }, '−2 KG'],
  [{ type: 'PURCHASE', quantity: 1500, rawMaterial: { unit: 'grams' } }, '+1.5 KG'],
  [{ type: 'DEDUCTION', quantity: 0.15, rawMaterial }, '−0.15 KG'],
  [{ type: 'WASTAGE', quantity: 0.03, ingredient: { unit: 'liters' } }, '−0.03 L'],
  [{ type: 'ADJUSTMENT', previousStock: 10, newStock: 8, rawMaterial }, '−2 KG'],
  [{ type: 'ADJUSTMENT', rawMaterial }, '+2 KG'],
  [{ type: 'ADJUSTMENT', quantity: -2, rawMaterial }, '−2 KG'],
  [{ type: 'PURCHASE' }, '+2'],
])('%j moves %s', (record, expected) => expect(txnQtyWithUnit(movement(record))).toBe(expected));

/**
 * 42 characters, over the limit of 36: an adjustment shortens it, wastage shows it whole.
 */
const long = 'Counted again after the delivery of Monday';

test.each([
  ['PURCHASE', 'By invoice # 4711-B', 'Invoice #4711'],
  ['PURCHASE', 'Purchase entry of today', 'Purchase Entry'],
  ['PURCHASE', 'Received PO 1A2B3C4D', 'Goods Received'],
  ['PURCHASE', '', 'Purchase Entry'],
  ['WASTAGE', long, long],
  ['WASTAGE', '', 'Wastage recorded'],
  ['ADJUSTMENT', 'Stock added manually', 'Manual stock added'],
  ['ADJUSTMENT', 'Initial stock', 'Opening stock'],
  ['ADJUSTMENT', long, 'Counted again after the delivery o…'],
  ['DEDUCTION', 'Order ORD-20270101-00ab', 'Order #1-00AB'],
  ['DEDUCTION', 'Order 42', 'Order #42'],
  ['DEDUCTION', '', 'Kitchen deduction'],
])('%s "%s" reads "%s"', (type, reason, expected) => {
  expect(txnSourceLabel(movement({ type, reason }))).toBe(expected);
});

// `now` is 13:30 in India. The third case is 38 hours old, on 3 March in India: a relative text
// would call it "Yesterday", so the date is expected.
test.each([
  ['2027-03-05T05:00:00Z', '10:30 am'],
  ['2027-03-04T05:00:00Z', 'Yesterday'],
  ['2027-03-03T18:00:00Z', '3 Mar 2027'],
  ['2027-03-02T05:00:00Z', '3 days ago'],
])('on 5 March a movement of %s says "%s"', (at, expected) => {
  expect(formatHistoryTime(new Date(at), Date.parse('2027-03-05T08:00:00Z'))).toBe(expected);
});

test('days are those of India, and what has no time comes last', () => {
  // 01:30 on 6 March in India, though still 5 March in UTC.
  const now = Date.parse('2027-03-05T20:00:00Z');
  // The movements at 18:31 and 18:29 UTC lie on either side of midnight in India, 00:01 and 23:59,
  // so they must fall into different groups. The one without a time is given first, to prove that
  // sorting moves it to the end.
  const movements = [
    ['no time', 'PURCHASE'],
    // Half past one in the morning of 6 March.
    ['2027-03-05T20:00:00Z', 'DEDUCTION'],
    ['2027-03-05T18:31:00Z', 'PURCHASE'],
    ['2027-03-05T18:29:00Z', 'PURCHASE'],
    ['2027-03-01T10:00:00Z', 'PURCHASE'],
  ].map(([createdAt, type]) => movement({ createdAt, type, quantity: type === 'DEDUCTION' ? 0.03 : 2 }));
  const days = groupTransactionsByDay(movements, now).map(({ label, items }) => [label, items.length]);
  expect(days).toEqual([
    ['Today', 2],
    ['Yesterday', 1],
    ['Mon, 1 Mar', 1],
    ['Earlier', 1],
  ]);
  // Today holds one purchase of 2 and one deduction of 0.03; yesterday's purchase must not count.
  expect(computeTodayTimeline(movements, now)).toEqual({ added: 2, consumed: 0.03, net: 1.97 });
});

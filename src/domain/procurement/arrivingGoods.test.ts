/*
 * Checks the arithmetic of receiving goods: the step of plus and minus, what stays in the field
 * after typing, the bounds of a quantity and the progress of a whole order.
 */
import {
  clampReceiveQty,
  computeReceivingStats,
  fmtReceiveQty,
  presetReceiveQty,
  qtyStepForUnit,
  type ReceivingLine,
  receiveLineProgressPct,
  typedReceiveQty,
} from './arrivingGoods';

const line = (ordered: number, receivedSoFar: number, receivedQty = ''): ReceivingLine => ({
  ...{ ingredientId: 'x', name: 'Tomato', unit: 'kg', price: '', gstPct: '5' },
  ...{ ordered, receivedSoFar, remaining: Math.max(0, ordered - receivedSoFar), receivedQty },
});

// "kilograms" also contains "gram", so it must be matched first, or its step would be 50. The
// limits 2 and 500 already belong to the larger step.
test.each([
  ['KG', 1.5, 0.25],
  ['kilograms', 2, 0.5],
  ['grams', 400, 50],
  ['g', 500, 100],
  ['ml', 750, 100],
  ['liters', 30, 0.25],
  ['Pieces', 3, 1],
  ['', 5, 0.1],
  ['crates', 10, 1],
])('%s with %d open go up by %d', (unit, max, step) => {
  expect(qtyStepForUnit(unit, max)).toBe(step);
});

// Text whose value is within bounds keeps its form, so "1." can be typed on; only a changed value
// is rewritten, as 15 to "10".
test.each([
  ['2.5', 10, '2.5'],
  ['1.', 10, '1.'],
  ['1,5', 10, '1,5'],
  ['1.50 kg', 10, '1.50'],
  ['15', 10, '10'],
  ['1,000', 2500, '1,000'],
  ['0.1234', 10, '0.123'],
  // No number: it stays in the field, which marks it, and the save stops.
  ['1.2.3', 10, '1.2.3'],
  ['150 g', 10, '150 g'],
  ['२.५', 10, '2.5'],
  ['', 10, ''],
])('typed "%s" with %d open stays "%s"', (text, max, kept) => {
  expect(typedReceiveQty(text, max, 'kg')).toBe(kept);
});

test('a quantity never exceeds what is open, and all of it stays exact', () => {
  expect([2.3456, 12, -1, Number.NaN].map((value) => clampReceiveQty(value, 10))).toEqual([2.346, 10, 0, 0]);
  // Rounding alone would give 0.063, more than is open; the cap at `max` brings back 0.0625.
  expect(clampReceiveQty(0.0625, 0.0625)).toBe(0.0625);
  expect([0.25, 1].map((fraction) => presetReceiveQty(3, fraction))).toEqual([0.75, 3]);
  expect(presetReceiveQty(0, 1)).toBe(0);
  expect([fmtReceiveQty(0.125, 'kg'), fmtReceiveQty(1500, 'grams')]).toEqual(['0.125 KG', '1.5 KG']);
});

test('lines are complete or pending, and the whole order shows how far it is', () => {
  // The first line reaches 7 of 10 and stays pending. The last one, with nothing ordered, counts
  // as complete but adds 0 to the progress.
  expect(computeReceivingStats([line(10, 4, '3'), line(10, 10), line(5, 0, '5'), line(0, 0)])).toEqual({
    ...{ totalLines: 4, completeLines: 3, pendingLines: 1, receivingLines: 2 },
    progressRatio: (0.7 + 1 + 1 + 0) / 4,
  });
  expect(computeReceivingStats([]).progressRatio).toBe(0);
  // Somebody else has received 4 of the 10 that are typed here.
  expect(computeReceivingStats([line(10, 4, '10')]).pendingLines).toBe(1);
  expect(receiveLineProgressPct(line(10, 4, '3'))).toBe(70);
});

/*
 * Checks that grams and millilitres are valued at the price per kilogram or litre, however the
 * unit is written.
 */
import { stockValue } from './prices';

test.each([
  [500, 'g', 3, 1.5],
  [500, ' Gram ', 3, 1.5],
  [2500, 'grams', 400, 1000],
  [250, 'ML', 60, 15],
  [2, 'litre', 60, 120],
  [12, 'pcs', 5, 60],
  [2, 'Kg', 320, 640],
])('%d %s at ₹%d are worth ₹%d', (currentStock, unit, averagePurchasePrice, value) => {
  expect(stockValue({ currentStock, unit, averagePurchasePrice })).toBe(value);
});

/*
 * Fixes how typed quantities are read, how amounts are written, and how an entry in one unit
 * becomes the ingredient's own. Reading must give null rather than a guess, since a wrong guess
 * would change the stock. The tables hold the border cases, so a new rule for commas, units or
 * rounding should add its cases there.
 */
import {
  exactStockAmount,
  exactStockDisplay,
  formatStockAmount,
  normalizeStockDisplay,
  readQuantity,
} from './quantities';
import { defaultEntryUnit, entryQtyToBase, findEntryUnit, stockEntryUnits } from './units';

// A comma separates thousands only in complete groups after a first digit other than zero: "1,000"
// is 1000, but "0,250" is 0.25 and "1,0000" is 1. Digits of other scripts are read as Latin ones.
// A lone point, two points or a fraction such as "2 1/2" gives null.
test.each([
  ['1,5', 1.5],
  ['0,250', 0.25],
  ['1,000', 1000],
  ['12,500', 12_500],
  ['1,00,000', 100_000],
  ['1,250,000', 1_250_000],
  ['12,345.5', 12_345.5],
  ['1,50', 1.5],
  ['1,0000', 1],
  [' .5 ', 0.5],
  ['2.', 2],
  ['12.5kg', 12.5],
  ['1,000 g', 1000],
  ['3 किलो', 3],
  ['१२.५', 12.5],
  ['௧௨', 12],
  ['-1', -1],
  ['', null],
  ['.', null],
  ['abc', null],
  ['1.2.3', null],
  ['1,2,3', null],
  ['2 1/2', null],
])('"%s" is read as %p', (typed, expected) => {
  expect(readQuantity(typed)).toBe(expected);
});

test('a unit behind the number counts only if it is that of the field', () => {
  // Other spellings of the field's unit are accepted, and so is a number without a unit.
  const read = (typed: string, unit: string) => readQuantity(typed, unit);
  expect([read('150 g', 'kg'), read('2 litres', 'kg'), read('3 bags', 'pieces')]).toEqual([null, null, null]);
  expect([read('150 gm', 'grams'), read('2 किलो', 'KG'), read('5', 'kg')]).toEqual([150, 2, 5]);
  expect([read('2 kg', 'Kgs'), read('3 nos', 'Nos'), read('4 pcs', 'nos')]).toEqual([2, 3, 4]);
});

// The columns are the short text, the exact text, and the same pair in the ingredient's own unit.
// 1250.5 ml become 1.2505 L, shortened to "1.3 L". 0.15 shortens to 0.1 because its binary value
// lies just below 0.15.
test.each([
  [2500, 'grams', '2.5 KG', '2.5 KG', '2500 grams', '2500 grams'],
  [0.15, 'kg', '0.1 KG', '0.15 KG', '0.15 kg', '0.15 kg'],
  [0.03, 'liters', '0 L', '0.03 L', '0.03 liters', '0.03 liters'],
  [0.004, 'kg', '0 KG', '0.004 KG', '0 kg', '0.004 kg'],
  [0.1 + 0.2, 'kg', '0.3 KG', '0.3 KG', '0.3 kg', '0.3 kg'],
  [1250.5, 'ml', '1.3 L', '1.2505 L', '1250.5 ml', '1250.5 ml'],
  [500, 'g', '500 G', '500 G', '500 g', '500 g'],
  [12, 'pcs', '12 pcs', '12 pcs', '12 pcs', '12 pcs'],
  [3, '', '3', '3', '3', '3'],
  [Number.NaN, 'kg', '0 KG', '0 KG', '0 kg', '0 kg'],
])('%d "%s"', (amount, unit, short, exact, own, ownExact) => {
  expect(normalizeStockDisplay(amount, unit).display).toBe(short);
  expect(exactStockDisplay(amount, unit)).toBe(exact);
  expect(formatStockAmount(amount, unit)).toBe(own);
  expect(exactStockAmount(amount, unit)).toBe(ownExact);
});

// 250 g are 0.25 kg. A key that doesn't fit the unit leaves the number alone: 3 for bottles stays
// 3.
test.each([
  ['kg', 'g', 250, 0.25],
  ['kg', 'g', 0.04, 0],
  ['grams', 'kg', 0.765432, 765.432],
  [' Kg ', 'g', 500, 0.5],
  ['ml', 'liters', 0.0015, 1.5],
  ['bottles', 'g', 3, 3],
])('for an ingredient in "%s", typed in "%s": %d is %d', (unit, key, typed, expected) => {
  expect(entryQtyToBase(typed, findEntryUnit(unit, key))).toBe(expected);
});

test('a unit that nobody knows is the only one', () => {
  expect(stockEntryUnits('pcs')).toEqual([{ key: 'pcs', label: 'PCS', toBaseFactor: 1 }]);
  expect(defaultEntryUnit('')).toEqual({ key: 'unit', label: 'UNITS', toBaseFactor: 1 });
});

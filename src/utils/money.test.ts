/*
 * Checks the rounding of amounts and their display in Indian grouping: short, with paise and in
 * whole rupees.
 */
import { formatIndianNumber, formatRupees, formatRupeesExact, formatWholeRupees, round2 } from './money';

// Halves go towards the larger number, so -0.125 becomes -12.5 and then -12 hundredths.
test.each([
  [0.1 + 0.2, 0.3],
  [0.025, 0.03],
  [2.5 * 33.33, 83.32],
  [1.005, 1],
  [-0.125, -0.12],
  [Number.NaN, 0],
  [Number.POSITIVE_INFINITY, 0],
])('round2(%p) is %p', (value, rounded) => {
  expect(round2(value)).toBe(rounded);
});

// 12.999 is rounded before its zeros are cut, and -0.001 loses its minus sign because it rounds to
// zero.
test.each([
  [0, '₹0', '₹0.00', '₹0'],
  [12.5, '₹12.5', '₹12.50', '₹13'],
  [12.999, '₹13', '₹13.00', '₹13'],
  [999, '₹999', '₹999.00', '₹999'],
  [1000, '₹1,000', '₹1,000.00', '₹1,000'],
  [100000, '₹1,00,000', '₹1,00,000.00', '₹1,00,000'],
  [12345678.9, '₹1,23,45,678.9', '₹1,23,45,678.90', '₹1,23,45,679'],
  [-40, '₹-40', '₹-40.00', '₹-40'],
  [-0.001, '₹0', '₹0.00', '₹0'],
  [Number.NaN, '—', '—', '—'],
])('%p is shown as %s, %s, %s', (value, short, exact, whole) => {
  expect([formatRupees(value), formatRupeesExact(value), formatWholeRupees(value)]).toEqual([
    short,
    exact,
    whole,
  ]);
});

test('agrees with the locale data of the engine', () => {
  // Three decimals are asked for because toLocaleString shows up to three by default, as in
  // 54,321.123.
  for (const value of [7, 70.25, 4321.5, 54321.123, 654321, 7654321.75, 98765432.1]) {
    expect(formatIndianNumber(value, 0, 3)).toBe(value.toLocaleString('en-IN'));
  }
});

/**
 * Rounded to paise, halves up; 0 for anything that is not a finite number. Plain floating point on purpose: every amount
 * of an order goes through the same steps, so 1.005, which is held as a little less, gives 1.
 */
export function round2(value: number): number {
  return Number.isFinite(value) ? roundTo(value, 2) : 0;
}

function roundTo(value: number, decimals: number): number {
  const factor = 10 ** decimals;
  // Adding 0 turns -0 into 0.
  return Math.round(value * factor) / factor + 0;
}

/**
 * A number in Indian digit grouping: the last three digits, then pairs (1,23,45,678.5). Written by hand because grouping
 * by the engine's locale data is slow on a phone, and a menu shows a thousand prices.
 */
export function formatIndianNumber(
  value: number,
  minDecimals = 0,
  maxDecimals = Math.max(minDecimals, 2),
): string {
  const rounded = roundTo(value, maxDecimals);
  const [whole = '', digits = ''] = Math.abs(rounded).toFixed(maxDecimals).split('.');
  let fraction = digits;
  while (fraction.length > minDecimals && fraction.endsWith('0')) fraction = fraction.slice(0, -1);
  const grouped = whole.replace(/\B(?=(\d{2})*\d{3}$)/g, ',');
  return `${rounded < 0 ? '-' : ''}${grouped}${fraction ? `.${fraction}` : ''}`;
}

const rupees = (value: number, minDecimals: number, maxDecimals: number) =>
  Number.isFinite(value) ? `₹${formatIndianNumber(value, minDecimals, maxDecimals)}` : '—';

/** "₹1,23,456.5": paise only where there are any. "—" for a value that is not a finite number. */
export const formatRupees = (value: number) => rupees(value, 0, 2);

/** "₹1,23,456.50": always with paise, for columns of figures. */
export const formatRupeesExact = (value: number) => rupees(value, 2, 2);

/** "₹1,23,457": rounded to whole rupees. */
export const formatWholeRupees = (value: number) => rupees(value, 0, 0);

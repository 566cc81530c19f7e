import { latinDigits } from '@/utils/latinDigits';
import { isUnit, usualUnit } from './units';

/* How quantities are typed and written. */

const PLAIN = /^([-−]?)(\d*[.,]?\d*)$/;
/** A number with commas between thousands or lakhs: "1,000", "1,00,000", "12,345.5", but not "0,250". */
const GROUPED = /^([-−]?)([1-9]\d?(?:,\d\d)*,\d{3}|[1-9]\d{0,2}(?:,\d{3})+)(\.\d*)?$/;
const UNIT_BEHIND = /\s*([\p{L}\p{M}]+)\.?$/u;

/**
 * The number that staff have typed, with or without a unit; null if it is unclear. A comma separates thousands where it can
 * ("1,000"), else it is a decimal point ("1,5", "0,250"). `unit` is that of the field: "150 g" is null in a field for
 * kilograms, not 150 kg.
 */
export function readQuantity(text: string, unit?: string): number | null {
  const given = latinDigits(text).trim();
  const [behind = '', written = ''] = given.match(UNIT_BEHIND) ?? [];
  if (unit !== undefined && written && !isUnit(written, unit)) return null;
  const typed = behind ? given.slice(0, -behind.length) : given;
  const grouped = typed.match(GROUPED);
  const [, minus, digits, fraction = ''] = grouped ?? typed.match(PLAIN) ?? [];
  if (!digits || !/\d/.test(digits)) return null;
  const value = Number(grouped ? digits.replaceAll(',', '') + fraction : digits.replace(',', '.'));
  return minus ? -value : value;
}

const finite = (amount: number) => (Number.isFinite(amount) ? amount : 0);

/** With at most this many decimals, and without zeros at the end. */
const trimmed = (amount: number, decimals: number) => String(Number(finite(amount).toFixed(decimals)) + 0);

const shortNumber = (amount: number) => trimmed(amount, 1);

/** With six decimals, as the server stores it: 0.1 + 0.2 is "0.3", not "0.30000000000000004". */
export const exactNumber = (amount: number) => trimmed(amount, 6);

function display(amount: number, unit: string, write: (amount: number) => string) {
  const value = finite(amount);
  const usual = usualUnit(unit);
  const inThousands = { grams: ['kg', 'KG'], ml: ['liters', 'L'] }[usual];
  if (inThousands && value >= 1000) {
    const [larger = '', label] = inThousands;
    return { value: value / 1000, unit: larger, display: `${write(value / 1000)} ${label}` };
  }
  const label = { kg: 'KG', liters: 'L', pieces: 'pcs' }[usual] ?? unit.toUpperCase();
  return { value, unit: usual || unit, display: `${write(value)} ${label}`.trimEnd() };
}

/** For cards and lists, where one decimal is enough: 2,500 "grams" are "2.5 KG". */
export const normalizeStockDisplay = (amount: number, unit: string) => display(amount, unit, shortNumber);

/** The same to the last gram: 0.15 "kg" are "0.15 KG". */
export const exactStockDisplay = (amount: number, unit: string): string =>
  display(amount, unit, exactNumber).display;

const withUnit = (amount: string, unit: string) => `${amount} ${unit.trim()}`.trimEnd();

/** In the ingredient's own unit, with two decimals at most: "2.5 kg". */
export const formatStockAmount = (amount: number, unit: string): string => withUnit(trimmed(amount, 2), unit);

/** In the ingredient's own unit, to the last gram: "0.004 kg". */
export const exactStockAmount = (amount: number, unit: string): string => withUnit(exactNumber(amount), unit);

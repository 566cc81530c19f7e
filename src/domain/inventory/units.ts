const SPELLINGS: Record<string, string> = {
  g: 'grams',
  gram: 'grams',
  kilogram: 'kg',
  kilograms: 'kg',
  l: 'liters',
  liter: 'liters',
  litre: 'liters',
  litres: 'liters',
  pc: 'pieces',
  pcs: 'pieces',
  piece: 'pieces',
};

/** A unit under its usual name ("kg", "grams", "liters", "ml", "pieces"); any other one in small letters. */
export function usualUnit(unit: string): string {
  const written = unit.trim().toLowerCase();
  return SPELLINGS[written] ?? written;
}

/** More spellings that staff type after a number. */
const TYPED: Record<string, string> = {
  kgs: 'kg',
  kilo: 'kg',
  kilos: 'kg',
  किलो: 'kg',
  किग्रा: 'kg',
  gm: 'grams',
  gms: 'grams',
  ग्राम: 'grams',
  ltr: 'liters',
  ltrs: 'liters',
  लीटर: 'liters',
  मिली: 'ml',
  nos: 'pieces',
  पीस: 'pieces',
};

function meantUnit(unit: string): string {
  const written = unit.trim().toLowerCase();
  return usualUnit(TYPED[written] ?? written);
}

/** Whether both are spellings of the same unit, like "gms" and "grams". */
export const isUnit = (written: string, unit: string): boolean => meantUnit(written) === meantUnit(unit);

/** For how many units `averagePurchasePrice` is: 1000 for grams and millilitres, else 1. */
export const unitsPerAverage = (unit: string): number =>
  ['grams', 'ml'].includes(usualUnit(unit)) ? 1000 : 1;

/** A unit in which a quantity may be typed. */
export interface StockEntryUnit {
  key: string;
  label: string;
  /** Typed quantity × this = quantity in the ingredient's own unit. */
  toBaseFactor: number;
}

const PAIRS: Record<string, readonly [StockEntryUnit, StockEntryUnit]> = {
  kg: [
    { key: 'kg', label: 'KG', toBaseFactor: 1 },
    { key: 'g', label: 'G', toBaseFactor: 0.001 },
  ],
  grams: [
    { key: 'grams', label: 'G', toBaseFactor: 1 },
    { key: 'kg', label: 'KG', toBaseFactor: 1000 },
  ],
  liters: [
    { key: 'liters', label: 'L', toBaseFactor: 1 },
    { key: 'ml', label: 'ML', toBaseFactor: 0.001 },
  ],
  ml: [
    { key: 'ml', label: 'ML', toBaseFactor: 1 },
    { key: 'liters', label: 'L', toBaseFactor: 1000 },
  ],
};

/** The ingredient's own unit comes first. */
export function stockEntryUnits(unit: string): readonly [StockEntryUnit, ...StockEntryUnit[]] {
  const key = unit.trim().toLowerCase();
  return PAIRS[key] ?? [{ key: key || 'unit', label: unit.trim().toUpperCase() || 'UNITS', toBaseFactor: 1 }];
}

export const defaultEntryUnit = (unit: string): StockEntryUnit => stockEntryUnits(unit)[0];

export const findEntryUnit = (unit: string, key: string): StockEntryUnit =>
  stockEntryUnits(unit).find((one) => one.key === key) ?? defaultEntryUnit(unit);

/** To 4 decimals, halves up. */
export const entryQtyToBase = (quantity: number, { toBaseFactor }: StockEntryUnit): number =>
  Number.isFinite(quantity) ? Math.round(quantity * toBaseFactor * 10_000) / 10_000 : 0;

import type { Material } from './types';
import { usualUnit } from './units';

/** So many of its units a material's average price is for: it is kept per kilogram or litre. */
export const unitsPerAverage = (unit: string): number =>
  ['grams', 'ml'].includes(usualUnit(unit)) ? 1000 : 1;

export const stockValue = ({
  unit,
  currentStock,
  averagePurchasePrice,
}: Pick<Material, 'unit' | 'currentStock' | 'averagePurchasePrice'>): number =>
  (currentStock * averagePurchasePrice) / unitsPerAverage(unit);

/*
 * Works out what the stock on hand is worth, converting from the price's unit to the material's
 * own.
 */
import { unitsPerAverage } from '@/domain/inventory/units';
import type { Material } from './types';

export const stockValue = ({
  unit,
  currentStock,
  averagePurchasePrice,
}: Pick<Material, 'unit' | 'currentStock' | 'averagePurchasePrice'>): number =>
  (currentStock * averagePurchasePrice) / unitsPerAverage(unit);

import type { StoredRecord } from '../core/store';
import type { Material } from './types';

/** A raw material without anything that makes it a particular one; nothing of it is in stock. */
export const blankMaterial: Omit<Material, keyof StoredRecord> = {
  name: '',
  name_en: '',
  name_hi: '',
  category: 'KITCHEN',
  unit: 'kg',
  ingredientType: 'measured',
  accuracyType: 'strict',
  allowAutoBlock: true,
  currentStock: 0,
  minThreshold: 0,
  dailyUsage: null,
  averagePurchasePrice: 0,
  lastPurchasePrice: 0,
  costPerUnit: 0,
  libraryKey: null,
  gstPct: null,
  hsnCode: null,
};

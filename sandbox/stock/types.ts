import type { PersonRef } from '../accounts/types';
import type { StoredRecord } from '../core/store';

/** A raw material. Quantities are in its own `unit`. */
export interface Material extends StoredRecord {
  name: string;
  name_en: string;
  name_hi: string;
  category: 'KITCHEN' | 'GROCERY' | 'READY_TO_SELL';
  unit: string;
  ingredientType: 'measured' | 'countable';
  accuracyType: 'ignore' | 'approximate' | 'strict';
  allowAutoBlock: boolean;
  currentStock: number;
  minThreshold: number;
  /** null: worked out from the deductions of the last 7 days. */
  dailyUsage: number | null;
  /** Rupees per kilogram or litre for materials in "grams" and "ml", else per unit. */
  averagePurchasePrice: number;
  /** Rupees per unit. */
  lastPurchasePrice: number;
  costPerUnit: number;
  libraryKey: string | null;
  gstPct: number | null;
  hsnCode: string | null;
}

/** What one serving of a dish takes of a material. */
export interface Mapping extends StoredRecord {
  menuItemId: string;
  rawMaterialId: string;
  quantity: number;
}

type MovementType = 'DEDUCTION' | 'PURCHASE' | 'WASTAGE' | 'ADJUSTMENT';

/** Exactly one for every change of a material's stock. */
export interface Movement extends StoredRecord {
  type: MovementType;
  /** Always positive; the two stock figures tell the direction. */
  quantity: number;
  previousStock: number;
  newStock: number;
  reason: string;
  /** A copy: the movement outlives its material. */
  rawMaterial: { _id: string; name: string; name_en: string; unit: string };
  order: { orderNumber: string } | null;
  changedBy: PersonRef | null;
}

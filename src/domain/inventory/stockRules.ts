/*
 * Decides from an ingredient's stock and minimum whether it is low, whether it blocks a dish and
 * how much of it to order. `buildPurchaseOrderSuggestions` brings the rules together: it picks
 * what is low or near its minimum, adds a quantity and sorts by how depleted it is. Stock that is
 * undefined has never been counted and is kept apart from 0, so it neither counts as low nor
 * blocks a dish.
 */
import type { RawMaterial } from './types';

/* Which stock is low, and how much to order. */

type Named = Partial<Pick<RawMaterial, 'name' | 'name_en'>>;

export const materialDisplayName = (material: Named | null | undefined): string =>
  (material?.name_en || material?.name || '').trim();

const CATEGORY_LABELS: Record<string, string> = {
  KITCHEN: 'Kitchen',
  GROCERY: 'Grocery',
  READY_TO_SELL: 'Ready to sell',
};

/**
 * An unknown category is shown as it is, an empty one as a dash.
 */
export const materialCategoryLabel = (category: string): string =>
  CATEGORY_LABELS[category] ?? (category || '—');

/**
 * Whatever is neither 'ignore' nor approximate counts as exact, an empty text too, and can
 * therefore block dishes.
 */
export const materialAccuracyLabel = (accuracyType: string): 'ignore' | 'approx' | 'exact' =>
  accuracyType === 'ignore' ? 'ignore' : /^approx(imate)?$/.test(accuracyType) ? 'approx' : 'exact';

type Stock = Pick<RawMaterial, 'currentStock' | 'minThreshold'>;

/** At or below the minimum, or at 0 without one. An ingredient that was never counted isn't low. */
export const isMaterialLowStock = ({ currentStock, minThreshold }: Stock): boolean =>
  currentStock !== undefined && currentStock <= Math.max(0, minThreshold);

/**
 * Also true for stock that is low, so low stock must be asked for first where the two are told
 * apart.
 */
const isNearMinStock = ({ currentStock, minThreshold }: Stock): boolean =>
  currentStock !== undefined && minThreshold > 0 && currentStock <= minThreshold * 1.1;

/** Whether there is too little for one serving. Only ingredients that are counted exactly block a dish. */
export const blocksDish = (material: RawMaterial, quantity: number): boolean =>
  material.allowAutoBlock &&
  materialAccuracyLabel(material.accuracyType) === 'exact' &&
  material.currentStock !== undefined &&
  material.currentStock < quantity;

/** From 0 to 1. */
export function stockRatio(stock: number, minimum: number): number {
  // A minimum of 0 would divide by zero; then any stock counts as full.
  if (minimum > 0) return Math.min(1, Math.max(0, stock / minimum));
  return stock > 0 ? 1 : 0;
}

export function suggestedReorderQuantity(material: RawMaterial): number {
  const { currentStock, minThreshold, unit, ingredientType } = material;
  if (currentStock === undefined) return 1;
  // Without a minimum it makes up for stock below 0: -2.5 gives 3, and 0 gives 1.
  if (minThreshold <= 0) return Math.max(1, Math.ceil(-currentStock));
  const isCounted = /^pieces?$/i.test(unit) || ingredientType === 'countable';
  const buffer = isCounted ? minThreshold : Math.round(minThreshold / 2);
  // What is missing plus the buffer, but at least the minimum. 4 of 10 kg gives 6 + 5 = 11; 11 of
  // 10 kg gives only the buffer of 5 and is raised to 10.
  return Math.max(Math.ceil(Math.max(0, minThreshold - currentStock) + buffer), minThreshold);
}

export interface PurchaseOrderSuggestion {
  material: RawMaterial;
  /** In the ingredient's unit. */
  suggestedQuantity: number;
  reason: 'low_stock' | 'near_min';
}

/** What to order next, the most depleted first. */
export function buildPurchaseOrderSuggestions(
  materials: readonly RawMaterial[],
  leftOut: ReadonlySet<string> = new Set(),
): PurchaseOrderSuggestion[] {
  // Stock at or above the minimum gives 1, so such ingredients come last, in the order they were
  // passed in.
  const ratioOf = ({ currentStock = 0, minThreshold }: RawMaterial) => stockRatio(currentStock, minThreshold);
  return materials
    .filter((material) => material._id && !leftOut.has(material._id))
    .filter((material) => isMaterialLowStock(material) || isNearMinStock(material))
    .map((material) => ({
      material,
      suggestedQuantity: suggestedReorderQuantity(material),
      reason: isMaterialLowStock(material) ? ('low_stock' as const) : ('near_min' as const),
    }))
    .sort((one, other) => ratioOf(one.material) - ratioOf(other.material));
}

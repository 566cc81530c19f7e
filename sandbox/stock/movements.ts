import { usualUnit } from '@/domain/inventory/units';
import type { PersonRef } from '../accounts/types';
import { conflict } from '../core/errors';
import type { World } from '../core/world';
import { materialNeeds, type Portions, tidy } from './recipes';
import type { Material, Movement } from './types';

interface StockChange {
  type: Movement['type'];
  reason: string;
  order?: { orderNumber: string };
  /** null: a guest's order, or the server itself. */
  by: PersonRef | null;
}

/**
 * The one way in which stock changes: it never falls below 0, and exactly one movement tells what was really added or
 * taken. Nothing added or taken: no movement.
 */
export function changeStock(
  world: World,
  material: Material,
  /** Negative: taken. */
  quantity: number,
  { type, reason, order, by }: StockChange,
): Movement | undefined {
  const previousStock = material.currentStock;
  const newStock = Math.max(0, tidy(previousStock + quantity));
  if (newStock === previousStock) return undefined;
  world.materials.patch(material, { currentStock: newStock });
  const { _id, restaurantId, name, name_en, unit } = material;
  return world.movements.insert({
    restaurantId,
    type,
    quantity: tidy(Math.abs(newStock - previousStock)),
    previousStock,
    newStock,
    reason,
    rawMaterial: { _id, name, name_en, unit },
    order: order ?? null,
    changedBy: by,
  });
}

/** Refuses a quantity that staff have counted in another unit than the material has by now. */
export function refuseOtherUnit({ name, unit }: Material, counted: string, advice: string): void {
  if (usualUnit(counted) === usualUnit(unit)) return;
  throw conflict(`${name} is measured in ${unit} now, not in ${counted}. ${advice}`);
}

/** Takes what the kitchen uses for these portions. */
export function deductForOrder(
  world: World,
  order: { restaurantId: string; orderNumber: string },
  portions: Portions[],
  by: StockChange['by'],
): void {
  const { restaurantId, orderNumber } = order;
  const needs = materialNeeds(portions, world.mappings.all(restaurantId));
  for (const [materialId, quantity] of needs) {
    const material = world.materials.find(restaurantId, materialId);
    if (!material || material.accuracyType === 'ignore') continue;
    const reason = `Order ${orderNumber}`;
    changeStock(world, material, -quantity, { type: 'DEDUCTION', reason, order: { orderNumber }, by });
  }
}

/*
 * Turns stored materials into what clients get, adding a daily usage drawn from the stock
 * movements of the last seven days. The usage is counted once for a whole list and then looked up
 * by material.
 */
import { asDecimals } from '../core/decimals';
import { dayMs } from '../core/time';
import type { World } from '../core/world';
import { tidy } from '../stock/recipes';
import type { Material, Movement } from '../stock/types';

/** At or below a minimum; without one, nothing left. */
export const isLow = ({ currentStock, minThreshold }: Pick<Material, 'currentStock' | 'minThreshold'>) =>
  currentStock <= Math.max(0, minThreshold);

export interface Usage {
  totalUsed: number;
  wastage: number;
}

/** What orders took and what was thrown away since a moment, by material. */
export function usageSince(movements: Movement[], sinceMs: number): Map<string, Usage> {
  const usage = new Map<string, Usage>();
  for (const { type, quantity, rawMaterial, createdAt } of movements) {
    const isUse = type === 'DEDUCTION';
    // Purchases and adjustments don't count as usage. A movement exactly at the given moment still
    // does.
    if ((!isUse && type !== 'WASTAGE') || Date.parse(createdAt) < sinceMs) continue;
    const { totalUsed, wastage } = usage.get(rawMaterial._id) ?? { totalUsed: 0, wastage: 0 };
    usage.set(rawMaterial._id, {
      totalUsed: tidy(totalUsed + (isUse ? quantity : 0)),
      wastage: tidy(wastage + (isUse ? 0 : quantity)),
    });
  }
  // A material without such movements has no entry, so callers need a fallback.
  return usage;
}

export function materialViews(world: World, restaurantId: string, materials: Material[]) {
  const usage = usageSince(world.movements.all(restaurantId), world.now() - 7 * dayMs);
  return materials.map(({ restaurantId, createdAt, dailyUsage, ...members }) => {
    const used = usage.get(members._id)?.totalUsed ?? 0;
    // A stored figure wins, even 0; otherwise 21 used in the week gives 3 a day.
    const view = { ...members, dailyUsage: dailyUsage ?? tidy(used / 7) };
    return asDecimals(world, view, ['averagePurchasePrice', 'lastPurchasePrice', 'costPerUnit']);
  });
}

/**
 * Goes through all movements of the restaurant on every call, so use materialViews for lists.
 */
export const materialView = (world: World, material: Material) =>
  materialViews(world, material.restaurantId, [material])[0]!;

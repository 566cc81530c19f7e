import { formatIndianNumber, formatWholeRupees } from '@/utils/money';
import { normalizeStockDisplay } from './quantities';
import { isMaterialLowStock } from './stockRules';
import type { MaterialCategory, RawMaterial } from './types';
import { unitsPerAverage } from './units';

/* What the stock is worth, how well it stands and how long it lasts. */

/** Rupees for one of the ingredient's units; 0 when no price is known. */
export function materialUnitCost(material: RawMaterial): number {
  const { averagePurchasePrice, lastPurchasePrice, costPerUnit, unit } = material;
  if (averagePurchasePrice > 0) return averagePurchasePrice / unitsPerAverage(unit);
  return Math.max(0, lastPurchasePrice > 0 ? lastPurchasePrice : costPerUnit);
}

export const materialInventoryValue = (material: RawMaterial): number =>
  Math.max(0, material.currentStock ?? 0) * materialUnitCost(material);

/** "₹1.30L", "₹2.5K", "₹820". */
export function formatCompactInr(amount: number): string {
  const value = Number.isFinite(amount) ? amount : 0;
  if (value >= 1e7) return `₹${(value / 1e7).toFixed(2)}Cr`;
  if (value >= 1e5) return `₹${(value / 1e5).toFixed(2)}L`;
  if (value >= 1e3) return `₹${(value / 1e3).toFixed(1)}K`;
  return `₹${formatIndianNumber(value, 0, 0)}`;
}

export const formatInrFull = (amount: number): string =>
  formatWholeRupees(Number.isFinite(amount) ? amount : 0);

export type StockHealth = 'critical' | 'low' | 'reorder_soon' | 'healthy';

export function stockHealthStatus(material: RawMaterial): StockHealth {
  const { currentStock = 0, minThreshold } = material;
  if (currentStock <= 0) return 'critical';
  if (isMaterialLowStock(material)) return 'low';
  return minThreshold > 0 && currentStock <= minThreshold * 1.15 ? 'reorder_soon' : 'healthy';
}

export const stockHealthLooks: Record<StockHealth, { label: string; tone: StockTone }> = {
  healthy: { label: 'Healthy', tone: 'success' },
  reorder_soon: { label: 'Reorder Soon', tone: 'warning' },
  low: { label: 'Low Stock', tone: 'warning' },
  critical: { label: 'Critical', tone: 'error' },
};

/** `colors[tone]` for bars and dots, `colors.badge[tone].text` for words. */
export type StockTone = 'success' | 'warning' | 'error';

/** Of a bar that shows the stock against its minimum. */
export function stockBarTone(ratio: number, stock: number): StockTone {
  if (stock <= 0 || ratio < 0.3) return 'error';
  return ratio >= 1 ? 'success' : 'warning';
}

export function stockDotTone(material: RawMaterial): StockTone {
  if (material.currentStock !== undefined && material.currentStock <= 0) return 'error';
  return isMaterialLowStock(material) ? 'warning' : 'success';
}

/** In percent. The bar is full at about one and a half times the minimum. */
export function stockFillPercent({ currentStock = 0, minThreshold }: RawMaterial): number {
  if (currentStock <= 0) return 0;
  if (minThreshold <= 0) return 100;
  return Math.min(100, Math.max(8, Math.round((currentStock / (minThreshold * 1.45)) * 100)));
}

/** Usage of a day: from the ingredient's record, else an average of the last week; null if both are missing. */
export function dailyUsageDisplay({ dailyUsage, unit }: RawMaterial, weeklyUsed = 0) {
  const daily = dailyUsage > 0 ? dailyUsage : weeklyUsed / 7;
  return daily > 0 ? { daily, display: `${normalizeStockDisplay(daily, unit).display}/day` } : null;
}

/** At least 1; null when nothing is left, or nothing is used. */
export function daysOfStockRemaining({ currentStock = 0, dailyUsage }: RawMaterial, daily = dailyUsage) {
  return currentStock > 0 && daily > 0 ? Math.max(1, Math.round(currentStock / daily)) : null;
}

export interface HubStats {
  totalItems: number;
  totalValue: number;
  criticalCount: number;
  lowStockCount: number;
  reorderSoonCount: number;
  healthyCount: number;
  /** Percent of the ingredients that are healthy. */
  healthScore: number;
  categoryCounts: Record<'ALL' | 'LOW' | MaterialCategory, number>;
}

export function computeHubStats(materials: readonly RawMaterial[]): HubStats {
  const counts: Record<StockHealth, number> = { critical: 0, low: 0, reorder_soon: 0, healthy: 0 };
  const categoryCounts = { ALL: materials.length, KITCHEN: 0, GROCERY: 0, READY_TO_SELL: 0, LOW: 0 };
  let totalValue = 0;
  for (const material of materials) {
    totalValue += materialInventoryValue(material);
    counts[stockHealthStatus(material)] += 1;
    if (isMaterialLowStock(material)) categoryCounts.LOW += 1;
    const category = material.category || 'KITCHEN';
    if (category === 'KITCHEN' || category === 'GROCERY' || category === 'READY_TO_SELL')
      categoryCounts[category] += 1;
  }
  const healthScore = materials.length > 0 ? Math.round((counts.healthy / materials.length) * 100) : 100;
  return {
    totalItems: materials.length,
    totalValue,
    criticalCount: counts.critical,
    lowStockCount: counts.low,
    reorderSoonCount: counts.reorder_soon,
    healthyCount: counts.healthy,
    healthScore,
    categoryCounts,
  };
}

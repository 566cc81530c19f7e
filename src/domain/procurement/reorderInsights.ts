/*
 * Puts the reorder suggestions for a stock list into one to three sentences: how many items, what
 * they would cost and how long the first one lasts; without suggestions there are none.
 */
import { buildPurchaseOrderSuggestions, materialDisplayName } from '@/domain/inventory/stockRules';
import type { RawMaterial } from '@/domain/inventory/types';
import { formatWholeRupees } from '@/utils/money';
import { pluralize } from '@/utils/timeFormatter';

export function buildInsightLines(materials: readonly RawMaterial[]): string[] {
  const suggestions = buildPurchaseOrderSuggestions(materials);
  const [first] = suggestions;
  if (!first) return [];
  const count = suggestions.length;
  const worth = suggestions.reduce(
    (sum, { material, suggestedQuantity }) =>
      sum + (material.lastPurchasePrice || material.costPerUnit) * suggestedQuantity,
    0,
  );
  const { currentStock = 0, dailyUsage } = first.material;
  // Rounded down but at least 1: a stock of 7 at 2 a day gives 3 days. With no daily usage the
  // result is unusable, and the check below leaves the sentence out.
  const days = Math.max(1, Math.floor(currentStock / dailyUsage));
  return [
    `${count} ${pluralize(count, 'item is', 'items are')} below reorder level`,
    ...(worth > 0 ? [`Recommended PO worth ${formatWholeRupees(worth)}`] : []),
    ...(dailyUsage > 0 && currentStock >= 0
      ? [
          `${materialDisplayName(first.material)} stock may finish in ${days} ${pluralize(days, 'day', 'days')}`,
        ]
      : []),
  ];
}

import { displayMenuItemName } from '@/domain/menu/displayNames';
import type { SoldItem } from '@/domain/reports/types';
import { useLanguage } from '@/i18n';
import { round2 } from '@/utils/money';
import { shareOf } from './payments';

export interface SoldItemRow extends SoldItem {
  displayName: string;
  /** The dish's part of the revenue in percent. */
  sharePct: number;
}

export function useTopItemsWithShare(items: readonly SoldItem[], revenue: number): SoldItemRow[] {
  const { language } = useLanguage();
  // Dishes are counted before discounts, so together they can exceed the revenue. Then their sum counts as 100 %.
  const whole = Math.max(revenue, round2(items.reduce((sum, item) => sum + item.revenue, 0)));
  return items.map((item) => ({
    ...item,
    displayName: displayMenuItemName(item, language),
    sharePct: shareOf(item.revenue, whole),
  }));
}

import { displayMenuItemName } from '@/domain/menu/displayNames';
import type { SoldItem } from '@/domain/reports/types';
import { useLanguage } from '@/i18n';
import { round2 } from '@/utils/money';
import { shareOf } from './payments';

export interface SoldItemRow extends SoldItem {
  displayName: string;
  /** Of the revenue, or of what these dishes brought in together where that is more; in percent. */
  sharePct: number;
}

export function useTopItemsWithShare(items: readonly SoldItem[], revenue: number): SoldItemRow[] {
  const { language } = useLanguage();
  // Before discounts dishes bring in more than the restaurant does.
  const whole = Math.max(revenue, round2(items.reduce((sum, item) => sum + item.revenue, 0)));
  return items.map((item) => ({
    ...item,
    displayName: displayMenuItemName(item, language),
    sharePct: shareOf(item.revenue, whole),
  }));
}

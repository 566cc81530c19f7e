import { displayMenuItemName } from '@/domain/menu/displayNames';
import type { SoldItem } from '@/domain/reports/types';
import { useLanguage } from '@/i18n';
import { shareOf } from './payments';

export interface SoldItemRow extends SoldItem {
  displayName: string;
  /** Of the revenue, in percent. */
  sharePct: number;
}

export function useTopItemsWithShare(items: readonly SoldItem[], revenue: number): SoldItemRow[] {
  const { language } = useLanguage();
  return items.map((item) => ({
    ...item,
    displayName: displayMenuItemName(item, language),
    sharePct: shareOf(item.revenue, revenue),
  }));
}

import { isRecord } from '@/utils/serverValues';
import { itemCategoryName } from './accessors';
import type { MenuCategory, MenuItem } from './types';

/** The name without invisible signs and doubled blanks. */
const normalizeCategoryDisplay = (name: string): string =>
  name
    .normalize('NFC')
    .replace(/[\u200b-\u200d\ufeff]/g, '')
    .replace(/\s+/g, ' ')
    .trim();

/** Equal for names that differ only in letter case or a plural's "s": to the staff they are one category. */
export function categoryStemForDedupe(name: string): string {
  const text = normalizeCategoryDisplay(name).toLowerCase();
  return text.length > 3 && /[^s]s$/.test(text) ? text.slice(0, -1) : text;
}

const nameOf = (category: unknown): string => String((isRecord(category) ? category.name : category) ?? '');

/** Nothing selected matches everything. */
export function menuCategoryMatches(category: unknown, selected: string | null | undefined): boolean {
  if (!selected) return true;
  const stem = categoryStemForDedupe(nameOf(category));
  return stem !== '' && stem === categoryStemForDedupe(selected);
}

const byName = new Intl.Collator(undefined, { sensitivity: 'base' });

/** Sorted, each category once. */
export function dedupeCategoryDisplayNames(names: readonly string[]): string[] {
  const shown = [...new Set(names.map(normalizeCategoryDisplay))].filter(Boolean).sort(byName.compare);
  const stems = new Set<string>();
  return shown.filter((name) => {
    const stem = categoryStemForDedupe(name);
    return !stems.has(stem) && stems.add(stem);
  });
}

/** The choices above the menu. */
export const categoryChips = (categories: readonly (MenuCategory | string)[] | undefined): string[] => [
  'All',
  ...dedupeCategoryDisplayNames((categories ?? []).map(nameOf)),
];

/** How many dishes each category has, by its stem. */
export function countByCategory(items: readonly MenuItem[]): Map<string, number> {
  const counts = new Map<string, number>();
  for (const item of items) {
    const stem = categoryStemForDedupe(itemCategoryName(item));
    if (stem) counts.set(stem, (counts.get(stem) ?? 0) + 1);
  }
  return counts;
}

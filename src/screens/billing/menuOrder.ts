/*
 * Sorts the menu for display and chooses a short list of best sellers from it. Both share one
 * popularity score and one comparison, so "Popular" and the quick picks rank dishes alike. They
 * differ on dishes that can't be sold: sorting moves paused ones to the end, while the quick picks
 * leave out what can't be ordered.
 */
import { itemId, itemIsAvailable } from '@/domain/menu/accessors';
import { shownPrice } from '@/domain/menu/options';
import { menuItemOrderable } from '@/domain/menu/stockStatus';
import type { MenuItem } from '@/domain/menu/types';

/* In which order the menu shows its dishes, and which it offers first. */

export const SORT_OPTIONS = [
  { key: 'default', label: 'Default' },
  { key: 'price-asc', label: 'Price: Low–High' },
  { key: 'price-desc', label: 'Price: High–Low' },
  { key: 'popular', label: 'Popular' },
] as const;

/**
 * Derived from the options, so a new key there fails to compile until `compare` has an entry for
 * it.
 */
export type SortKey = (typeof SORT_OPTIONS)[number]['key'];

/**
 * Turns loose data into a number that can be added: true gives 1, '12' gives 12, and undefined or
 * 'many' gives 0. A NaN here would upset the sort.
 */
const countOf = (value: unknown) => (Number.isFinite(Number(value)) ? Number(value) : 0);

/**
 * A dish marked popular with 4 orders scores 5, so the mark weighs as much as one order.
 */
export const popularityScore = ({ popular, orderCount }: MenuItem): number =>
  countOf(popular) + countOf(orderCount);

const compare: Record<Exclude<SortKey, 'default'>, (a: MenuItem, b: MenuItem) => number> = {
  'price-asc': (a, b) => shownPrice(a) - shownPrice(b),
  'price-desc': (a, b) => shownPrice(b) - shownPrice(a),
  popular: (a, b) => popularityScore(b) - popularityScore(a),
};

/** Paused dishes stand behind the others. */
export function arrangeMenu(items: readonly MenuItem[], sortKey: SortKey): readonly MenuItem[] {
  // `sort` works in place, so it gets a copy and the caller's list stays as it was.
  const sorted = sortKey === 'default' ? items : [...items].sort(compare[sortKey]);
  const paused = sorted.filter((item) => !itemIsAvailable(item));
  // With nothing paused the same array is returned, which for 'default' is the caller's own.
  return paused.length > 0 ? [...sorted.filter(itemIsAvailable), ...paused] : sorted;
}

const QUICK_PICKS = 8;

/** The dishes that sell best. */
export function pickQuickPicks(items: readonly MenuItem[], isInventoryOn: boolean): MenuItem[] {
  // A bestseller without any orders is let in too, but its score of 0 puts it behind those with a
  // count.
  const wanted = items.filter((item) => popularityScore(item) > 0 || item.isBestseller === true);
  const picks = new Map<string, MenuItem>();
  // `filter` has made a new array, so sorting it in place leaves `items` alone.
  for (const item of wanted.sort(compare.popular)) {
    if (picks.size === QUICK_PICKS) break;
    const id = itemId(item);
    // Dishes without an id or with one already picked are skipped and take up none of the eight
    // places. The Map keeps the order of insertion, so the result stays sorted.
    if (id && !picks.has(id) && menuItemOrderable(item, isInventoryOn)) picks.set(id, item);
  }
  return [...picks.values()];
}

import { itemCategoryLabel, itemId, itemIsVegTri, itemName, itemSection } from '@/domain/menu/accessors';
import { displayMenuItemName } from '@/domain/menu/displayNames';
import { shownPrice } from '@/domain/menu/options';
import { menuItemOrderable } from '@/domain/menu/stockStatus';
import type { MenuItem } from '@/domain/menu/types';
import type { AppLanguage } from '@/i18n';

export interface MenuFilters {
  search: string;
  diet: 'all' | 'veg' | 'nonveg';
  /** '' for all categories. */
  category: string;
}

export const NO_FILTERS: MenuFilters = { search: '', diet: 'all', category: '' };

export interface DishRow {
  id: string;
  item: MenuItem;
  /** The dish's place among the shown ones of its category, from 1. */
  rank: number;
  /** The shown dishes above and below it. Moving it swaps it with one of them. */
  above: MenuItem | undefined;
  below: MenuItem | undefined;
  isSwitching: boolean;
  isMoving: boolean;
  isLeaving: boolean;
}

interface SectionRow {
  id: string;
  section: string;
  isFirst: boolean;
}

export type MenuRow = DishRow | SectionRow;

const byText = new Intl.Collator();

/** The names of all categories, sorted. */
export const categoryLabels = (items: readonly MenuItem[]): string[] =>
  [...new Set(items.map(itemCategoryLabel))].sort(byText.compare);

/** `sorted` holds the dishes by their places. In Hindi the search looks at the translated names too. */
export function filterDishes(
  sorted: readonly MenuItem[],
  { search, diet, category }: MenuFilters,
  language: AppLanguage,
): readonly MenuItem[] {
  const text = search.trim().toLowerCase();
  const isVeg = diet === 'veg';
  const section = category.toUpperCase();
  return sorted.filter(
    (item) =>
      (!text ||
        itemName(item).toLowerCase().includes(text) ||
        (language === 'hi' && displayMenuItemName(item, language).toLowerCase().includes(text))) &&
      (diet === 'all' || itemIsVegTri(item) === isVeg) &&
      (!section || itemSection(item) === section),
  );
}

/** The dishes, with a heading for each category. `busy` is that of `useDishActions`. */
export function menuRows(items: readonly MenuItem[], busy: ReadonlySet<string>): MenuRow[] {
  const sections = new Map<string, MenuItem[]>();
  for (const item of items) {
    const section = itemSection(item);
    const dishes = sections.get(section);
    if (dishes) dishes.push(item);
    else sections.set(section, [item]);
  }
  const names = [...sections.keys()].sort(byText.compare);
  return names.flatMap((section, place): MenuRow[] => [
    { id: `section ${section}`, section, isFirst: place === 0 },
    ...sections.get(section)!.map((item, index, dishes) => {
      const id = itemId(item);
      return sameRow({
        id,
        item,
        rank: index + 1,
        above: dishes[index - 1],
        below: dishes[index + 1],
        isSwitching: busy.has(`switch ${id}`),
        isMoving: busy.has(`move ${id}`),
        isLeaving: busy.has(`delete ${id}`),
      });
    }),
  ]);
}

const known = new WeakMap<MenuItem, DishRow>();

/** Returns the old object if nothing has changed, so that the card isn't drawn again. */
function sameRow(row: DishRow): DishRow {
  const before = known.get(row.item);
  const names = Object.keys(row) as (keyof DishRow)[];
  if (before && names.every((name) => before[name] === row[name])) return before;
  known.set(row.item, row);
  return row;
}

export function menuFigures(items: readonly MenuItem[], isInventoryOn: boolean) {
  const active = items.filter((item) => menuItemOrderable(item, isInventoryOn)).length;
  const sum = items.reduce((total, item) => total + shownPrice(item), 0);
  return { active, paused: items.length - active, average: items.length > 0 ? sum / items.length : 0 };
}

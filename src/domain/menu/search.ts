import { itemCategoryName } from './accessors';
import { menuCategoryMatches } from './categories';
import { HINDI_NAME_FIELDS } from './displayNames';
import type { MenuItem } from './types';

/** Made once for each record: a letter typed looks through a thousand dishes. */
const texts = new WeakMap<MenuItem, string>();

function searchText(item: MenuItem): string {
  const known = texts.get(item);
  if (known !== undefined) return known;
  const record = item as Record<string, unknown>;
  const hindi = HINDI_NAME_FIELDS.map((field) => record[field]);
  const parts = [item.name, item.nameRoman, ...hindi, item.description, itemCategoryName(item), item.sku];
  const text = [...parts, item.price]
    .map((part) => String(part ?? ''))
    .join('\n')
    .toLowerCase();
  texts.set(item, text);
  return text;
}

/** The dishes of a category whose record holds every word of the search, in their order. */
export function findMenuItems(
  items: readonly MenuItem[],
  category: string | null | undefined,
  search: string,
): readonly MenuItem[] {
  const words = search.trim().toLowerCase().split(/\s+/).filter(Boolean);
  if (!category && words.length === 0) return items;
  return items.filter(
    (item) =>
      menuCategoryMatches(item.category, category) && words.every((word) => searchText(item).includes(word)),
  );
}

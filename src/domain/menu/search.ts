import { itemCategoryName } from './accessors';
import { menuCategoryMatches } from './categories';
import { HINDI_NAME_FIELDS } from './displayNames';
import type { MenuItem } from './types';

interface Texts {
  /** What people call the dish: its names and its code. */
  names: string;
  /** These, and all else that tells of it. */
  all: string;
}

/** Made once for each record: a letter typed looks through a thousand dishes. */
const known = new WeakMap<MenuItem, Texts>();

/** Without accents and the dot below Hindi letters, which not every keyboard has and not everybody types. */
const fold = (text: string) =>
  text
    .normalize('NFD')
    .replace(/[\u0300-\u036f\u093c]/g, '')
    .toLowerCase();

const textOf = (parts: readonly unknown[]) => fold(parts.map((part) => String(part ?? '')).join('\n'));

function textsOf(item: MenuItem): Texts {
  const made = known.get(item);
  if (made) return made;
  const record = item as Record<string, unknown>;
  const names = textOf([
    item.name,
    item.nameRoman,
    ...HINDI_NAME_FIELDS.map((field) => record[field]),
    item.sku,
  ]);
  const others = textOf([item.description, itemCategoryName(item), item.price]);
  const texts = { names, all: `${names}\n${others}` };
  known.set(item, texts);
  return texts;
}

/** To be called before somebody types: otherwise the first letter has to wait for it. */
export function prepareMenuSearch(items: readonly MenuItem[]): void {
  for (const item of items) textsOf(item);
}

/**
 * The dishes of a category whose record holds every word of the search, in their order. Those that are called so come
 * before those that only mention it.
 */
export function findMenuItems(
  items: readonly MenuItem[],
  category: string | null | undefined,
  search: string,
): readonly MenuItem[] {
  const words = fold(search).trim().split(/\s+/).filter(Boolean);
  if (!category && words.length === 0) return items;
  const called: MenuItem[] = [];
  const others: MenuItem[] = [];
  for (const item of items) {
    if (!menuCategoryMatches(item.category, category)) continue;
    const { names, all } = textsOf(item);
    if (words.every((word) => names.includes(word))) called.push(item);
    else if (words.every((word) => all.includes(word))) others.push(item);
  }
  return [...called, ...others];
}

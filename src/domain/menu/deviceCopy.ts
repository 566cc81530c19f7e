import { storage } from '@/platform/storage';
import { type StoredList, storedList } from '@/platform/storedList';
import { isRecord } from '@/utils/serverValues';
import { shareById } from '@/utils/shareById';
import { itemId } from './accessors';
import { pickMenuItemImageRaw } from './images';
import type { MenuCategory, MenuItem } from './types';

/* What the device keeps of each restaurant's menu, so that it sells from the first second on and without a network. */

/** Nothing can be done with a dish that can't be named to the server. */
export const isValidMenuItem = (value: unknown): value is MenuItem =>
  isRecord(value) && itemId(value).trim() !== '';

const copies = new Map<string, StoredList<MenuItem>>();

function copyOf(restaurantId: string): StoredList<MenuItem> {
  const id = restaurantId.trim();
  const copy =
    copies.get(id) ??
    storedList<MenuItem>({
      key: `@tavolex/menu_items_cache_v1/${id}`,
      envelope: ['{"items":', '}'],
      read: (stored) =>
        isRecord(stored) && Array.isArray(stored.items) ? stored.items.filter(isValidMenuItem) : [],
      ignoresBrokenText: true,
    });
  copies.set(id, copy);
  return copy;
}

export const loadMenuCache = async (restaurantId: string): Promise<readonly MenuItem[]> =>
  restaurantId
    ? copyOf(restaurantId)
        .load()
        .catch(() => [])
    : [];

/** A picture inside a record can be longer than all the rest of the menu. */
const withoutInlinePicture = (item: MenuItem): MenuItem =>
  pickMenuItemImageRaw(item).startsWith('data:') ? { ...item, image: undefined } : item;

/** Never fails: a device without room sells from the server's menu alone. */
async function change(
  restaurantId: string,
  make: (known: readonly MenuItem[]) => readonly MenuItem[],
): Promise<void> {
  if (!restaurantId) return;
  const copy = copyOf(restaurantId);
  // The same menu read again is not written again.
  const update = (finish: (items: readonly MenuItem[]) => readonly MenuItem[]) =>
    copy.update((known) => shareById(known, finish(make(known))));
  await update((items) => items)
    .catch(() => update((items) => items.map(withoutInlinePicture)))
    .catch(() => undefined);
}

/** Dishes that are known already keep their place. */
export function mergeAndSaveMenuCache(restaurantId: string, items: readonly MenuItem[]): Promise<void> {
  return change(restaurantId, (known) => uniqueMenuItems([...known, ...items]));
}

/** After the menu was read to its end: what isn't in it any more is gone. */
export function replaceMenuCache(restaurantId: string, items: readonly MenuItem[]): Promise<void> {
  return change(restaurantId, () => items);
}

/** Each dish once: at its first place, as its last record tells it. */
export function uniqueMenuItems(items: readonly MenuItem[]): MenuItem[] {
  return [...new Map(items.map((item) => [itemId(item), item])).values()];
}

const categoriesKey = (restaurantId: string) => `@tavolex/menu_categories_cache_v1/${restaurantId.trim()}`;

export async function loadCategoriesCache(restaurantId: string): Promise<MenuCategory[]> {
  if (!restaurantId) return [];
  try {
    const stored: unknown = JSON.parse((await storage.getItem(categoriesKey(restaurantId))) || 'null');
    return isRecord(stored) && Array.isArray(stored.categories) ? stored.categories : [];
  } catch {
    return [];
  }
}

export async function saveCategoriesCache(
  restaurantId: string,
  categories: readonly MenuCategory[],
): Promise<void> {
  if (!restaurantId) return;
  const text = JSON.stringify({ categories, savedAt: Date.now() });
  await storage.setItem(categoriesKey(restaurantId), text).catch(() => undefined);
}

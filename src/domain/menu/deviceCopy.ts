import { storage } from '@/platform/storage';
import { type StoredList, storedList } from '@/platform/storedList';
import { askTwice } from '@/utils/askTwice';
import { isRecord, listOf, membersOf, textOf } from '@/utils/serverValues';
import { shareById } from '@/utils/shareById';
import { itemId } from './accessors';
import { pickMenuItemImageRaw } from './images';
import type { MenuCategory, MenuItem } from './types';

/* What the device keeps of each restaurant's menu, so that it sells from the first second on and without a network. */

/** Nothing can be done with a dish that can't be named to the server. */
export const isValidMenuItem = (value: unknown): value is MenuItem =>
  isRecord(value) && itemId(value).trim() !== '';

/** The device reads no text back that is longer than 2 MB: each part of a large menu has a key of its own. */
const PART_SIZE = 500;

const parts = new Map<string, StoredList<MenuItem>>();

function partOf(restaurantId: string, place: number): StoredList<MenuItem> {
  const id = restaurantId.trim() + (place > 0 ? `/${place + 1}` : '');
  const part =
    parts.get(id) ??
    storedList<MenuItem>({
      key: `@tavolex/menu_items_cache_v1/${id}`,
      envelope: ['{"items":', '}'],
      read: (stored) =>
        listOf(membersOf(stored).items)
          .filter(isValidMenuItem)
          .filter(({ name }) => textOf(name) !== ''),
      ignoresBrokenText: true,
    });
  parts.set(id, part);
  return part;
}

async function readParts(restaurantId: string): Promise<(readonly MenuItem[])[]> {
  const read: (readonly MenuItem[])[] = [];
  for (;;) {
    const items = await partOf(restaurantId, read.length).load();
    if (items.length === 0) return read;
    read.push(items);
  }
}

let lastTurn: Promise<unknown> = Promise.resolve();

/** One after another, so that nobody reads a menu of which only some parts are new. */
function inTurn<Result>(work: () => Promise<Result>): Promise<Result> {
  const result = lastTurn.then(work);
  lastTurn = result.catch(() => undefined);
  return result;
}

export const loadMenuCache = async (restaurantId: string): Promise<readonly MenuItem[]> =>
  restaurantId
    ? inTurn(async () => uniqueMenuItems((await readParts(restaurantId)).flat())).catch(() => [])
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
  const update = async (finish: (items: readonly MenuItem[]) => readonly MenuItem[]) => {
    const before = await readParts(restaurantId);
    const known = before.flat();
    const items = shareById(known, finish(make(known)));
    const count = Math.max(before.length, Math.ceil(items.length / PART_SIZE));
    for (let place = 0; place < count; place += 1) {
      const part = items.slice(place * PART_SIZE, (place + 1) * PART_SIZE);
      // The same menu read again is not written again.
      await partOf(restaurantId, place).update((old) => shareById(old, part));
    }
  };
  await inTurn(() =>
    update((items) => items)
      .catch(() => update((items) => items.map(withoutInlinePicture)))
      .catch(() => undefined),
  );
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
    const stored = JSON.parse((await askTwice(() => storage.getItem(categoriesKey(restaurantId)))) || 'null');
    return listOf(membersOf(stored).categories);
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

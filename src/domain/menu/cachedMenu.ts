import { isRawMaterialManagementEnabled } from '@/domain/restaurant/settings';
import { changeCachedData } from '@/server/cache/cachedRows';
import { getQueryClient } from '@/server/cache/queryClientSingleton';
import { useAuthStore } from '@/server/session/authStore';
import { restaurantIdOf } from '@/server/session/authUser';
import { isRecord } from '@/utils/serverValues';
import { shareById } from '@/utils/shareById';
import { itemId } from './accessors';
import type { MenuCatalogPage } from './catalogue';
import type { MenuItem } from './types';

/* The lists of dishes that the cache holds: all that is written to them goes through here. */

interface MenuData {
  pages: MenuCatalogPage[];
}

export const isMenuData = (data: unknown): data is MenuData => isRecord(data) && Array.isArray(data.pages);

function changePages(restaurantId: string, change: (pages: MenuCatalogPage[]) => MenuCatalogPage[]): void {
  changeCachedData(['menu', restaurantId], (data) => {
    if (!isMenuData(data)) return data;
    const pages = change(data.pages);
    return pages.every((page, place) => page === data.pages[place]) ? data : { ...data, pages };
  });
}

/** Lays members over dishes, by their ids. What stays as it is stays the same object. */
export function withPatches(data: unknown, patches: ReadonlyMap<string, Partial<MenuItem>>): unknown {
  if (!isMenuData(data) || patches.size === 0) return data;
  const pages = data.pages.map((page) => {
    const items = page.items.map((item) => {
      const patch = patches.get(itemId(item));
      return patch ? shareById(item, { ...item, ...patch }) : item;
    });
    return items.some((item, place) => item !== page.items[place]) ? { ...page, items } : page;
  });
  return pages.some((page, place) => page !== data.pages[place]) ? { ...data, pages } : data;
}

/** A dish that no list knows yet comes first. */
export function upsertMenuItemInQueryCache(restaurantId: string, item: MenuItem): void {
  const id = itemId(item);
  changePages(restaurantId, (pages) => {
    const isKnown = pages.some(({ items }) => items.some((known) => itemId(known) === id));
    return pages.map((page, place) => {
      if (!isKnown) return place === 0 ? { ...page, items: [item, ...page.items] } : page;
      const items = page.items.map((known) => (itemId(known) === id ? { ...known, ...item } : known));
      return { ...page, items };
    });
  });
}

/** One that is gone from the menu. */
export function removeCachedDish(restaurantId: string, id: string): void {
  changePages(restaurantId, (pages) =>
    pages.map((page) => {
      const items = page.items.filter((item) => itemId(item) !== id);
      return items.length < page.items.length ? { ...page, items } : page;
    }),
  );
}

/** Reads the shown menu anew, and every other list when it is next shown. */
export async function refreshMenuQueries(restaurantId: string): Promise<void> {
  await getQueryClient()?.invalidateQueries({ queryKey: ['menu', restaurantId] });
}

const OLD_MS = 10 * 60_000;

/**
 * For whoever comes back to the menu: other devices sell ingredients out and take deliveries in, and nothing tells of the
 * dishes that are blocked or free by that. After a delivery or a shortage of this device it is read at once.
 */
export function refreshOldMenu(): void {
  const { user } = useAuthStore.getState();
  if (!isRawMaterialManagementEnabled(user)) return;
  const isOld = ({ state }: { state: { dataUpdatedAt: number } }) =>
    Math.abs(Date.now() - state.dataUpdatedAt) > OLD_MS;
  void getQueryClient()?.refetchQueries(
    { queryKey: ['menu', restaurantIdOf(user)], type: 'active', predicate: isOld },
    { cancelRefetch: false },
  );
}

import type { Query } from '@tanstack/react-query';
import { isRawMaterialManagementEnabled } from '@/domain/restaurant/settings';
import { changeCachedData, patchRows } from '@/server/cache/cachedRows';
import { getQueryClient } from '@/server/cache/queryClientSingleton';
import { useAuthStore } from '@/server/session/authStore';
import { restaurantIdOf } from '@/server/session/authUser';
import { msSince } from '@/utils/msSince';
import { isRecord } from '@/utils/serverValues';
import { itemId } from './accessors';
import type { MenuCatalogPage } from './catalogue';
import type { MenuItem } from './types';

/* The lists of dishes that the cache holds: all that is written to them goes through here. */

interface MenuData {
  pages: MenuCatalogPage[];
}

const isMenuData = (data: unknown): data is MenuData => isRecord(data) && Array.isArray(data.pages);

function changePages(restaurantId: string, change: (pages: MenuCatalogPage[]) => MenuCatalogPage[]): void {
  changeCachedData(['menu', restaurantId], (data) => {
    if (!isMenuData(data)) return data;
    const pages = change(data.pages);
    return pages.every((page, place) => page === data.pages[place]) ? data : { ...data, pages };
  });
}

/** The dishes as they are shown. */
export function cachedDishes(restaurantId: string): readonly MenuItem[] {
  const lists = getQueryClient()?.getQueriesData({ queryKey: ['menu', restaurantId] }) ?? [];
  const menu = lists.map(([, data]) => data).find(isMenuData);
  return menu?.pages.flatMap(({ items }) => items) ?? [];
}

/** Shows dishes in other places before the server hears of it. Returns the undo. */
export function showPlaces(restaurantId: string, places: ReadonlyMap<string, number>): () => void {
  return patchRows<MenuItem>(
    (change) =>
      changePages(restaurantId, (pages) =>
        pages.map((page) => {
          const items = change(page.items);
          return items === page.items ? page : { ...page, items };
        }),
      ),
    (item) => {
      const sortOrder = places.get(itemId(item));
      return sortOrder === undefined ? item : { ...item, sortOrder };
    },
  );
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

/** Reads the shown menu anew, and every other list when it is next shown. */
export async function refreshMenuQueries(restaurantId: string): Promise<void> {
  await getQueryClient()?.invalidateQueries({ queryKey: ['menu', restaurantId] });
}

const OLD_MS = 10 * 60_000;

/**
 * For whoever comes back to the menu. Other devices sell ingredients out and take deliveries in, and no event tells which
 * dishes that blocks or frees. After a delivery or a shortage of this device the menu is read at once.
 */
export function refreshOldMenu(): void {
  const { user } = useAuthStore.getState();
  if (!isRawMaterialManagementEnabled(user)) return;
  const isOld = ({ state: { isInvalidated, dataUpdatedAt } }: Query) =>
    isInvalidated || msSince(dataUpdatedAt) > OLD_MS;
  void getQueryClient()?.refetchQueries(
    { queryKey: ['menu', restaurantIdOf(user)], type: 'active', predicate: isOld },
    { cancelRefetch: false },
  );
}

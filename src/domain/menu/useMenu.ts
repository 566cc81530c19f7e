import { type QueryKey, useInfiniteQuery, useQuery, useQueryClient } from '@tanstack/react-query';
import { useEffect, useMemo, useState } from 'react';
import { isRawMaterialManagementEnabled } from '@/domain/restaurant/settings';
import { useAuthStore } from '@/server/session/authStore';
import { categoriesQuery, hydrateMenuBillingCache, type MenuCatalogPage, menuQuery } from './catalogue';
import { categoryChips } from './categories';
import { mergeAndSaveMenuCache, replaceMenuCache, uniqueMenuItems } from './deviceCopy';
import { findMenuItems } from './search';
import type { MenuItem } from './types';

const NO_ITEMS: MenuItem[] = [];

/**
 * The restaurant's dishes, of one category and with a search text if they are given. The device's copy is there at once,
 * then the menu is read to its end.
 */
export function useMenuItems(
  restaurantId: string | null | undefined,
  category: string | null = null,
  search = '',
) {
  const id = restaurantId ?? '';
  const ingredientCheck = useAuthStore(({ user }) => isRawMaterialManagementEnabled(user));
  const options = menuQuery(id, ingredientCheck);
  const isCopyRead = useDeviceCopy(id, options.queryKey);
  const query = useInfiniteQuery({ ...options, enabled: id !== '' && isCopyRead });
  const { data, isFetching, isError, fetchNextPage } = query;

  // One page after the other; a failed one is asked for again with the whole menu.
  const next = isFetching || isError ? undefined : data?.pages.at(-1)?.nextPage;
  useEffect(() => {
    if (next !== undefined) void fetchNextPage({ cancelRefetch: false });
  }, [next, fetchNextPage]);
  useEffect(() => {
    if (data) keepOnDevice(id, data.pages);
  }, [id, data]);

  const all = useMemo(
    () => (data ? uniqueMenuItems(data.pages.flatMap(({ items }) => items)) : NO_ITEMS),
    [data],
  );
  const items = useMemo(() => findMenuItems(all, category, search), [all, category, search]);
  return {
    items,
    /** All dishes, whatever the category and the search. */
    all,
    catalogTotal: data?.pages.find(({ menuCatalogTotal }) => menuCatalogTotal != null)?.menuCatalogTotal,
    isLoading: all.length === 0 && id !== '' && (!isCopyRead || query.isLoading),
    isFetching,
    isSuccess: query.isSuccess,
    hasNextPage: query.hasNextPage,
    isFetchingNextPage: query.isFetchingNextPage,
    fetchNextPage,
    refetch: query.refetch,
    error: all.length === 0 ? query.error : null,
    /** A page didn't come: dishes are missing, and nobody asks for them again by itself for a while. */
    isCutShort: isError && !isFetching && query.hasNextPage,
    /** Shown from the device, because the server couldn't be asked. */
    isOfflineCached: isError && data?.pages.some(({ isSaved }) => isSaved) === true,
  };
}

/**
 * True when there is data, or the device has none. Only then is the server asked: its first page would otherwise replace the
 * whole menu of the device.
 */
function useDeviceCopy(restaurantId: string, queryKey: QueryKey): boolean {
  const client = useQueryClient();
  const [readFor, setReadFor] = useState<string | null>(null);
  const isKnown = client.getQueryData(queryKey) !== undefined;
  useEffect(() => {
    if (isKnown || !restaurantId) return;
    let isCurrent = true;
    void hydrateMenuBillingCache(client, restaurantId).then(() => isCurrent && setReadFor(restaurantId));
    return () => {
      isCurrent = false;
    };
  }, [client, restaurantId, isKnown]);
  return isKnown || readFor === restaurantId;
}

/** What was written already: several screens show the same menu. */
const kept = new WeakSet<readonly MenuCatalogPage[]>();

function keepOnDevice(restaurantId: string, pages: readonly MenuCatalogPage[]): void {
  if (kept.has(pages) || pages.every(({ isSaved }) => isSaved)) return;
  kept.add(pages);
  const items = uniqueMenuItems(pages.flatMap((page) => page.items));
  const isWhole = pages.at(-1)?.nextPage === undefined && items.length > 0;
  void (isWhole ? replaceMenuCache : mergeAndSaveMenuCache)(restaurantId, items);
}

export function useCategories(restaurantId: string | null | undefined) {
  const id = restaurantId ?? '';
  const options = categoriesQuery(id);
  const isCopyRead = useDeviceCopy(id, options.queryKey);
  const query = useQuery({ ...options, enabled: id !== '' && isCopyRead });
  const { data, isLoading, isError, refetch } = query;
  return {
    data,
    isLoading: data === undefined && id !== '' && (!isCopyRead || isLoading),
    isError,
    refetch,
  };
}

/** "All" and the restaurant's categories, as chips to choose from. */
export function useCategoryChipsList(restaurantId: string | null | undefined) {
  const { data, isLoading } = useCategories(restaurantId);
  return { chips: useMemo(() => categoryChips(data), [data]), isLoading };
}

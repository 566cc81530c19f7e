import type { InfiniteData } from '@tanstack/react-query';
import { changeCachedData } from '@/server/cache/cachedRows';
import { refetchLists } from '@/server/cache/refetchLists';
import { useAuthStore } from '@/server/session/authStore';
import { restaurantIdOf } from '@/server/session/authUser';

/**
 * For whatever changes stock: reads ingredients, movements, usage, recipes and the menu anew. Else dishes stay blocked at
 * the till after their ingredients have come.
 */
export function refreshStock(): void {
  readMovementsFromTheTop();
  refetchLists('raw-materials', 'inventory', ['menu', restaurantIdOf(useAuthStore.getState().user)]);
}

/** A long history would otherwise be read again page by page. */
export function readMovementsFromTheTop(): void {
  changeCachedData(['stock-transactions'], (data) => {
    const { pages, pageParams } = data as InfiniteData<unknown>;
    return pages.length > 1 ? { pages: pages.slice(0, 1), pageParams: pageParams.slice(0, 1) } : data;
  });
  refetchLists('stock-transactions');
}

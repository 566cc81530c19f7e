import type { InfiniteData } from '@tanstack/react-query';
import { changeCachedData } from '@/server/cache/cachedRows';
import { getQueryClient } from '@/server/cache/queryClientSingleton';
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

/** An ingredient may block or free dishes: whoever comes back to the menu reads it anew, once for all that was counted. */
export function refreshMenuLater(): void {
  const queryKey = ['menu', restaurantIdOf(useAuthStore.getState().user)];
  void getQueryClient()?.invalidateQueries({ queryKey, refetchType: 'none' });
}

/** A long history would otherwise be read again page by page. */
export function readMovementsFromTheTop(): void {
  changeCachedData(['stock-transactions'], (data) => {
    const { pages, pageParams } = data as InfiniteData<unknown>;
    return pages.length > 1 ? { pages: pages.slice(0, 1), pageParams: pageParams.slice(0, 1) } : data;
  });
  refetchLists('stock-transactions');
}

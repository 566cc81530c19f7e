import type { InfiniteData } from '@tanstack/react-query';
import { changeCachedData } from '@/server/cache/cachedRows';
import { getQueryClient } from '@/server/cache/queryClientSingleton';
import { refetchLists } from '@/server/cache/refetchLists';
import { useAuthStore } from '@/server/session/authStore';
import { restaurantIdOf } from '@/server/session/authUser';

/**
 * Call it after every change of stock. It reads ingredients, movements, usage, recipes and the menu anew: else dishes stay
 * blocked at the till after their ingredients have come.
 */
export function refreshStock(): void {
  readMovementsFromTheTop();
  refetchLists('raw-materials', 'inventory', ['menu', restaurantIdOf(useAuthStore.getState().user)]);
}

/** Stock blocks or frees dishes. While many ingredients are counted, the menu is read once, when somebody returns to it. */
export function refreshMenuLater(): void {
  const queryKey = ['menu', restaurantIdOf(useAuthStore.getState().user)];
  void getQueryClient()?.invalidateQueries({ queryKey, refetchType: 'none' });
}

/** Forgets all pages but the first: else a refetch would read a long history again, page by page. */
export function readMovementsFromTheTop(): void {
  changeCachedData(['stock-transactions'], (data) => {
    const { pages, pageParams } = data as InfiniteData<unknown>;
    return pages.length > 1 ? { pages: pages.slice(0, 1), pageParams: pageParams.slice(0, 1) } : data;
  });
  refetchLists('stock-transactions');
}

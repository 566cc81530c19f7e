import { useInfiniteQuery } from '@tanstack/react-query';
import { orderAPI } from '@/domain/orders/api';
import { EVERY_ORDER } from '@/domain/orders/ordersTab';
import { PAGE_SIZE } from '@/domain/orders/pages';
import { readOrderList } from '@/domain/orders/replies';
import { isOfLastHours } from '@/domain/orders/rules/listedHours';
import { isWaitingOrder } from '@/domain/orders/rules/tabs';
import type { OrdersTabBundle, PosOrder } from '@/domain/orders/types';
import { dueIn } from '@/server/cache/dueIn';
import { pageByPage } from '@/server/cache/pageByPage';
import { entityId } from '@/utils/ids';
import { unwrapPaginated } from '@/utils/serverValues';

/**
 * Whether ended orders of the last `hours` are missing: of a day the server gives the newest `PAGE_SIZE` of each tab, and
 * of the older ones only those that still wait.
 */
export function lacksEndedOrders(
  { counts, hoursAgo }: OrdersTabBundle,
  listed: readonly PosOrder[],
  hours: number,
): boolean {
  const countOf = (last: number) => listed.filter((order) => isOfLastHours(order, last)).length;
  return countOf(hours) >= PAGE_SIZE && counts.total > countOf(hoursAgo);
}

const HALF_HOUR_MS = 30 * 60_000;

/**
 * The orders of the last hours page by page, for a day on which the orders tab has only the newest. A list reads
 * them once somebody has scrolled through those. The key doesn't begin with "orders": each event goes through all
 * lists there.
 */
export const useEarlierOrders = (hoursAgo: number, subscribed: boolean) =>
  useInfiniteQuery({
    ...pageByPage<PosOrder>(),
    queryKey: ['earlier-orders', hoursAgo],
    queryFn: async ({ pageParam: page }) => {
      const { data } = await orderAPI.getOrdersList({ ...EVERY_ORDER, hoursAgo, page, includeTotal: '1' });
      return { ...unwrapPaginated(data, page), items: readOrderList(data) };
    },
    subscribed,
    enabled: ({ state }) => state.data !== undefined,
    // As new orders come, ended ones leave the orders tab: read again in time, these pages have them.
    staleTime: HALF_HOUR_MS,
    gcTime: HALF_HOUR_MS,
    refetchInterval: (query) => dueIn(query, HALF_HOUR_MS),
  });

/**
 * Adds the earlier orders that have ended. The newest come with all that still wait: any other one only seems to, in
 * an old copy.
 */
export function withEarlierOrders(
  newest: readonly PosOrder[],
  earlier: readonly PosOrder[] | undefined,
): readonly PosOrder[] {
  if (!earlier) return newest;
  const known = new Set(newest.map(entityId));
  return [...newest, ...earlier.filter((order) => !known.has(entityId(order)) && !isWaitingOrder(order))];
}

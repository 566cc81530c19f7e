import type { QueryClient } from '@tanstack/react-query';
import { entityId } from '@/utils/ids';
import { isOlderCopy, isOrdersTabData } from './cachedOrders';
import { isMainPosOrdersCacheKey } from './keys';
import { isCustomerQrPendingAccept } from './rules/acceptance';
import type { PosOrder } from './types';

type Cache = QueryClient | null | undefined;

function orderLists(cache: Cache, isWanted: typeof isMainPosOrdersCacheKey = () => true): PosOrder[][] {
  return (cache?.getQueriesData({ queryKey: ['orders'] }) ?? [])
    .filter(([key]) => isWanted(key))
    .map(([, data]) => (isOrdersTabData(data) ? data.allOrders : data))
    .filter((data) => Array.isArray(data));
}

/** Every cached order once, its newest copy filled up from the older ones. */
export function getMergedOrdersFromQueryCache(cache: Cache): PosOrder[] {
  return [...mergeCopies(orderLists(cache), (older, newer) => ({ ...older, ...newer })).values()];
}

/** Each order of the lists once, in its newest copy; of two that are as new, the one in the later list. */
export const newestCopies = (...lists: PosOrder[][]): PosOrder[] => [
  ...mergeCopies(lists, (_older, newer) => newer).values(),
];

function mergeCopies(
  lists: PosOrder[][],
  merge: (older: PosOrder, newer: PosOrder) => PosOrder,
): Map<string, PosOrder> {
  const merged = new Map<string, PosOrder>();
  for (const order of lists.flat()) {
    const id = entityId(order);
    const known = merged.get(id);
    if (id && known !== order) {
      merged.set(id, !known ? order : isOlderCopy(order, known) ? merge(order, known) : merge(known, order));
    }
  }
  return merged;
}

/** The longest cached list of the restaurant's orders. */
export function getCachedOrdersListForBadge(cache: Cache): PosOrder[] {
  return orderLists(cache, isMainPosOrdersCacheKey).reduce(
    (longest, list) => (list.length > longest.length ? list : longest),
    [],
  );
}

/** Guests' orders that wait for staff. A list that has not been fetched for a while may still show one as waiting. */
export function listGuestQrPendingInQueryCache(cache: Cache): PosOrder[] {
  return newestCopies(...orderLists(cache, isMainPosOrdersCacheKey)).filter(isCustomerQrPendingAccept);
}

/** How many new online orders the server last told of, 999 at most. */
export function countOnlineOrdersNewFromQueryCache(cache: Cache): number {
  const summaries = cache?.getQueriesData<{ counts?: { new?: unknown } }>({
    queryKey: ['online-orders', 'summary'],
  });
  const counts = (summaries ?? []).map(([, summary]) => Number(summary?.counts?.new));
  return Math.min(999, Math.floor(counts.find((count) => Number.isFinite(count) && count > 0) ?? 0));
}

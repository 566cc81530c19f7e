import { type QueryClient, useQuery, useQueryClient } from '@tanstack/react-query';
import { onlineListKey } from '@/domain/orders/keys';
import { readOrderList } from '@/domain/orders/replies';
import { isOfLastHours } from '@/domain/orders/rules/listedHours';
import { filterOnlineCustomerOrders, type OnlineOrderFilter } from '@/domain/orders/rules/onlineOrders';
import { isWaitingOrder } from '@/domain/orders/rules/tabs';
import type { PosOrder } from '@/domain/orders/types';
import { ordersTabQuery } from '@/domain/orders/useOrderLists';
import { entityId } from '@/utils/ids';
import { formatDecimal, membersOf } from '@/utils/serverValues';
import { shareById } from '@/utils/shareById';
import { onlineOrdersAPI } from './api';
import { fetchOrdersForOnlineFallback, isOnlineOrdersApiUnavailable } from './fallback';

/** Orders that guests placed themselves, the newest first. */
export interface OnlineOrdersPage {
  rows: PosOrder[];
  /** How many there are, also beyond these rows. */
  total: number;
}

const LIMIT = 100;

async function fetchPage(client: QueryClient, filter: OnlineOrderFilter): Promise<OnlineOrdersPage> {
  const { hoursAgo = 24, channel = 'all', status, search } = filter;
  try {
    const params = { hoursAgo, channel, status, search, limit: LIMIT };
    const { data: body } = await onlineOrdersAPI.list(params);
    const newest = readOrderList(body);
    const rows = [...newest, ...olderWaiting(client, filter, newest)];
    return { rows, total: formatDecimal(membersOf(body).total) };
  } catch (error) {
    if (!isOnlineOrdersApiUnavailable(error)) throw error;
    const rows = filterOnlineCustomerOrders(await fetchOrdersForOnlineFallback(client, hoursAgo), filter);
    return { rows, total: rows.length };
  }
}

/**
 * What still waits behind a hundred newer orders, or since before these hours: the server doesn't give it, but the orders
 * tab knows it.
 */
function olderWaiting(
  client: QueryClient,
  filter: OnlineOrderFilter,
  newest: readonly PosOrder[],
): PosOrder[] {
  const { hoursAgo = 24 } = filter;
  const listed = new Set(newest.map(entityId));
  const known = client.getQueryData(ordersTabQuery(24).queryKey)?.allOrders ?? [];
  const waiting = known.filter(
    (order) =>
      isWaitingOrder(order) &&
      !listed.has(entityId(order)) &&
      (newest.length >= LIMIT || !isOfLastHours(order, hoursAgo)),
  );
  return filterOnlineCustomerOrders(waiting, filter);
}

/** Until the server answers a new filter, what is known without one: a tap on a chip shows at once what it stands for. */
function knownRows(client: QueryClient, filter: OnlineOrderFilter): OnlineOrdersPage | undefined {
  const all = client.getQueryData<OnlineOrdersPage>(onlineListKey({ hoursAgo: filter.hoursAgo }));
  const rows = filterOnlineCustomerOrders(all?.rows ?? [], filter);
  return rows.length > 0 ? { rows, total: rows.length } : undefined;
}

export function useOnlineOrdersList({
  enabled = true,
  ...filter
}: OnlineOrderFilter & { enabled?: boolean }) {
  const client = useQueryClient();
  return useQuery({
    queryKey: onlineListKey(filter),
    queryFn: () => fetchPage(client, filter),
    placeholderData: () => knownRows(client, filter),
    refetchInterval: 20_000,
    staleTime: 8_000,
    structuralSharing: shareById,
    enabled,
  });
}

import { keepPreviousData, type Query, queryOptions, useQuery } from '@tanstack/react-query';
import { useBusinessDayStore } from '@/domain/businessDay/businessDayStore';
import { clearOrdersDeltaStorage } from '@/domain/businessDay/ordersDeltaStorage';
import { isDayReady, useBusinessDay } from '@/domain/businessDay/useBusinessDay';
import { dueIn } from '@/server/cache/dueIn';
import { answeredData } from '@/server/cache/lastKnown';
import { refetchLists } from '@/server/cache/refetchLists';
import { getSocket } from '@/server/realtime/socket';
import { entityId } from '@/utils/ids';
import { pause } from '@/utils/pause';
import { unwrapData } from '@/utils/serverValues';
import { shareById } from '@/utils/shareById';
import { orderAPI } from './api';
import { isOrdersTabData, type OrdersTabData } from './cachedOrders';
import { orderKeys } from './keys';
import { findOlderUnpaid, keepForNextStart, keepOlderUnpaid, recallOlderOrders } from './olderUnpaid';
import { EVERY_ORDER, fetchOrdersTabBundleData } from './ordersTab';
import { readOrderList } from './replies';
import { normalizeSourceKey } from './rules/channels';
import { WEEK_HOURS } from './rules/listedHours';
import { isOrderInActivePrimaryTab } from './rules/tabs';
import type { PosOrder } from './types';

const HALF_HOUR_MS = 30 * 60_000;

/** Events keep a list of orders up to date once it has been read, also while nobody looks at it. */
const isLive = ({ state }: Pick<Query, 'state'>) => getSocket().connected && state.status === 'success';

/** For lists that events change. */
export const keptByEvents = {
  staleTime: (query: Pick<Query, 'state'>) => (isLive(query) ? HALF_HOUR_MS : 30_000),
  gcTime: HALF_HOUR_MS,
  refetchOnWindowFocus: false,
  // A list that is known to be out of date is read as soon as a screen shows it, not at the next interval.
  refetchOnMount: (query: Pick<Query, 'state'>) => query.state.isInvalidated,
} as const;

const liveList = {
  ...keptByEvents,
  refetchInterval: (query: Pick<Query, 'state'>) => dueIn(query, isLive(query) ? HALF_HOUR_MS : 45_000),
  placeholderData: keepPreviousData,
  structuralSharing: shareStored,
} as const;

/**
 * The query library also passes what `select` returns through here. That is made of shared rows already and stays as it is:
 * comparing it would make a second copy, which every event would have to go through, and which grows all day.
 */
function shareStored(previous: unknown, next: unknown): unknown {
  return Array.isArray(next) || isOrdersTabData(next) ? shareById(previous, next) : next;
}

/** The orders of the last hours, as the orders tab has them, for all who need them. */
export const ordersTabQuery = (hoursAgo: number) =>
  queryOptions({
    ...liveList,
    queryKey: orderKeys.tab(hoursAgo),
    queryFn: async ({ client, queryKey }) => {
      clearOrdersDeltaStorage();
      const isFirst = !answeredData(queryKey);
      const [newest] = await Promise.all([
        fetchOrdersTabBundleData(hoursAgo),
        isFirst && recallOlderOrders(),
      ]);
      // Reading and comparing some megabytes takes a cheap tablet several pictures. A tap goes in between.
      await pause(0);
      void findOlderUnpaid(client, queryKey, newest, hoursAgo);
      const known = answeredData<OrdersTabData>(queryKey);
      const orders = keepOlderUnpaid(known, newest, hoursAgo);
      keepTablesInStep(known?.allOrders, orders.allOrders);
      keepForNextStart(orders);
      await pause(0);
      return orders;
    },
  });

/** The orders of the last hours, sorted as the orders tab shows them, and all of them in one list. */
export function useOrdersTabBundle(hoursAgo = 24, { subscribed = true }: { subscribed?: boolean } = {}) {
  return useQuery({ ...ordersTabQuery(hoursAgo), select: selectTab, subscribed });
}

const selectTab = ({ bundle, allOrders }: OrdersTabData) => ({ bundle, orders: allOrders });

/** The orders of the last week. Filters replace the parameters of the same name. */
export function useOrders(
  filters: Record<string, unknown> = {},
  { enabled = true }: { enabled?: boolean } = {},
) {
  return useQuery({
    ...liveList,
    queryKey: orderKeys.list(filters),
    queryFn: async ({ queryKey }) => {
      clearOrdersDeltaStorage();
      const { data } = await orderAPI.getOrdersList({
        ...EVERY_ORDER,
        includeTotal: '0',
        hoursAgo: WEEK_HOURS,
        ...filters,
      });
      const orders = readOrderList(data);
      keepTablesInStep(answeredData<PosOrder[]>(queryKey), orders);
      return orders;
    },
    enabled,
  });
}

/**
 * Fetches the tables anew when a fetched list shows that a guest's order has begun or ended, for the tables' tiles show it
 * too. What this device did, or an event told, is in the known list already: the tables were fetched for it then.
 */
function keepTablesInStep(known: PosOrder[] | undefined, fetched: PosOrder[]): void {
  // The first list has nothing to be compared with, and the tables are loaded with it.
  if (!known || activeGuestOrderIds(known) === activeGuestOrderIds(fetched)) return;
  refetchLists('tables');
}

const activeGuestOrderIds = (orders: PosOrder[]) =>
  orders
    .filter((order) => normalizeSourceKey(order) === 'qr' && isOrderInActivePrimaryTab(order))
    .map(entityId)
    .filter((id) => id !== '')
    .sort()
    .join(',');

/** The figures of the open business day, or of all time while there is none. */
export async function fetchOrdersSummary(): Promise<Record<string, unknown>> {
  const day = useBusinessDayStore.getState();
  const params = { businessDayId: day.businessDay?._id ?? null, businessDate: day.businessDate };
  const { data } = await orderAPI.getOrdersSummary(isDayReady(day) ? params : { scope: 'all' });
  return unwrapData(data);
}

export function useOrdersSummary() {
  const { businessDayId, businessDate } = useBusinessDay();
  return useQuery({
    queryKey: orderKeys.summary(businessDayId, businessDate),
    queryFn: fetchOrdersSummary,
    staleTime: 45_000,
    gcTime: 180_000,
    refetchOnWindowFocus: false,
  });
}

/** The orders that a table has had on the open business day. */
export function useTableOrders(tableId: string | null) {
  const { businessDayId, businessDate, isReady } = useBusinessDay();
  return useQuery({
    queryKey: orderKeys.table(tableId, businessDayId, businessDate),
    queryFn: async () => {
      const { data } = await orderAPI.getOrdersByTable(tableId ?? '', { businessDayId, businessDate });
      return readOrderList(data);
    },
    enabled: !!tableId && isReady,
    staleTime: 10_000,
    structuralSharing: shareById,
  });
}

import { useState } from 'react';
import { useSettledText } from '@/components/useSettledText';
import { buildOnlineOrdersSummaryFromList, useOnlineOrdersSummary } from '@/domain/onlineOrders/summary';
import { useOnlineOrdersList } from '@/domain/onlineOrders/useOnlineOrdersList';
import { onlineListKey } from '@/domain/orders/keys';
import { isCustomerQrPendingAccept } from '@/domain/orders/rules/acceptance';
import { statusOf } from '@/domain/orders/rules/fields';
import { searchTextOf } from '@/domain/orders/rules/search';
import type { PosOrder } from '@/domain/orders/types';
import { useWaitingOrders, withWaitingSteps } from '@/domain/orders/waitingWrites';
import { useLastKnownMs } from '@/server/cache/lastKnown';
import type { OnlineFilter } from './DashboardHead';

const TYPING_MS = 300;
const NO_ORDERS: PosOrder[] = [];

const isWaiting = (order: PosOrder) => statusOf(order) === 'pending' || isCustomerQrPendingAccept(order);

/** The orders and figures on the dashboard, by its filter. */
export function useOnlineOrders() {
  const [filter, setFilter] = useState<OnlineFilter>({ channel: 'all', status: 'all', search: '' });
  const search = useSettledText(searchTextOf(filter.search), TYPING_MS);
  const status = filter.status === 'all' ? undefined : filter.status;
  const isFiltered = filter.channel !== 'all' || !!status || !!search;
  const summary = useOnlineOrdersSummary(24);
  const listed = { channel: filter.channel, status, search: search || undefined };
  const load = useOnlineOrdersList(listed);
  const rows = withWaitingSteps(load.data?.rows ?? NO_ORDERS, useWaitingOrders());
  return {
    filter,
    setFilter,
    /** Search and filters, once typing has paused. */
    contentKey: `${filter.channel} ${filter.status} ${search}`,
    load,
    rows,
    asOfMs: useLastKnownMs(onlineListKey(listed)),
    /** The server sends only the first orders of a long list, but counts them all. */
    total: Math.max(rows.length, load.data?.total ?? 0),
    waiting: rows.filter(isWaiting),
    /** The server's counts hold all orders. With a filter, the loaded ones are counted. */
    counts: (isFiltered ? undefined : summary.data?.counts) ?? buildOnlineOrdersSummaryFromList(rows).counts,
    today: summary.data?.today,
    newCount: summary.data?.counts.new ?? 0,
    /** False until the server has first answered: there are no figures to show and nothing to filter. */
    isKnown: isFiltered || filter.search !== '' || !!summary.data || !!load.data,
    refresh: () => Promise.all([summary.refetch(), load.refetch()]),
  };
}

export type OnlineOrders = ReturnType<typeof useOnlineOrders>;

import { useQuery } from '@tanstack/react-query';
import { createdAtMs } from '@/domain/orders/rules/fields';
import {
  filterOnlineCustomerOrders,
  matchesOnlineOrderStatusBucket,
} from '@/domain/orders/rules/onlineOrders';
import type { PosOrder } from '@/domain/orders/types';
import { serverNow } from '@/server/session/serverClock';
import { formatDecimal, membersOf, unwrapData } from '@/utils/serverValues';
import { onlineOrdersAPI } from './api';
import { fetchOrdersForOnlineFallback, isOnlineOrdersApiUnavailable } from './fallback';

const COUNTS = ['total', 'new', 'cooking', 'packed', 'cancelled'] as const;
const TODAY = ['orders', 'revenue', 'averageTicket'] as const;

/** Figures of the orders that guests placed themselves. */
export interface OnlineOrdersSummary {
  hoursAgo: number;
  /** "new" holds also those that wait to be accepted. */
  counts: Record<(typeof COUNTS)[number], number>;
  /** Since midnight; money in whole rupees. */
  today: Record<(typeof TODAY)[number], number>;
}

function readFigures<Name extends string>(source: unknown, names: readonly Name[]): Record<Name, number> {
  const figures = names.map((name) => [name, formatDecimal(membersOf(source)[name])]);
  return Object.fromEntries(figures);
}

async function fetchSummary(hoursAgo: number): Promise<OnlineOrdersSummary> {
  const { data: body } = await onlineOrdersAPI.getSummary({ hoursAgo });
  const { counts, today } = membersOf(unwrapData(body));
  return { hoursAgo, counts: readFigures(counts, COUNTS), today: readFigures(today, TODAY) };
}

/** The same figures, counted on the device. */
export function buildOnlineOrdersSummaryFromList(
  orders: readonly PosOrder[],
  hoursAgo = 24,
): OnlineOrdersSummary {
  const online = filterOnlineCustomerOrders(orders, { hoursAgo });
  const midnight = new Date(serverNow()).setHours(0, 0, 0, 0);
  const today = online.filter((order) => createdAtMs(order) >= midnight);
  const revenue = today.reduce((sum, order) => sum + formatDecimal(order.totalAmount), 0);
  const countOf = (bucket: string) =>
    online.filter((order) => matchesOnlineOrderStatusBucket(order, bucket)).length;
  return {
    hoursAgo,
    counts: {
      total: online.length,
      new: countOf('new'),
      cooking: countOf('cooking'),
      packed: countOf('packed'),
      cancelled: countOf('cancelled'),
    },
    today: {
      orders: today.length,
      revenue: Math.round(revenue),
      averageTicket: today.length > 0 ? Math.round(revenue / today.length) : 0,
    },
  };
}

/** One cache entry for all screens that ask for the same hours. */
export const useOnlineOrdersSummary = (hoursAgo = 24, { subscribed = true }: { subscribed?: boolean } = {}) =>
  useQuery({
    subscribed,
    queryKey: ['online-orders', 'summary', hoursAgo],
    queryFn: async ({ client }) => {
      try {
        return await fetchSummary(hoursAgo);
      } catch (error) {
        if (!isOnlineOrdersApiUnavailable(error)) throw error;
        const orders = await fetchOrdersForOnlineFallback(client, hoursAgo);
        return buildOnlineOrdersSummaryFromList(orders, hoursAgo);
      }
    },
    refetchInterval: 30_000,
    staleTime: 10_000,
  });

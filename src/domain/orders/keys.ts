import type { QueryKey } from '@tanstack/react-query';
import type { OnlineOrderFilter } from './rules/onlineOrders';

type Day = string | null;

/** Where the cache of server data keeps orders. These keys begin alike, so that all lists can be fetched anew at once. */
export const orderKeys = {
  tab: (hoursAgo: number) => ['orders', 'tab', hoursAgo] as const,
  list: (filters: Record<string, unknown>) => ['orders', filters] as const,
  summary: (businessDayId: Day, businessDate: Day) =>
    ['orders', 'summary', businessDayId, businessDate] as const,
  table: (tableId: string | null, businessDayId: Day, businessDate: Day) =>
    ['orders', 'table', tableId, businessDayId, businessDate] as const,
};

/** Lists of guests' own orders, one for each filter. */
export const ONLINE_LISTS = ['online-orders', 'list'];

export const onlineListKey = ({
  hoursAgo = 24,
  channel = 'all',
  status = '',
  search = '',
}: OnlineOrderFilter): QueryKey => [...ONLINE_LISTS, hoursAgo, channel, status, search];

export const filterOfOnlineList = ([, , hoursAgo, channel, status, search]: QueryKey) =>
  ({ hoursAgo, channel, status, search }) as OnlineOrderFilter;

/** Lists of the restaurant's orders, not of one table. */
export function isMainPosOrdersCacheKey(key: QueryKey): boolean {
  return key.length > 1 && key[0] === 'orders' && key[1] !== 'table' && key[1] !== 'summary';
}

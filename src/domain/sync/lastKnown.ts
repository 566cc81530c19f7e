/*
 * Three lists are taken out of the query cache to be kept, and after a start they are turned back
 * into answers for the query keys that screens read. `pack` gathers what the cache holds at that
 * moment, and each entry of `answers` pairs a key with the function that makes its data from the
 * kept records. Orders are packed together with pre-orders and then split again among several
 * keys, each time by way of `knownOrders`. Records that are old give freed tables and still give
 * pre-orders, but nothing for the other order lists or the kitchen.
 */
import type { QueryKey } from '@tanstack/react-query';
import { KITCHEN_LIST } from '@/domain/kitchen/boardStore';
import { getMergedOrdersFromQueryCache, newestCopies } from '@/domain/orders/cachedOrderCounts';
import type { OrdersTabData } from '@/domain/orders/cachedOrders';
import { filterOfOnlineList, ONLINE_LISTS, orderKeys } from '@/domain/orders/keys';
import { isPreOrder } from '@/domain/orders/rules/fields';
import { isListedFor } from '@/domain/orders/rules/listedHours';
import { filterOnlineCustomerOrders } from '@/domain/orders/rules/onlineOrders';
import { sortOrders } from '@/domain/orders/rules/search';
import {
  buildOrdersTabBundleFromList,
  isOrderInCompletedPrimaryTab,
  mergeTabBundleOrders,
} from '@/domain/orders/rules/tabs';
import type { PosOrder } from '@/domain/orders/types';
import { isPreorderClosed, preOrdersQuery } from '@/domain/preorders/placedPreOrders';
import { TABLES } from '@/domain/tables/cachedTables';
import { isClosedHere, orderRef } from '@/domain/tables/dineIn/dineInRows';
import { whenTablesAreRead } from '@/domain/tables/dineIn/dineInStorage';
import { useDineInStore } from '@/domain/tables/dineIn/dineInStore';
import { applyTableOccupancyDisplayMerge } from '@/domain/tables/releasedTables';
import { freed } from '@/domain/tables/tableStatus';
import { readTables } from '@/domain/tables/useTables';
import type { KeptList, Unpack } from '@/server/cache/lastKnown';
import { getQueryClient } from '@/server/cache/queryClientSingleton';

/* What the device shows after a start without internet. */

const tables: KeptList = {
  name: 'tables',
  madeOf: [TABLES],
  pack: () => applyTableOccupancyDisplayMerge(getQueryClient()?.getQueryData(TABLES)),
  answers: [
    [
      TABLES,
      (records, { isOld }) => {
        const rows = readTables(records);
        if (rows.length === 0) return undefined;
        // Old records still tell which tables there are, but not who sits at them. `freed` is
        // spread last, so that it wins over the kept occupancy.
        return isOld ? rows.map((row) => ({ ...row, ...freed })) : rows;
      },
    ],
  ],
};

const HOURS = 24;
const MOST_ENDED = 100;

const hasEnded = (order: PosOrder): boolean =>
  isPreOrder(order) ? isPreorderClosed(order) : isOrderInCompletedPrimaryTab(order);

const MINUTE_MS = 60_000;
/**
 * Minus infinity makes the time since the last request infinite, so the first call is not held
 * back by the minute.
 */
let preOrdersAskedAtMs = Number.NEGATIVE_INFINITY;

/** If nobody has opened them since the start, or since events were missed. */
function readPreOrders(): void {
  const client = getQueryClient();
  // With an endless stale time, `prefetchQuery` leaves data alone that is there and was not
  // invalidated, and asks the server otherwise.
  const query = { ...preOrdersQuery, staleTime: Number.POSITIVE_INFINITY };
  const nowMs = performance.now();
  // Both have to hold for a return: the cache knows the query, and the last request is less than a
  // minute old. Asked at 10,000 ms, it goes on again from 70,000 ms. If the cache was emptied
  // meanwhile, it asks without waiting.
  if (client?.getQueryState(query.queryKey) && nowMs - preOrdersAskedAtMs < MINUTE_MS) return;
  preOrdersAskedAtMs = nowMs;
  void client?.prefetchQuery(query);
}

/** Collected or freed on this device, whatever the server knows of that by now. */
const isClosed = (order: PosOrder): boolean =>
  isClosedHere(useDineInStore.getState(), orderRef(order), Date.now());

/**
 * Open orders are all kept, ended ones up to the limit after sorting: 30 open and 140 ended give
 * 130. `hasEnded` is asked first, so an ended order is kept even if it was closed on this device;
 * `knownOrders` takes it out later.
 */
function packOrders(): PosOrder[] {
  const client = getQueryClient();
  const { allOrders = [] } = client?.getQueryData<OrdersTabData>(orderKeys.tab(HOURS)) ?? {};
  const preOrders = client?.getQueryData(preOrdersQuery.queryKey) ?? [];
  const open: PosOrder[] = [];
  const ended: PosOrder[] = [];
  for (const order of newestCopies(preOrders, allOrders)) {
    if (hasEnded(order)) ended.push(order);
    // The payment may have reached the server before the next start, when nothing here tells of it any more.
    else if (!isClosed(order)) open.push(order);
  }
  return [...open, ...sortOrders(ended).slice(0, MOST_ENDED)];
}

/** The kept orders, as far as other lists don't know them better, without those that were closed at their tables here. */
async function knownOrders(kept: PosOrder[]): Promise<PosOrder[]> {
  // `isClosed` looks into the dine-in store. Asked before that store is filled from storage, it
  // would let orders through that were closed here before the start.
  await whenTablesAreRead();
  // The cache is read after the wait, so that orders which arrived meanwhile take part in the
  // comparison.
  const orders = newestCopies(kept, getMergedOrdersFromQueryCache(getQueryClient()));
  return sortOrders(orders.filter((order) => !isClosed(order)));
}

/** Shows the orders of the last working day only on that day. */
const onTheDay =
  (show: (orders: PosOrder[], key: QueryKey) => unknown): Unpack =>
  async (records, { key, isOld }) =>
    isOld ? undefined : show(await knownOrders(records), key);

const orders: KeptList = {
  name: 'orders',
  madeOf: [orderKeys.tab(HOURS), preOrdersQuery.queryKey],
  readRest: readPreOrders,
  pack: packOrders,
  answers: [
    [
      orderKeys.tab(HOURS),
      onTheDay((known) => {
        // The kept records also hold what came from the list of pre-orders, so those that don't
        // belong to the 24-hour tab are taken out before the bundle is built.
        const listed = known.filter((order) => isListedFor(order, HOURS));
        const bundle = buildOrdersTabBundleFromList(listed, HOURS);
        return { bundle, allOrders: mergeTabBundleOrders(bundle) } satisfies OrdersTabData;
      }),
    ],
    [preOrdersQuery.queryKey, async (records) => (await knownOrders(records)).filter(isPreOrder)],
    [orderKeys.list({}), onTheDay((known) => known)],
    [
      ONLINE_LISTS,
      onTheDay((known, key) => {
        // One entry serves all online lists: the filter is read from the key that is being
        // answered. The total counts the rows known here, as there is no server to count more.
        const rows = filterOnlineCustomerOrders(known, filterOfOnlineList(key));
        return { rows, total: rows.length };
      }),
    ],
  ],
};

const kitchen: KeptList = {
  name: 'kitchen',
  madeOf: [KITCHEN_LIST],
  pack: () => getQueryClient()?.getQueryData<PosOrder[]>(KITCHEN_LIST) ?? [],
  answers: [[KITCHEN_LIST, (records, { isOld }) => (isOld ? undefined : records)]],
};

export const LAST_KNOWN: readonly KeptList[] = [tables, orders, kitchen];

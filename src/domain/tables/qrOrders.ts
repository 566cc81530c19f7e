import type { PosOrder } from '@/domain/orders/types';
import { apiClient, apiPath } from '@/server/http';
import { PATIENCE_MS } from '@/server/offline/patience';
import { forgetAfter } from '@/server/session/lifetimes';
import { isRecord, listOf } from '@/utils/serverValues';
import { isClosedHere, orderRef } from './dineIn/dineInRows';
import { useDineInStore } from './dineIn/dineInStore';

/** The open orders of a table, as the server counts them. */
export interface TableActiveQrOrdersPayload {
  orders?: PosOrder[];
  openDineInOrderCount?: number;
  storedActiveOrderCount?: number;
  activeOrderCount?: number;
  qrActiveOrderCount?: number;
}

interface Options {
  skipSync?: boolean;
  timeoutMs?: number;
}

export async function fetchTableActiveQrOrders(
  tableId: string,
  search = '',
  { skipSync, timeoutMs = 5_000 }: Options = {},
): Promise<TableActiveQrOrdersPayload | null> {
  if (!tableId) return null;
  const { data } = await apiClient.get(apiPath`/tables/${tableId}/qr-orders`, {
    params: { search: search.trim() || undefined, skipSync: skipSync ? '1' : undefined },
    timeout: timeoutMs,
  });
  return isRecord(data) && isRecord(data.data) ? data.data : null;
}

interface OpenOrders {
  orders: PosOrder[];
  /** Of the whole table, also after a search. */
  count: number;
}

/** The same without the orders that this device has closed: the server may not have heard of that yet. */
export async function fetchOpenOrders(tableId: string, search = ''): Promise<OpenOrders> {
  const options = { skipSync: true, timeoutMs: PATIENCE_MS };
  const payload = await fetchTableActiveQrOrders(tableId, search, options);
  const { openDineInOrderCount, storedActiveOrderCount, activeOrderCount, qrActiveOrderCount } =
    payload ?? {};
  const named = listOf<PosOrder>(payload?.orders);
  const state = useDineInStore.getState();
  const orders = named.filter((order) => !isClosedHere(state, orderRef(order), Date.now()));
  const counted =
    openDineInOrderCount ?? storedActiveOrderCount ?? activeOrderCount ?? qrActiveOrderCount ?? named.length;
  return { orders, count: Math.max(0, (Number(counted) || 0) - (named.length - orders.length)) };
}

// No screen uses what follows: screens keep their lists in the query cache, and events tell when to ask again.

const GOOD_FOR_MS = 20_000;

const cache = new Map<string, { payload: TableActiveQrOrdersPayload; storedAtMs: number }>();
forgetAfter('restaurant', () => cache.clear());

/** The last answer if the device asked a moment ago. A search always asks. */
export async function fetchTableActiveQrOrdersCached(
  tableId: string,
  search = '',
  { bypassCache = false, skipSync = true, timeoutMs }: Options & { bypassCache?: boolean } = {},
): Promise<TableActiveQrOrdersPayload | null> {
  const isSearch = search.trim() !== '';
  const known = isSearch || bypassCache ? null : peekCachedTableActiveQrOrders(tableId);
  if (known) return known;
  const payload = await fetchTableActiveQrOrders(tableId, search, { skipSync, timeoutMs });
  if (!isSearch) putCachedTableActiveQrOrders(tableId, payload);
  return payload;
}

export function peekCachedTableActiveQrOrders(tableId: string): TableActiveQrOrdersPayload | null {
  const entry = cache.get(tableId);
  return entry && Date.now() - entry.storedAtMs <= GOOD_FOR_MS ? entry.payload : null;
}

export function putCachedTableActiveQrOrders(
  tableId: string,
  payload: TableActiveQrOrdersPayload | null,
): void {
  if (tableId && payload) cache.set(tableId, { payload, storedAtMs: Date.now() });
}

import type { PosOrder } from '@/domain/orders/types';
import { apiClient, apiPath } from '@/server/http';
import { isRecord } from '@/utils/serverValues';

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

const GOOD_FOR_MS = 20_000;

const cache = new Map<string, { payload: TableActiveQrOrdersPayload; storedAtMs: number }>();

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

/** The same, with the last answer if the device asked a moment ago. A search always asks. */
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

export const clearTableQrOrdersCache = () => cache.clear();

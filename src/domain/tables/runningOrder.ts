import { orderAPI } from '@/domain/orders/api';
import { readOrderList } from '@/domain/orders/replies';
import { isLocalPlaceholderOrderId } from '@/domain/orders/rules/cartLines';
import type { PosOrder } from '@/domain/orders/types';
import { getHttpStatus, withPosAuthRetry } from '@/server/http';
import { entityId, isServerId } from '@/utils/ids';
import { isRecord, unwrapData } from '@/utils/serverValues';
import { cachedOrder, cachedTable } from './cachedTables';
import { isClosedHere, isRunningOrder, orderRef } from './dineIn/dineInRows';
import { useDineInStore } from './dineIn/dineInStore';

const hasLines = (order: PosOrder) => !!order.items?.length;

/** Runs on the server, and this device hasn't closed it either. */
export const isRunningHere = (order: PosOrder) =>
  isRunningOrder(order) && !isClosedHere(useDineInStore.getState(), orderRef(order), Date.now());

/** For a bill, a payment or an answer to a guest, which wait for the reply. */
const AT_ONCE = { __goesAtOnce: true };

/** The order as the server has it now. Rejects when the server can't be asked. */
export async function fetchOrder(orderId: string, options = AT_ONCE): Promise<PosOrder | null> {
  const order = unwrapData<PosOrder>(
    (await withPosAuthRetry(() => orderAPI.getOrder(orderId, options))).data,
  );
  return isRecord(order) ? order : null;
}

/** While the server can't be asked, what the lists have of the order. Null when it can't be had at all. */
async function fetchOrderById(orderId: string): Promise<PosOrder | null> {
  const id = orderId.trim();
  if (!isServerId(id)) return null;
  try {
    return await fetchOrder(id);
  } catch (error) {
    return getHttpStatus(error) === 404 ? null : (cachedOrder(id) ?? null);
  }
}

/** The order with its lines; some lists carry orders without. */
export async function hydrateOrderIfSparse(order: PosOrder): Promise<PosOrder> {
  const id = entityId(order);
  return !id || hasLines(order) ? order : ((await fetchOrderById(id)) ?? order);
}

/** The order while it runs, else null. */
export async function fetchTableOrderById(orderId: string): Promise<PosOrder | null> {
  const order = await fetchOrderById(orderId);
  return order && isRunningHere(order) ? order : null;
}

/**
 * The order that runs on a table: from the cached tables list when that has it, else from the server. Rejects when the
 * server can't be asked.
 */
export async function fetchRunningTableOrder(
  tableId: string,
  businessDate?: string | null,
): Promise<PosOrder | null> {
  if (!tableId) return null;
  const cached = orderSnapshotFromTableCache(tableId);
  if (cached && hasLines(cached)) return cached;
  const fetched = cached && (await fetchTableOrderById(entityId(cached)));
  if (fetched) return fetched;

  const open = pickRunning(await listTableOrders(tableId, { scope: 'open' }));
  if (open) return hydrateOrderIfSparse(open);
  // For servers that can't list the open orders alone.
  const lists = await Promise.all([
    businessDate ? listTableOrders(tableId, { businessDate }) : [],
    listTableOrders(tableId),
  ]);
  const listed = lists.map(pickRunning).find((order) => order !== undefined);
  return listed ? hydrateOrderIfSparse(listed) : null;
}

async function listTableOrders(tableId: string, params?: Record<string, string>): Promise<PosOrder[]> {
  const { data } = await withPosAuthRetry(() => orderAPI.getOrdersByTable(tableId, params, AT_ONCE));
  return readOrderList(data);
}

function pickRunning(orders: PosOrder[]): PosOrder | undefined {
  const running = orders.filter(isRunningHere);
  return running.find(hasLines) ?? running[0];
}

/** The order that runs on the table by the cached lists. One that waits for staff comes first. */
function orderSnapshotFromTableCache(tableId: string): PosOrder | null {
  const row = cachedTable(tableId);
  const orders = [row?.pendingCustomerQrOrder, row?.currentOrder].map((order) =>
    isServerId(order) ? { _id: order } : isRecord(order) ? (order as PosOrder) : null,
  );
  return (
    orders.find((order) => order && !isLocalPlaceholderOrderId(entityId(order)) && isRunningHere(order)) ??
    null
  );
}

/** The server's id of an order that was made on a device. Null when the server has none, or can't be asked. */
export async function fetchOrderIdByClientOrderId(clientOrderId: string): Promise<string | null> {
  if (!clientOrderId.trim()) return null;
  try {
    const { data } = await withPosAuthRetry(() => orderAPI.resolveOrderByClientId(clientOrderId));
    const id = pickOrderIdFromApiBody(data);
    return isLocalPlaceholderOrderId(id) ? null : id;
  } catch {
    return null;
  }
}

/** The id of the order that a reply is about, wherever it stands. */
export function pickOrderIdFromApiBody(body: unknown): string | null {
  if (!isRecord(body)) return null;
  return entityId(body.data) || entityId(body.order) || entityId(body) || String(body.orderId ?? '') || null;
}

import type { QueryKey } from '@tanstack/react-query';
import { followDay } from '@/domain/businessDay/businessDayStore';
import { releaseTableOfOrder } from '@/domain/tables/cachedTables';
import { useDineInStore } from '@/domain/tables/dineIn/dineInStore';
import { refreshTable } from '@/domain/tables/oneTable';
import { schedule } from '@/platform/schedule';
import { capturePosEvent } from '@/platform/telemetry';
import { refetchLists } from '@/server/cache/refetchLists';
import { entityId } from '@/utils/ids';
import { orderAPI } from './api';
import { patchCachedOrder, putCachedOrder } from './cachedOrders';
import { readOrder } from './replies';
import { isLocalPlaceholderOrderId } from './rules/cartLines';
import { isWithoutTable, tableIdFromOrderRow } from './rules/channels';
import { isPreOrder, pickAddOnPendingFlag, statusOf } from './rules/fields';
import type { CreateOrderPayload, PosOrder } from './types';

/* What follows when the server has taken a write, whoever sent it: a screen, or a queue after hours without a network. */

/**
 * What to fetch anew. All lists of orders are some megabytes: where the reply brought the order, it was put into them, and
 * only the summary is fetched.
 */
const listsOf = (order: PosOrder | null | undefined): QueryKey =>
  order ? ['orders', 'summary'] : ['orders'];

/** Fetches anew what the write has changed, once the screen has drawn what is known already. */
function refreshAfterOrderWrite(...keys: QueryKey[]): void {
  schedule.nextFrame(() =>
    setTimeout(() => {
      refetchLists(...keys);
      followDay();
    }, 0),
  );
}

export function afterOrderCreated(payload: CreateOrderPayload, order: PosOrder | null): void {
  const { clientOrderId, paymentStatus, orderType } = payload;
  if (clientOrderId) {
    const serverOrderId = entityId(order);
    capturePosEvent('order_synced', { clientOrderId, source: 'create_order_mutation', serverOrderId });
  }
  if (order) {
    const status = order.status || (paymentStatus === 'paid' ? 'completed' : undefined);
    putCachedOrder({ paymentStatus, orderType, ...order, status });
  }
  if (orderType === 'dine-in') refreshTableOf(order);
  refreshAfterOrderWrite(listsOf(order), ['reports']);
}

/** `order`: as the reply has it. */
export function afterOrderStatusChanged(order?: PosOrder | null): void {
  if (order) putCachedOrder(order);
  refreshTableOf(order);
  refreshAfterOrderWrite(listsOf(order), ['reports']);
}

/** Without the order nobody knows at which table it is: all of them are fetched. */
function refreshTableOf(order: PosOrder | null | undefined): void {
  const tableId = order && tableIdFromOrderRow(order);
  if (tableId) refreshTable(tableId);
  else if (!order) refetchLists('tables');
}

export const afterItemsAdded = afterOrderStatusChanged;

/** What paying changes of an order without a table. */
export const asPaid = (order: PosOrder): Partial<PosOrder> => ({
  paymentStatus: 'paid',
  ...(isPreOrder(order) && { preOrderStatus: 'SCHEDULED' }),
});

/** Shows an order as paid in every list. Returns the undo. */
export function patchOrdersCacheMarkPaidOptimistic(orderId: string, paid?: PosOrder | null): () => void {
  return patchCachedOrder(orderId, (order) => {
    if (paid) return { ...order, ...paid, paymentStatus: 'paid' };
    // Paid, but still to be cooked or handed over: the status stays.
    if (isWithoutTable(order)) return { ...order, ...asPaid(order) };
    return { ...order, paymentStatus: 'paid', status: 'completed' };
  });
}

export function afterOrderPaid(
  orderId: string,
  tableId: string | null | undefined,
  order: PosOrder | null,
): void {
  patchOrdersCacheMarkPaidOptimistic(orderId, order);
  const table = tableId || tableIdFromOrderRow(order);
  releaseTableOfOrder(table, orderId);
  useDineInStore.getState().releaseTableSessionForPaidOrder(table, orderId);
  if (table) refreshTable(table);
  refreshAfterOrderWrite(listsOf(order), ['reports'], ...(table || order ? [] : [['tables']]));
}

/** The table's order was cancelled without a bill, or somebody else has ended it before. */
export function afterTableFreed(orderId: string, tableId: string): void {
  releaseTableOfOrder(tableId, orderId);
  refreshTable(tableId);
  void readOrderAgain(orderId);
  refreshAfterOrderWrite(['orders', 'summary']);
}

/** Reads an order that the server may have changed in another way than the lists show. */
export async function readOrderAgain(orderId: string): Promise<void> {
  // The order was never sent: the server doesn't know its id.
  if (isLocalPlaceholderOrderId(orderId)) return;
  const reply = await orderAPI.getOrder(orderId).catch(() => null);
  const order = readOrder(reply?.data);
  if (order) putCachedOrder(order);
  else refetchLists('orders');
}

export function afterPreOrderCompleted(orderId: string, order: PosOrder | null): void {
  patchCachedOrder(orderId, (row) => ({
    ...row,
    ...order,
    preOrderStatus: 'COMPLETED',
    status: 'completed',
  }));
  refreshAfterOrderWrite(listsOf(order), ['reports']);
}

/** Shows a guest's order, and what the guest wants to add to it, as accepted. Returns the undo. */
export function patchOrderListsConfirmPending(orderId: string): () => void {
  return patchCachedOrder(orderId, (order) => ({
    ...order,
    ...(statusOf(order) === 'pending' && { status: 'confirmed', sendToKitchen: true }),
    ...(pickAddOnPendingFlag(order) && { guestQrAddOnPending: false }),
  }));
}

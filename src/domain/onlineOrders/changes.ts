import { orderAPI } from '@/domain/orders/api';
import { patchCachedOrder, putCachedOrder } from '@/domain/orders/cachedOrders';
import { readOrder } from '@/domain/orders/replies';
import type { PosOrder } from '@/domain/orders/types';
import { afterOrderStatusChanged } from '@/domain/orders/writes';
import { getQueryClient } from '@/server/cache/queryClientSingleton';
import { getHttpStatus, isOfflineQueuedError } from '@/server/http';
import { getIsOnlineCached } from '@/server/offline/network';
import { entityId } from '@/utils/ids';
import { isOnlyAdditionWaiting, type OnlineOrderAction, patchOrderAfterAction } from './actions';
import { onlineOrdersAPI } from './api';
import type { BulkResult } from './fallback';
import { maybeAutoPrintOnlineOrderKot } from './kot';

/* What staff do with online orders, and what follows on this device. */

/** Also after a failure: another device was faster, or the server did it and only its reply got lost. */
function refresh(): void {
  afterOrderStatusChanged();
  void getQueryClient()?.invalidateQueries({ queryKey: ['online-orders'] });
}

const showAfter = (orderId: string, action: OnlineOrderAction) =>
  patchCachedOrder(orderId, (order) => patchOrderAfterAction(order, action));

export async function changeOnlineOrder(
  order: PosOrder,
  action: OnlineOrderAction,
  key: string,
): Promise<void> {
  const id = entityId(order);
  const isAddition = isOnlyAdditionWaiting(order);
  let changed: PosOrder | null;
  try {
    const { data } = await onlineOrdersAPI.runAction(id, action, {
      idempotencyKey: key,
      acceptGuestQrAddOns: isAddition && action === 'accept',
    });
    changed = readOrder(data);
  } catch (error) {
    if (isOfflineQueuedError(error)) showAfter(id, action);
    else refresh();
    throw error;
  }
  if (changed) putCachedOrder(changed);
  else showAfter(id, action);
  refresh();
  // An addition has a ticket of its own, of which the server tells all devices.
  if (action === 'accept' && !isAddition) {
    void maybeAutoPrintOnlineOrderKot(changed ?? patchOrderAfterAction(order, action));
  }
}

/** As many as the server takes at once. */
const BATCH = 50;

/** Rejects only when nothing at all was changed. */
export async function changeOnlineOrders(
  orderIds: readonly string[],
  action: OnlineOrderAction,
  key: string,
): Promise<BulkResult> {
  const failed = new Set<string>();
  let isQueued = false;
  for (let from = 0; from < orderIds.length; from += BATCH) {
    const batch = orderIds.slice(from, from + BATCH);
    try {
      const result = await onlineOrdersAPI.bulkUpdate(batch, action, `${key}:${from}`);
      for (const id of result.failedIds) failed.add(id);
      isQueued ||= result.isQueued;
    } catch (error) {
      if (isOfflineQueuedError(error)) {
        isQueued = true;
        continue;
      }
      if (from === 0) {
        refresh();
        throw error;
      }
      // What stopped this batch would stop the next ones.
      for (const id of orderIds.slice(from)) failed.add(id);
      break;
    }
  }
  for (const id of orderIds) if (!failed.has(id)) showAfter(id, action);
  refresh();
  return { failedIds: [...failed], isQueued };
}

/** Answers what a guest asks for: another order, or none. */
export async function answerCustomerRequest(
  order: PosOrder,
  requestId: string | undefined,
  answer: 'accept' | 'reject',
): Promise<void> {
  const id = entityId(order);
  if (!id || !requestId) throw new Error('Missing request');
  const send: (id: string, requestId: string) => Promise<{ data: unknown }> =
    answer === 'accept' ? orderAPI.acceptOrderRequest : orderAPI.rejectOrderRequest;
  try {
    const { data } = await send(id, requestId).catch((error) => {
      if (getHttpStatus(error) !== null || !getIsOnlineCached()) throw error;
      // Only the reply may have got lost: the server counts the answer once.
      return send(id, requestId);
    });
    const changed = readOrder(data);
    if (changed) putCachedOrder(changed);
  } finally {
    refresh();
  }
}

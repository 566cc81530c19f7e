import type { QueryClient } from '@tanstack/react-query';
import { orderAPI } from '@/domain/orders/api';
import type { PosOrder } from '@/domain/orders/types';
import { ordersTabQuery } from '@/domain/orders/useOrderLists';
import { getHttpStatus, getServerMessage, isOfflineQueuedError } from '@/server/http';
import { type ActionOptions, isKeptForLater, type OnlineOrderAction } from './actions';

/* Some servers have no routes for online orders: there the restaurant's whole list of orders and their status serve. */

export function isOnlineOrdersApiUnavailable(error: unknown): boolean {
  if (getHttpStatus(error) === 404) return true;
  const message = getServerMessage(error).toLowerCase();
  return message.includes('not found') && message.includes('online-orders');
}

const FRESH_MS = 8_000;

/**
 * The orders of the last hours. Summary and list, which are refreshed together, and the orders tab share one fetch, and
 * what events and taps change in its cache entry is changed here too.
 */
export async function fetchOrdersForOnlineFallback(
  client: QueryClient,
  hoursAgo: number,
): Promise<PosOrder[]> {
  const { allOrders } = await client.fetchQuery({ ...ordersTabQuery(hoursAgo), staleTime: FRESH_MS });
  return allOrders;
}

const STATUS_OF: Record<OnlineOrderAction, string> = {
  accept: 'confirmed',
  reject: 'cancelled',
  'start-cooking': 'preparing',
  packed: 'completed',
  cancel: 'cancelled',
};

export function runOnlineOrderActionFallback(
  orderId: string,
  action: OnlineOrderAction,
  options: ActionOptions,
) {
  const qrRejectionReason = options.qrRejectionReason || (action === 'reject' ? 'STAFF_REJECTED' : undefined);
  return orderAPI.updateOrderStatus(orderId, STATUS_OF[action], {
    ...options,
    qrRejectionReason,
    skipOfflineQueue: !isKeptForLater(action),
  });
}

/** What became of a change of many orders. */
export interface BulkResult {
  failedIds: readonly string[];
  /** Some or all of it waits on the device for the network. */
  isQueued: boolean;
}

/** One order after another. A failure keeps none of the others back. */
export async function bulkUpdateOnlineOrdersFallback(
  orderIds: readonly string[],
  action: OnlineOrderAction,
  idempotencyKey: string,
): Promise<BulkResult> {
  const failedIds: string[] = [];
  let isQueued = false;
  for (const id of orderIds) {
    const options = {
      idempotencyKey: `${idempotencyKey}:${id}`,
      acceptGuestQrAddOns: action === 'accept',
    };
    try {
      await runOnlineOrderActionFallback(id, action, options);
    } catch (error) {
      if (isOfflineQueuedError(error)) isQueued = true;
      else failedIds.push(id);
    }
  }
  return { failedIds, isQueued };
}

import { apiClient } from '@/server/http/client';
import { idempotencyHeadersForKey } from '@/server/http/idempotency';
import { apiPath } from '@/server/http/path';
import { isRecord, listOf, membersOf, unwrapData } from '@/utils/serverValues';
import { type ActionOptions, isKeptForLater, type OnlineOrderAction } from './actions';
import {
  type BulkResult,
  bulkUpdateOnlineOrdersFallback,
  isOnlineOrdersApiUnavailable,
  runOnlineOrderActionFallback,
} from './fallback';

/** The server's answer, or that of the fallback where the server lacks these routes. */
async function orElse<Reply, Other>(
  request: Promise<Reply>,
  fallback: () => Promise<Other>,
): Promise<Reply | Other> {
  try {
    return await request;
  } catch (error) {
    if (isOnlineOrdersApiUnavailable(error)) return fallback();
    throw error;
  }
}

/** The server's word on each order. */
function readBulkResult(body: unknown): BulkResult {
  const results = listOf(membersOf(unwrapData(body)).results).filter(isRecord);
  const failed = results.filter(({ success }) => success === false);
  return { failedIds: failed.map(({ id }) => String(id)), isQueued: false };
}

export const onlineOrdersAPI = {
  getSummary: (params: { hoursAgo: number }) =>
    apiClient.get('/online-orders/summary', { params, timeout: 12_000 }),
  list: (params: { hoursAgo: number; channel: string; status?: string; search?: string; limit: number }) =>
    apiClient.get('/online-orders', { params, timeout: 15_000 }),
  getById: (orderId: string) => apiClient.get(apiPath`/online-orders/${orderId}`, { timeout: 12_000 }),
  reschedule: (orderId: string, scheduledAt: string) =>
    apiClient.post(apiPath`/online-orders/${orderId}/reschedule`, { scheduledAt }, { timeout: 12_000 }),

  runAction: (orderId: string, action: OnlineOrderAction, options: ActionOptions) => {
    const { idempotencyKey, qrRejectionReason, acceptGuestQrAddOns } = options;
    return orElse(
      apiClient.post(
        apiPath`/online-orders/${orderId}/${action}`,
        {
          qrRejectionReason: qrRejectionReason || undefined,
          acceptGuestQrAddOns: acceptGuestQrAddOns || undefined,
        },
        {
          timeout: 12_000,
          headers: idempotencyHeadersForKey(idempotencyKey),
          __skipOfflineQueue: !isKeptForLater(action),
        },
      ),
      () => runOnlineOrderActionFallback(orderId, action, options),
    );
  },

  bulkUpdate: (orderIds: readonly string[], action: OnlineOrderAction, idempotencyKey: string) =>
    orElse(
      apiClient
        .post(
          '/online-orders/bulk-update',
          { orderIds, action },
          {
            timeout: 20_000,
            headers: idempotencyHeadersForKey(idempotencyKey),
            __skipOfflineQueue: !isKeptForLater(action),
          },
        )
        .then(({ data }) => readBulkResult(data)),
      () => bulkUpdateOnlineOrdersFallback(orderIds, action, idempotencyKey),
    ),
};

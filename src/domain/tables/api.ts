import type { OrderWriteOptions } from '@/domain/orders/api';
import { apiClient } from '@/server/http/client';
import { idempotencyHeadersForKey } from '@/server/http/idempotency';
import { apiPath } from '@/server/http/path';

type Fields = Record<string, unknown>;

export const tableAPI = {
  getTables: (params?: Fields) =>
    apiClient.get('/tables', { params: { includeTotal: '0', ...params }, timeout: 12_000 }),
  updateTable: (id: string, body: Fields) => apiClient.put(apiPath`/tables/${id}`, body),
  /** Cancels the table's order without a bill. */
  freeTable: (
    id: string,
    body: { skipBill?: boolean; orderId?: string },
    { idempotencyKey, skipOfflineQueue }: OrderWriteOptions = {},
  ) =>
    apiClient.post(apiPath`/tables/${id}/free`, body, {
      timeout: 10_000,
      headers: idempotencyHeadersForKey(idempotencyKey),
      __skipOfflineQueue: skipOfflineQueue,
    }),
};

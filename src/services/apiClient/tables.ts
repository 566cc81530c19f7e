import { apiClient } from './client';
import { apiPath } from './path';

type Fields = Record<string, unknown>;

export const tableAPI = {
  getTables: (params?: Fields) =>
    apiClient.get('/tables', { params: { includeTotal: '0', ...params }, timeout: 12_000 }),
  updateTable: (id: string, body: Fields) => apiClient.put(apiPath`/tables/${id}`, body),
  /** Cancels the table's order without a bill. `skipOfflineQueue`: without a network it fails instead of waiting. */
  freeTable: (
    id: string,
    body: { skipBill?: boolean; orderId?: string },
    { skipOfflineQueue }: { skipOfflineQueue?: boolean } = {},
  ) =>
    apiClient.post(apiPath`/tables/${id}/free`, body, {
      timeout: 10_000,
      __skipOfflineQueue: skipOfflineQueue,
    }),
};

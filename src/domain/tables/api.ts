import { asWrite, type OrderWriteOptions } from '@/domain/orders/api';
import { apiClient } from '@/server/http/client';
import { apiPath } from '@/server/http/path';

type Fields = Record<string, unknown>;

export const tableAPI = {
  getTables: (params?: Fields) =>
    apiClient.get('/tables', { params: { includeTotal: '0', ...params }, timeout: 12_000 }),
  updateTable: (id: string, body: Fields) => apiClient.put(apiPath`/tables/${id}`, body),
  /** Cancels the table's order without a bill. */
  freeTable: (id: string, body: { skipBill?: boolean; orderId?: string }, options: OrderWriteOptions = {}) =>
    apiClient.post(apiPath`/tables/${id}/free`, body, asWrite(options, 10_000)),
};

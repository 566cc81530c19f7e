import { apiClient } from '@/server/http/client';
import { apiPath } from '@/server/http/path';

export const holdOrderAPI = {
  list: () => apiClient.get('/hold-orders'),
  /** Takes the held order as the device keeps it. */
  upsert: (hold: object) => apiClient.post('/hold-orders', hold),
  remove: (id: string) => apiClient.delete(apiPath`/hold-orders/${id}`),
};

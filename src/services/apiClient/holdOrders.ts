import { apiClient } from './client';
import { apiPath } from './path';

export const holdOrderAPI = {
  list: () => apiClient.get('/hold-orders'),
  /** Takes the held order as the device keeps it. */
  upsert: (hold: object) => apiClient.post('/hold-orders', hold),
  remove: (id: string) => apiClient.delete(apiPath`/hold-orders/${id}`),
};

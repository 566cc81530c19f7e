import { apiClient } from '@/server/http/client';

export const onlineOrdersAPI = {
  getSummary: (params: { hoursAgo: number }) =>
    apiClient.get('/online-orders/summary', { params, timeout: 12_000 }),
};

import { apiClient } from '@/server/http/client';

export const appAPI = {
  getVersion: () =>
    apiClient.get('/app/version', {
      timeout: 12_000,
      __skipAuthHeader: true,
      __skipOfflineQueue: true,
      __skipSessionLogout: true,
    }),
  postUpdateEvent: (body: Record<string, unknown>) =>
    apiClient.post('/app/update-events', body, { timeout: 8_000, __skipOfflineQueue: true }),
};

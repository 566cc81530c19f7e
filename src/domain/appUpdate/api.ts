/*
 * Posts an update event, with a timeout of 8 seconds.
 */
import { apiClient } from '@/server/http/client';

export const appAPI = {
  postUpdateEvent: (body: Record<string, unknown>) =>
    apiClient.post('/app/update-events', body, { timeout: 8_000, __skipOfflineQueue: true }),
};

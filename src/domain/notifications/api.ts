import { apiClient, apiPath } from '@/server/http';

/** The messages that administrators send to a user or to the whole restaurant. */
export const notificationAPI = {
  getNotifications: (params?: { limit?: number; page?: number }) =>
    apiClient.get('/notifications', { params }),
  getUnreadCount: () => apiClient.get('/notifications/unread-count'),
  markAsRead: (id: string) => apiClient.put(apiPath`/notifications/${id}/read`),
  markAllAsRead: () => apiClient.put('/notifications/read-all'),
  deleteNotification: (id: string) => apiClient.delete(apiPath`/notifications/${id}`),
};

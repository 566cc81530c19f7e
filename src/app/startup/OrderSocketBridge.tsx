import { useNotificationSocket } from '@/domain/notifications/useNotificationSocket';
import { useOrderSocket } from '@/domain/sync/liveOrders/useOrderSocket';

/** Listens to the server. Draws nothing. */
export function OrderSocketBridge() {
  useOrderSocket();
  useNotificationSocket();
  return null;
}

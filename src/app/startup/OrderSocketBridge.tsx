import { useNotificationSocket } from '@/domain/notifications/useNotificationSocket';
import { useOrderSocket } from '@/domain/sync/liveOrders/useOrderSocket';

/** Keeps the live connection to the server. Draws nothing. */
export function OrderSocketBridge() {
  useOrderSocket();
  useNotificationSocket();
  return null;
}

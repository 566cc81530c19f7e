import { useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { beginConversations } from '@/domain/orders/missedMessages';
import { useAuthStore } from '@/server/session/authStore';
import { restaurantIdOf } from '@/server/session/authUser';
import { entityId } from '@/utils/ids';
import { followLists, followOrders } from './orderLine';

/** Keeps the device in step with the orders of its restaurant while somebody is signed in. */
export function useOrderSocket(): void {
  const client = useQueryClient();
  const userId = useAuthStore(({ isAuthenticated, user }) => (isAuthenticated ? entityId(user) : ''));
  const restaurantId = useAuthStore(({ user }) => restaurantIdOf(user));

  useEffect(() => followLists(client), [client]);

  useEffect(() => (userId ? followOrders(restaurantId) : undefined), [userId, restaurantId]);

  useEffect(() => {
    if (userId) beginConversations();
  }, [userId]);
}

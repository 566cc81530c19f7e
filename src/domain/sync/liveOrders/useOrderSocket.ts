import { useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { beginConversations } from '@/domain/orders/missedMessages';
import { doubtOlderOrders } from '@/domain/orders/olderUnpaid';
import { reconcileMissedQrKots } from '@/domain/printing/tickets';
import { network } from '@/platform/network';
import { readServerData } from '@/server/http/readServerData';
import { initializeSocket } from '@/server/realtime/socket';
import { useAuthStore } from '@/server/session/authStore';
import { restaurantIdOf } from '@/server/session/authUser';
import { entityId } from '@/utils/ids';
import { scheduleOnlineRecovery } from '../connectivityRecovery';
import { orderEvents } from './events';
import { catchUpWithMessages } from './messages';
import { acceptMissedGuests, forgetTriedGuests } from './missedGuests';
import { forgetUser, noteRestaurant } from './nextUser';
import { cancelRefresh, confirmStart, followFetches, refreshOrdersSoon } from './refresh';
import { countWaitingGuests, forgetOrderNews } from './shownOrders';

/** A first connection that takes longer finds lists that are old, or have failed. */
const START_MS = 5_000;

function handleOrders(): void {
  countWaitingGuests();
  void acceptMissedGuests();
}

/** Keeps the device in step with the orders of its restaurant while somebody is signed in. */
export function useOrderSocket(): void {
  const client = useQueryClient();
  const userId = useAuthStore(({ isAuthenticated, user }) => (isAuthenticated ? entityId(user) : ''));
  const restaurantId = useAuthStore(({ user }) => restaurantIdOf(user));

  useEffect(() => followFetches(client, handleOrders), [client]);

  useEffect(() => {
    if (!userId) return;
    const socket = initializeSocket();
    let isStart = true;
    const start = setTimeout(() => {
      isStart = false;
    }, START_MS);
    const handleConnect = () => {
      if (restaurantId) socket.emit('joinRestaurant', restaurantId);
      // Nobody tells again what happened meanwhile.
      if (isStart) confirmStart();
      else {
        forgetTriedGuests();
        doubtOlderOrders();
        refreshOrdersSoon();
        void catchUpWithMessages();
        // With the Wi-Fi up all the time, nothing else tells that the server was away and is back.
        scheduleOnlineRecovery();
      }
      isStart = false;
      void reconcileMissedQrKots('socket_connect_reconcile');
    };
    const events = Object.entries<(payload: unknown) => void>({ connect: handleConnect, ...orderEvents }).map(
      ([event, handle]) => [event, (payload: unknown) => handle(readServerData(payload))] as const,
    );
    for (const [event, handle] of events) socket.on(event, handle);
    if (socket.connected) handleConnect();
    let wasOffline = false;
    const unsubscribe = network.subscribe(({ isConnected }) => {
      // A line from before is dead, though it may take a minute to notice, and a new one would wait for its turn.
      if (wasOffline && isConnected !== false) socket.disconnect().connect();
      wasOffline = isConnected === false;
    });
    return () => {
      clearTimeout(start);
      unsubscribe();
      for (const [event, handle] of events) socket.off(event, handle);
      cancelRefresh();
      forgetOrderNews();
    };
  }, [userId, restaurantId]);

  useEffect(() => {
    if (!userId) return;
    beginConversations();
    return forgetUser;
  }, [userId]);

  useEffect(() => noteRestaurant(restaurantId), [restaurantId]);
}

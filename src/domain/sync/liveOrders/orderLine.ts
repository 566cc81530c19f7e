import type { QueryClient } from '@tanstack/react-query';
import { listGuestQrPendingInQueryCache } from '@/domain/orders/cachedOrderCounts';
import { doubtOlderOrders } from '@/domain/orders/olderUnpaid';
import { reconcileMissedQrKots } from '@/domain/printing/tickets';
import { network } from '@/platform/network';
import { readServerData } from '@/server/http/readServerData';
import { initializeSocket } from '@/server/realtime/socket';
import { scheduleOnlineRecovery } from '../connectivityRecovery';
import { orderEvents } from './events';
import { noteHeard, stopWatchingLine, watchLine } from './lineWatch';
import { catchUpWithMessages } from './messages';
import { acceptMissedGuests, callToMissedGuests, forgetTriedGuests } from './missedGuests';
import { cancelRefresh, followFetches, refreshOnceInRoom, refreshOrdersSoon } from './refresh';
import { countWaitingGuests, forgetOrderNews, showHeardSince } from './shownOrders';

/* The line on which the server tells of the restaurant's orders, and the lists that follow it. */

/**
 * For so long after a start, what the screens have asked for is new. If the first connection takes longer, it is old by
 * then, or has failed.
 */
const START_MS = 5_000;

/** Returns the way to stop, as `followOrders` does. */
export const followLists = (client: QueryClient): (() => void) =>
  followFetches(client, (asked) => {
    showHeardSince(asked);
    const waiting = listGuestQrPendingInQueryCache(client);
    countWaitingGuests(waiting);
    callToMissedGuests(waiting);
    void acceptMissedGuests();
  });

/** Keeps the device in step with the orders of a restaurant. */
export function followOrders(restaurantId: string): () => void {
  const socket = initializeSocket();
  let isStart = true;
  const start = setTimeout(() => {
    isStart = false;
  }, START_MS);

  const handleConnect = () => {
    if (restaurantId) socket.emit('joinRestaurant', restaurantId);
    refreshOnceInRoom();
    watchLine();
    // Events that were missed don't come later, so everything is read anew. Not at a start: the screens have just asked for
    // it.
    if (!isStart) {
      forgetTriedGuests();
      doubtOlderOrders();
      refreshOrdersSoon();
      void catchUpWithMessages();
      // While the Wi-Fi stays up, only this connection tells that the server was away and is back.
      scheduleOnlineRecovery();
    }
    isStart = false;
    void reconcileMissedQrKots('socket_connect_reconcile');
  };
  const handleDisconnect = (reason: unknown) => {
    // The line was dead for a while before anybody noticed. Reading the lists now also starts the short intervals at which
    // they are read without it.
    if (reason !== 'io client disconnect') refreshOrdersSoon();
  };

  const handlers: [event: string, handle: (payload: unknown) => void][] = [
    ['connect', handleConnect],
    ['disconnect', handleDisconnect],
  ];
  for (const [event, handle] of Object.entries(orderEvents)) {
    const take = (payload: unknown) => {
      noteHeard();
      handle(readServerData(payload));
    };
    handlers.push([event, take]);
  }
  for (const [event, handle] of handlers) socket.on(event, handle);
  if (socket.connected) handleConnect();

  let wasOffline = false;
  const unsubscribe = network.subscribe(({ isConnected }) => {
    // After a break the old connection is dead. It could take a minute to notice that, and the next attempt would be
    // delayed: so connect anew at once.
    if (wasOffline && isConnected !== false) socket.disconnect().connect();
    wasOffline = isConnected === false;
  });
  return () => {
    clearTimeout(start);
    unsubscribe();
    for (const [event, handle] of handlers) socket.off(event, handle);
    cancelRefresh();
    stopWatchingLine();
    forgetOrderNews();
  };
}

import { listGuestQrPendingInQueryCache } from '@/domain/orders/cachedOrderCounts';
import type { PosOrder } from '@/domain/orders/types';
import { fetchRestaurant } from '@/domain/restaurant/profile';
import {
  autoAcceptAllPendingGuestQrOrders,
  forgetRefusedGuests,
  isAcceptedByItself,
  waitingSinceMs,
} from '@/domain/tables/guestQrAcceptance';
import { getQueryClient } from '@/server/cache/queryClientSingleton';
import { serverNow } from '@/server/session/serverClock';
import { entityId } from '@/utils/ids';
import { callToListedGuest } from './arrivals';
import { isAtBoard } from './notices';
import { refreshOrdersSoon } from './refresh';

/* Guests who ordered while no event reached this device: during an update, a sign-in, or with the line down. */

/** The orders that were tried since the last gap, each once: one that the server refuses is left to staff. */
let tried = new Set<string>();
let isAccepting = false;

/** Each addition to an order gives it a new version. */
const keyOf = (order: PosOrder) => `${entityId(order)}:${order.version ?? ''}`;

export function forgetTriedGuests(): void {
  tried = new Set();
  forgetRefusedGuests();
}

/** Where the restaurant accepts guests' orders by itself: accepts those that wait in the lists. Never rejects. */
export async function acceptMissedGuests(): Promise<void> {
  const waiting = () => listGuestQrPendingInQueryCache(getQueryClient());
  const missed = () => waiting().filter((order) => isAcceptedByItself(order) && !tried.has(keyOf(order)));
  if (isAccepting || isAtBoard() || missed().length === 0) return;
  isAccepting = true;
  try {
    // The owner may have switched off the automatic acceptance on another device.
    await fetchRestaurant({ __skipSessionLogout: true });
    const orders = missed();
    for (const order of orders) tried.add(keyOf(order));
    await autoAcceptAllPendingGuestQrOrders(orders);
    // Those that staff have to accept after all.
    callToMissedGuests(waiting());
    if (orders.length > 0) refreshOrdersSoon();
  } catch {
    // The line is down again: the next lists bring these orders once more.
  } finally {
    isAccepting = false;
  }
}

/**
 * It takes a minute until a dead line is noticed. Whoever has waited for longer is seen on the screen: after a start, staff
 * would be called to all of them at once.
 */
const CALLED_WITHIN_MS = 2 * 60_000;

/** Calls staff to those who have ordered a moment ago. `waiting`: all guests in the lists who wait for staff. */
export function callToMissedGuests(waiting: readonly PosOrder[]): void {
  if (isAtBoard()) return;
  const sinceMs = serverNow() - CALLED_WITHIN_MS;
  for (const order of waiting) {
    if (waitingSinceMs(order) > sinceMs && !isAcceptedByItself(order)) callToListedGuest(order);
  }
}

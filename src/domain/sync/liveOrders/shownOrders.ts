import { usePosUiStore } from '@/domain/billing/posUiStore';
import { listGuestQrPendingInQueryCache } from '@/domain/orders/cachedOrderCounts';
import { isOlderCopy, patchCachedOrders, putCachedOrders } from '@/domain/orders/cachedOrders';
import { waitsAtTable } from '@/domain/orders/rules/acceptance';
import { isOnlineCustomerChannelOrder, tableIdFromOrderRow } from '@/domain/orders/rules/channels';
import type { PosOrder } from '@/domain/orders/types';
import { getQueryClient } from '@/server/cache/queryClientSingleton';
import { entityId } from '@/utils/ids';
import { refreshAroundOrder, refreshOrdersSoon } from './refresh';

/* What events tell of orders shows together, a moment after the first of them: else a burst keeps the screen busy. */

const GATHER_MS = 50;

let created: PosOrder[] = [];
let changes = new Map<string, PosOrder[]>();
let timer: ReturnType<typeof setTimeout> | undefined;

/** A new order joins the lists that it belongs to. */
export function showNewOrder(order: PosOrder): void {
  created.push(order);
  timer ??= setTimeout(show, GATHER_MS);
  refreshAround(order);
}

/** A change, whole or in part, reaches the lists that have the order. */
export function showOrderChange(orderId: string, change: PosOrder): void {
  changes.set(orderId, [...(changes.get(orderId) ?? []), change]);
  timer ??= setTimeout(show, GATHER_MS);
}

/** Some servers tell only that an order has changed, and of which one. */
export function refreshAround(order: PosOrder): void {
  const isWhole = order.status && order.updatedAt && order.items;
  if (!isWhole) {
    refreshOrdersSoon();
    return;
  }
  const isAtTable = tableIdFromOrderRow(order) !== '';
  refreshAroundOrder({ isAtTable, isOnline: isOnlineCustomerChannelOrder(order) });
}

/** What was told to somebody who has signed out is nobody's. */
export function forgetOrderNews(): void {
  clearTimeout(timer);
  timer = undefined;
  created = [];
  changes = new Map();
}

function show(): void {
  const [newOrders, newChanges] = [created, changes];
  forgetOrderNews();
  if (newOrders.length > 0) putCachedOrders(newOrders);
  const unlisted = new Set(newChanges.keys());
  if (newChanges.size > 0) {
    patchCachedOrders((order) => {
      const id = entityId(order);
      unlisted.delete(id);
      return (newChanges.get(id) ?? []).reduce(withChange, order);
    });
  }
  // Whether they belong into the lists now is for the server to say.
  if (unlisted.size > 0) refreshOrdersSoon();
  countWaitingGuests();
}

const withChange = (order: PosOrder, change: PosOrder): PosOrder =>
  isOlderCopy(change, order) ? order : { ...order, ...change };

export function countWaitingGuests(): void {
  const waiting = listGuestQrPendingInQueryCache(getQueryClient());
  const atTables = waiting.filter(waitsAtTable).length;
  usePosUiStore.getState().setGuestQrPendingCount(atTables, waiting.length - atTables);
}

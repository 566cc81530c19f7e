import { usePosUiStore } from '@/domain/billing/posUiStore';
import { noteDayOfOrder } from '@/domain/businessDay/businessDayStore';
import { listGuestQrPendingInQueryCache } from '@/domain/orders/cachedOrderCounts';
import { isOlderCopy, patchCachedOrders, putCachedOrders } from '@/domain/orders/cachedOrders';
import { waitsAtTable } from '@/domain/orders/rules/acceptance';
import { isOnlineCustomerChannelOrder, tableIdFromOrderRow } from '@/domain/orders/rules/channels';
import type { PosOrder } from '@/domain/orders/types';
import { getQueryClient } from '@/server/cache/queryClientSingleton';
import { entityId } from '@/utils/ids';
import { nextMoment, refreshAroundOrder, refreshOrdersSoon } from './refresh';

/* Shows the orders that events bring, those of a moment together: one by one they would keep the screen busy. */

const GATHER_MS = 50;
const REMEMBERED_MS = 60_000;

interface News {
  orderId: string;
  /** The whole order, or a part of it. */
  order: PosOrder;
  isNew: boolean;
}

interface Heard extends News {
  atMs: number;
  moment: number;
}

/** Not on the screens yet. */
let news: News[] = [];
let timer: ReturnType<typeof setTimeout> | undefined;
/** What was heard in the last minute. */
let heard: Heard[] = [];

/** A new order joins the lists that it belongs to. */
export function showNewOrder(order: PosOrder): void {
  take({ orderId: entityId(order), order, isNew: true });
  refreshAround(order);
}

/** A change, whole or in part, reaches the lists that have the order. */
export const showOrderChange = (orderId: string, order: PosOrder): void =>
  take({ orderId, order, isNew: false });

function take(one: News): void {
  news.push(one);
  timer ??= setTimeout(show, GATHER_MS);
  const nowMs = Date.now();
  heard = heard.filter(({ atMs }) => Math.abs(nowMs - atMs) < REMEMBERED_MS);
  // Without its time it could replace something newer when it is shown again.
  if (one.order.updatedAt) heard.push({ ...one, atMs: nowMs, moment: nextMoment() });
}

/** Reads what an event doesn't bring: some servers only tell which order has changed. */
export function refreshAround(order: PosOrder): void {
  noteDayOfOrder(order);
  const isWhole = order.status && order.updatedAt && order.items;
  if (!isWhole) {
    refreshOrdersSoon();
    return;
  }
  refreshAroundOrder({ tableId: tableIdFromOrderRow(order), isOnline: isOnlineCustomerChannelOrder(order) });
}

/** When a user signs out: the next one must not see what was told to him. */
export function forgetOrderNews(): void {
  clearTimeout(timer);
  timer = undefined;
  news = [];
  heard = [];
}

function show(): void {
  const shown = news;
  news = [];
  timer = undefined;
  // Some changed orders are in no list. Only the server knows whether they belong into one now.
  if (lay(shown).size > 0) refreshOrdersSoon();
  countWaitingGuests();
}

/**
 * For a list that has just come: it lacks what events brought since the server was asked for it, so that is laid over it
 * again.
 */
export function showHeardSince(asked: number): void {
  const since = heard.filter(({ moment }) => moment > asked);
  if (since.length > 0) lay(since);
}

/** Lays news over the cached lists. Returns the ids of changed orders that no list has. */
function lay(told: readonly News[]): Set<string> {
  const byOrder = new Map<string, News[]>();
  for (const one of told) byOrder.set(one.orderId, [...(byOrder.get(one.orderId) ?? []), one]);
  const created = [...byOrder.values()].filter((all) => all.some(({ isNew }) => isNew));
  // New orders in their newest form: some lists take only orders that wait, and they may have been accepted meanwhile.
  putCachedOrders(created.map((all) => all.map(({ order }) => order).reduce(newestOf)));
  const unlisted = new Set(byOrder.keys());
  for (const [{ orderId } = { orderId: '' }] of created) unlisted.delete(orderId);
  patchCachedOrders((order) => {
    const id = entityId(order);
    unlisted.delete(id);
    return (byOrder.get(id) ?? []).reduce(withChange, order);
  });
  return unlisted;
}

const newestOf = (one: PosOrder, other: PosOrder): PosOrder =>
  isOlderCopy(other, one) ? { ...other, ...one } : { ...one, ...other };

const withChange = (known: PosOrder, { order }: News): PosOrder =>
  isOlderCopy(order, known) ? known : { ...known, ...order };

/** `waiting`: all that the lists have, for who knows them already. */
export function countWaitingGuests(waiting = listGuestQrPendingInQueryCache(getQueryClient())): void {
  const atTables = waiting.filter(waitsAtTable).length;
  usePosUiStore.getState().setGuestQrPendingCount(atTables, waiting.length - atTables);
}

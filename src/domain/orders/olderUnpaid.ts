import type { QueryClient, QueryKey } from '@tanstack/react-query';
import { storage } from '@/platform/storage';
import { getHttpStatus, isRefusalStatus } from '@/server/http/errors';
import { type AccountStamp, currentAccountStamp, isSameRestaurant } from '@/server/session/accountStamp';
import { serverNow } from '@/server/session/jwt';
import { entityId } from '@/utils/ids';
import { parseJson } from '@/utils/parseJson';
import { pause } from '@/utils/pause';
import { isRecord, listOf } from '@/utils/serverValues';
import { orderAPI } from './api';
import { addOlderOrders, type OrdersTabData, putCachedOrder, withOlderOrders } from './cachedOrders';
import { ORDER_LIST_STATUSES } from './ordersTab';
import { PAGE_SIZE, readPages } from './pages';
import { readOrder, readOrderList } from './replies';
import { createdAtMs } from './rules/fields';
import { isListedFor, isOfLastHours, WEEK_HOURS } from './rules/listedHours';
import { isWaitingOrder } from './rules/tabs';
import type { PosOrder } from './types';

/*
 * The orders tab gets the newest orders only, on a busy evening those of the last hour or two. What waits for an answer or
 * for money stays in it all the same, however many come after it, and for a week.
 */

const isCut = ({ allOrders, bundle }: OrdersTabData) =>
  bundle.counts.total > allOrders.length || allOrders.length === PAGE_SIZE;

const SHOWN_MS = 500;

/** Events may have been missed, and no list tells any more what became of the older orders. */
let isInDoubt = false;

export function doubtOlderOrders(): void {
  isInDoubt = true;
}

/** The newest orders, and of those that were known before what is older and still waits. */
export function keepOlderUnpaid(
  known: OrdersTabData | undefined,
  fetched: OrdersTabData,
  hoursAgo: number,
): OrdersTabData {
  if (!known) return fetched;
  const listed = new Set(fetched.allOrders.map(entityId));
  const older = known.allOrders.filter(
    (order) =>
      !listed.has(entityId(order)) &&
      isWaitingOrder(order) &&
      isListedFor(order, hoursAgo) &&
      // Of these hours the list has everything that there is.
      (isCut(fetched) || !isOfLastHours(order, hoursAgo)),
  );
  if (isInDoubt) {
    isInDoubt = false;
    // Once the list shows them, or it would bring back what it was made of.
    setTimeout(() => void readAgain(older), SHOWN_MS);
  }
  return withOlderOrders(fetched, older);
}

/** One after another: a hundred tables at once would hold up a sale. Until the server answers, an order stands as it was known. */
async function readAgain(orders: readonly PosOrder[]): Promise<void> {
  for (const order of orders) {
    try {
      const current = readOrder((await orderAPI.getOrder(entityId(order))).data);
      if (current) putCachedOrder(current);
    } catch (error) {
      if (getHttpStatus(error) !== null) continue;
      // The line is dead once more.
      doubtOlderOrders();
      return;
    }
  }
}

/** How far back the lists reach without a gap: since then more may have come than one list holds. */
function reachOf({ bundle: { categories }, allOrders }: OrdersTabData): number {
  const cut = Object.values(categories).filter(({ data, count }) => count > data.length);
  const lists = cut.length > 0 ? cut.map(({ data }) => data) : [allOrders];
  return Math.max(...lists.map((orders) => Math.min(...orders.map(createdAtMs))));
}

const fetchOrders = (page: number) =>
  orderAPI.getOrdersList({
    page,
    hoursAgo: WEEK_HOURS,
    scope: 'all',
    view: 'kitchen',
    includeTotal: '0',
    limit: PAGE_SIZE,
    status: ORDER_LIST_STATUSES,
  });

const PAUSE_MS = 2_000;
const HOUR_MS = 3_600_000;

/** When the newest order of the last list was made. */
let knownUntilMs = 0;
let lastListMs = 0;
/** What came after this moment, and before the list begins, nobody has looked through. */
let missedSinceMs = Number.POSITIVE_INFINITY;
/** Orders that waited when the app was last in use. */
let left: readonly string[] = [];
let isReading = false;

const KEY = 'tavolex-older-orders-v1';

/** Belongs before the first list: a week of orders is many megabytes, and all but the last were looked through before. */
export async function recallOlderOrders(): Promise<void> {
  const stored = parseJson(await storage.getItem(KEY).catch(() => null));
  const isOwn = isRecord(stored) && isSameRestaurant(stored.account as AccountStamp, currentAccountStamp());
  knownUntilMs = isOwn ? Number(stored.untilMs) || 0 : 0;
  lastListMs = knownUntilMs;
  missedSinceMs = Number.POSITIVE_INFINITY;
  left = isOwn ? listOf(stored.waiting).map(String) : [];
}

export function keepForNextStart({ allOrders }: OrdersTabData): void {
  const account = currentAccountStamp();
  const waiting = new Set([...allOrders.filter(isWaitingOrder).map(entityId), ...left]);
  const seen = { account, untilMs: Math.min(knownUntilMs, missedSinceMs), waiting: [...waiting] };
  // Without it the next start takes longer.
  storage.setItem(KEY, JSON.stringify(seen)).catch(() => undefined);
}

/** An order that the server doesn't give any more waits for nobody. */
function asRefusal(error: unknown): { data: null } {
  if (isRefusalStatus(getHttpStatus(error) ?? 0)) return { data: null };
  throw error;
}

/**
 * Looks for older orders that wait: at a start, and when more have come during a gap than the list holds. It takes its time,
 * for nobody waits for it.
 */
export async function findOlderUnpaid(
  client: QueryClient,
  queryKey: QueryKey,
  fetched: OrdersTabData,
  hoursAgo: number,
): Promise<void> {
  const nowMs = serverNow();
  const hasGap = isCut(fetched) ? reachOf(fetched) > knownUntilMs : lastListMs < nowMs - hoursAgo * HOUR_MS;
  if (hasGap) missedSinceMs = Math.min(missedSinceMs, knownUntilMs);
  lastListMs = nowMs;
  knownUntilMs = Math.max(...fetched.allOrders.map(createdAtMs), 0);
  const listed = new Set(fetched.allOrders.map(entityId));
  left = left.filter((id) => !listed.has(id));
  if (isReading || (missedSinceMs === Number.POSITIVE_INFINITY && left.length === 0)) return;
  isReading = true;
  const query = client.getQueryCache().find({ queryKey });
  const ask = async (request: () => Promise<{ data: unknown }>) => {
    const { data } = await request();
    if (client.getQueryCache().find({ queryKey }) !== query) throw new Error('Somebody else has signed in');
    return data;
  };
  const fetchPage = async (page: number) => {
    await pause(PAUSE_MS);
    return readOrderList(await ask(() => fetchOrders(page)));
  };
  try {
    await pause(SHOWN_MS);
    for (const id of left) {
      const order = readOrder(await ask(() => orderAPI.getOrder(id).catch(asRefusal)));
      left = left.filter((one) => one !== id);
      if (order && isWaitingOrder(order)) addOlderOrders([order]);
    }
    if (missedSinceMs === Number.POSITIVE_INFINITY) return;
    await readPages(
      fetchPage,
      (orders) => {
        addOlderOrders(orders.filter(isWaitingOrder));
        return orders.every((order) => createdAtMs(order) >= missedSinceMs);
      },
      // Of a full list the tab has the first page.
      isCut(fetched) ? 2 : 1,
    );
    missedSinceMs = Number.POSITIVE_INFINITY;
  } catch {
    // The next fetch of the list leads here again.
  } finally {
    isReading = false;
  }
}

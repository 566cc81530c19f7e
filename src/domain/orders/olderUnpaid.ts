import type { QueryClient, QueryKey } from '@tanstack/react-query';
import { storage } from '@/platform/storage';
import { isRefusal } from '@/server/http/errors';
import { type AccountStamp, currentAccountStamp, isSameRestaurant } from '@/server/session/accountStamp';
import { serverNow } from '@/server/session/serverClock';
import { entityId } from '@/utils/ids';
import { msSince } from '@/utils/msSince';
import { parseJson } from '@/utils/parseJson';
import { pause } from '@/utils/pause';
import { isRecord, listOf } from '@/utils/serverValues';
import { orderAPI } from './api';
import { addOlderOrders, type OrdersTabData, putCachedOrder, withOlderOrders } from './cachedOrders';
import { EVERY_ORDER } from './ordersTab';
import { PAGE_SIZE, readPages } from './pages';
import { readOrder, readOrderList } from './replies';
import { createdAtMs } from './rules/fields';
import { isListedFor, isOfLastHours, WEEK_HOURS } from './rules/listedHours';
import { orderWithinHoursAgo } from './rules/search';
import { isWaitingOrder } from './rules/tabs';
import type { PosOrder } from './types';

/*
 * The orders tab fetches the newest orders only, on a busy evening those of the last hour or two. Orders that wait for an
 * answer or for money have to stay in it for a week, however many come after them: they are kept, and looked for, here.
 * What a customer pays later is kept for longer, on devices that have seen it within its first week.
 */

const isCut = ({ allOrders, bundle }: OrdersTabData) =>
  bundle.counts.total > allOrders.length || allOrders.length === PAGE_SIZE;

const SHOWN_MS = 500;
const HOUR_MS = 3_600_000;
/** Some lines lose single requests, and while events come the list itself is fetched every half an hour only. */
const AGAIN_MS = 45_000;

/**
 * Whether events may have been missed. The older orders then have to be read one by one, for the fetched list doesn't have
 * them.
 */
let isInDoubt = false;
/**
 * The same for what is paid later and older than a week. That can be hundreds of orders, and some lines break every few
 * minutes: they are read once an hour at most. Before staff take money, the order is read in any case.
 */
let isCreditInDoubt = false;
let creditReadAtMs = 0;

export function doubtOlderOrders(): void {
  isInDoubt = true;
  isCreditInDoubt = true;
}

/** Those of the orders that have to be read now. */
function takeDoubtful(orders: readonly PosOrder[]): PosOrder[] {
  const isCreditDue = isCreditInDoubt && msSince(creditReadAtMs) >= HOUR_MS;
  const doubtful = orders.filter((order) =>
    orderWithinHoursAgo(order, WEEK_HOURS) ? isInDoubt : isCreditDue,
  );
  isInDoubt = false;
  if (isCreditDue) {
    isCreditInDoubt = false;
    creditReadAtMs = Date.now();
  }
  return doubtful;
}

/** The fetched orders, and of the known ones those that are older and still wait. */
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
      // A list that isn't cut has all orders of these hours: one that it lacks doesn't wait any more.
      (isCut(fetched) || !isOfLastHours(order, hoursAgo)),
  );
  const doubtful = takeDoubtful(older);
  for (const order of doubtful) unsure.add(entityId(order));
  // Not before the cache has this list, which would overwrite the newer answers with the older orders.
  if (doubtful.length > 0) readAgainIn(SHOWN_MS);
  return withOlderOrders(fetched, older);
}

/** Orders that still have to be read again. */
const unsure = new Set<string>();
let isReadingAgain = false;
let nextReading: ReturnType<typeof setTimeout> | undefined;

function readAgainIn(delayMs: number): void {
  clearTimeout(nextReading);
  nextReading = setTimeout(readAgain, delayMs);
}

/** One after another: a hundred tables at once would hold up a sale. Until the server answers, an order stands as it was known. */
async function readAgain(): Promise<void> {
  if (isReadingAgain) return;
  isReadingAgain = true;
  // Also reaches those that are added meanwhile.
  for (const id of unsure) {
    unsure.delete(id);
    try {
      const current = readOrder((await orderAPI.getOrder(id)).data);
      if (current) putCachedOrder(current);
    } catch (error) {
      if (isRefusal(error)) continue;
      unsure.add(id);
      readAgainIn(AGAIN_MS);
      break;
    }
  }
  isReadingAgain = false;
}

/** Since when the lists have every order: before that, one that was cut may lack some. */
function reachOf({ bundle: { categories }, allOrders }: OrdersTabData): number {
  const cut = Object.values(categories).filter(({ data, count }) => count > data.length);
  const lists = cut.length > 0 ? cut.map(({ data }) => data) : [allOrders];
  return Math.max(...lists.map((orders) => Math.min(...orders.map(createdAtMs))));
}

const fetchOrders = (page: number) =>
  orderAPI.getOrdersList({ ...EVERY_ORDER, page, hoursAgo: WEEK_HOURS, includeTotal: '0' });

const PAUSE_MS = 2_000;

/** When the newest order of the last list was made. */
let knownUntilMs = 0;
let lastListMs = 0;
/** Orders that were made after this moment, and before the fetched list begins, still have to be looked through. */
let missedSinceMs = Number.POSITIVE_INFINITY;
/** Orders that waited when the app was last in use. */
let left: readonly string[] = [];
let isReading = false;

const KEY = 'tavolex-older-orders-v1';

/**
 * Recalls how far the orders were looked through when the app was last in use. To be called before the first list is
 * fetched: without it a whole week would be read, which is many megabytes.
 */
export async function recallOlderOrders(): Promise<void> {
  const stored = parseJson(await storage.getItem(KEY).catch(() => null));
  const isOwn = isRecord(stored) && isSameRestaurant(stored.account as AccountStamp, currentAccountStamp());
  knownUntilMs = isOwn ? Number(stored.untilMs) || 0 : 0;
  lastListMs = knownUntilMs;
  missedSinceMs = Number.POSITIVE_INFINITY;
  unsure.clear();
  left = isOwn ? listOf(stored.waiting).map(String) : [];
}

export function keepForNextStart({ allOrders }: OrdersTabData): void {
  const account = currentAccountStamp();
  const waiting = new Set([...allOrders.filter(isWaitingOrder).map(entityId), ...left]);
  const seen = { account, untilMs: Math.min(knownUntilMs, missedSinceMs), waiting: [...waiting] };
  // If this fails, the next start reads more orders.
  storage.setItem(KEY, JSON.stringify(seen)).catch(() => undefined);
}

/** When the server refuses to give an order, nobody waits for it any more. */
function asRefusal(error: unknown): { data: null } {
  if (isRefusal(error)) return { data: null };
  throw error;
}

/**
 * Looks for older orders that still wait: at a start, and when more orders came since the last fetch than the list holds. It
 * pauses between its requests, for nobody waits for it.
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
  const query = client.getQueryCache().find({ queryKey });
  const isOver = () => client.getQueryCache().find({ queryKey }) !== query;
  // A list that was cut is the first page already.
  await readMissed(isOver, isCut(fetched) ? 2 : 1);
}

let nextSearch: ReturnType<typeof setTimeout> | undefined;

/** `isOver` tells that somebody else has signed in. */
async function readMissed(isOver: () => boolean, firstPage: number): Promise<void> {
  const isComplete = () => missedSinceMs === Number.POSITIVE_INFINITY;
  if (isReading || isOver() || (isComplete() && left.length === 0)) return;
  clearTimeout(nextSearch);
  isReading = true;
  const ask = async (request: () => Promise<{ data: unknown }>) => {
    const { data } = await request();
    if (isOver()) throw new Error('Somebody else has signed in');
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
    if (isComplete()) return;
    await readPages(
      fetchPage,
      (orders) => {
        addOlderOrders(orders.filter(isWaitingOrder));
        return orders.every((order) => createdAtMs(order) >= missedSinceMs);
      },
      firstPage,
    );
    missedSinceMs = Number.POSITIVE_INFINITY;
  } catch {
    nextSearch = setTimeout(() => void readMissed(isOver, firstPage), AGAIN_MS);
  } finally {
    isReading = false;
  }
}

import type { Query, QueryClient } from '@tanstack/react-query';
import { followDay } from '@/domain/businessDay/businessDayStore';
import { refreshTable } from '@/domain/tables/oneTable';
import { listArrival } from '@/server/cache/listArrival';
import { getQueryClient } from '@/server/cache/queryClientSingleton';
import { noteUntold } from '@/server/realtime/socket';

/*
 * Reads the server's lists anew after events, once for several of them. On a busy evening the lists are some megabytes: an
 * event that brings the whole order doesn't have them read.
 */

const QUIET_MS = 250;
const LONGEST_WAIT_MS = 800;
const ROOM_MS = 10_000;

type List = 'orders' | 'tables' | 'online-orders';

let wanted = new Set<List>();
let timer: ReturnType<typeof setTimeout> | undefined;
let roomTimer: ReturnType<typeof setTimeout> | undefined;
let firstAskedAtMs = 0;

/** Numbers everything that happens. Times wouldn't do, for clocks are set. */
let moment = 1;
let lastNews = 0;

export function nextMoment(): number {
  moment += 1;
  return moment;
}

function noteNews(): void {
  lastNews = nextMoment();
}

/** Fetches everything around orders anew. */
export function refreshOrdersSoon(): void {
  noteNews();
  fetchSoon('orders', 'tables', 'online-orders');
}

/** The same after an event that brought the whole order: the lists of orders show it already. */
export function refreshAroundOrder({ tableId, isOnline }: { tableId: string; isOnline: boolean }): void {
  noteNews();
  if (tableId) refreshTable(tableId);
  fetchSoon(...(isOnline ? (['online-orders'] as const) : []));
}

/**
 * To be called after each connection. Events reach the device only when the server has let it into its restaurant's room,
 * and the server doesn't say when that is: so everything is read once more some seconds later.
 */
export function refreshOnceInRoom(): void {
  clearTimeout(roomTimer);
  roomTimer = setTimeout(refreshOrdersSoon, ROOM_MS);
  noteUntold(Date.now() + ROOM_MS);
}

function fetchSoon(...lists: List[]): void {
  for (const list of lists) wanted.add(list);
  const nowMs = Date.now();
  if (timer === undefined) firstAskedAtMs = nowMs;
  clearTimeout(timer);
  timer = setTimeout(refresh, Math.min(QUIET_MS, firstAskedAtMs + LONGEST_WAIT_MS - nowMs));
}

export function cancelRefresh(): void {
  clearTimeout(timer);
  clearTimeout(roomTimer);
  timer = undefined;
  wanted = new Set();
}

function refresh(): void {
  const lists = wanted;
  wanted = new Set();
  timer = undefined;
  // Also when no list is wanted: an order may have opened the day.
  followDay();
  void refetchAfterNews(lastNews, ({ queryKey }) => lists.has(queryKey[0] as List));
}

/** On a slow line news come faster than lists: if each had the list begun anew, none would ever arrive. */
async function refetchAfterNews(change: number, isChosen: (query: Query) => boolean): Promise<void> {
  const isOnItsWay = (query: Query) => isChosen(query) && query.state.fetchStatus === 'fetching';
  const coming = getQueryClient()?.refetchQueries({ predicate: isOnItsWay }, { cancelRefetch: false });
  void refetchAskedBefore(change, (query) => isChosen(query) && !isOnItsWay(query));
  await listArrival(Promise.resolve(coming));
  await refetchAskedBefore(change, isChosen);
}

/** Fetches the chosen queries anew if the server was asked for them before that moment, or if they have failed. */
export async function refetchAskedBefore(change: number, isChosen: (query: Query) => boolean): Promise<void> {
  const client = getQueryClient();
  const isOld = (query: Query) => isChosen(query) && !isAskedSince(query, change);
  const begunAnew = client
    ?.getQueryCache()
    .findAll({ predicate: isOld, type: 'active', fetchStatus: 'fetching' });
  const fetched = client?.invalidateQueries({ predicate: isOld });
  // The library doesn't tell of a fetch that takes the place of another.
  for (const query of begunAnew ?? []) {
    if (query.state.data !== undefined) noteAsked(query);
  }
  await fetched;
  // A query's very first fetch isn't begun anew by this, only joined. Its answer may be too old, so it is fetched once more.
  const hasJoined = (query: Query) => isOld(query) && query.state.status === 'success';
  await client?.refetchQueries({ predicate: hasJoined, type: 'active' });
}

/**
 * For each query: when the server was asked for the data that it holds, and when for the answer that it waits for. However
 * late an answer comes, it tells how things were when the server was asked.
 */
const asked = new WeakMap<Query, { forData: number; now: number }>();
/** For queries that were asked for before `followFetches` was called. */
const AT_START = { forData: 0, now: 1 };

const noteAsked = (query: Query) =>
  asked.set(query, { ...(asked.get(query) ?? AT_START), now: nextMoment() });

function isAskedSince(query: Query, change: number): boolean {
  const { forData, now } = asked.get(query) ?? AT_START;
  const { fetchStatus, status } = query.state;
  return fetchStatus === 'fetching' ? now > change : forData > change && status === 'success';
}

/**
 * Notes when the server is asked for each query, so that an event about something older needs no second fetch: whoever
 * changes an order fetches it anew, and so does a start or the return of the network. `onOrders` is called when orders have
 * come, with the moment at which the server was asked for them. Returns the way to stop following.
 */
export function followFetches(client: QueryClient, onOrders: (asked: number) => void): () => void {
  return client.getQueryCache().subscribe((event) => {
    if (event.type !== 'updated') return;
    const { query, action } = event;
    if (action.type === 'fetch') noteAsked(query);
    if (action.type !== 'success' || action.manual) return;
    const known = asked.get(query) ?? AT_START;
    asked.set(query, { ...known, forData: known.now });
    if (query.queryKey[0] === 'orders' || query.queryKey[0] === 'online-orders') onOrders(known.now);
  });
}

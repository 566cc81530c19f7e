import type { Query, QueryClient } from '@tanstack/react-query';
import { useBusinessDayStore } from '@/domain/businessDay/businessDayStore';
import { refreshTable } from '@/domain/tables/oneTable';
import { getQueryClient } from '@/server/cache/queryClientSingleton';
import { noteUntold } from '@/server/realtime/socket';

/*
 * The server's lists follow what events tell, once for a burst. On a busy evening they are some megabytes, so an event that has
 * told all of an order has none of them read.
 */

const QUIET_MS = 250;
const LONGEST_WAIT_MS = 800;
const ROOM_MS = 10_000;

type List = 'orders' | 'tables' | 'online-orders';

let wanted = new Set<List>();
let timer: ReturnType<typeof setTimeout> | undefined;
let roomTimer: ReturnType<typeof setTimeout> | undefined;
let firstAskedAtMs = 0;

/** Numbers what happens, for clocks jump. */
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

/** The same for an event that brought the whole order, which the lists of orders show by now. */
export function refreshAroundOrder({ tableId, isOnline }: { tableId: string; isOnline: boolean }): void {
  noteNews();
  if (tableId) refreshTable(tableId);
  fetchSoon(...(isOnline ? (['online-orders'] as const) : []));
}

/**
 * After each connection. The server doesn't say when it has let the device into its restaurant's room, and what happens until
 * then it tells nobody.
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
  void useBusinessDayStore.getState().fetchCurrentDay({ ensure: false });
  void refetchAskedBefore(lastNews, ({ queryKey }) => lists.has(queryKey[0] as List));
}

/** Fetches anew those of the chosen queries that the server was asked for before that moment, or that have failed. */
export async function refetchAskedBefore(change: number, isChosen: (query: Query) => boolean): Promise<void> {
  const client = getQueryClient();
  const isOld = (query: Query) => isChosen(query) && !isAskedSince(query, change);
  await client?.invalidateQueries({ predicate: isOld });
  // A first reading can't be overtaken: whoever asked again has only joined it.
  const hasJoined = (query: Query) => isOld(query) && query.state.status === 'success';
  await client?.refetchQueries({ predicate: hasJoined, type: 'active' });
}

/** When the server was asked for what a query holds, and for what it waits for: a late reply tells of that moment. */
const asked = new WeakMap<Query, { forData: number; now: number }>();
/** Asked for at the start, before anybody followed. */
const AT_START = { forData: 0, now: 1 };

function isAskedSince(query: Query, change: number): boolean {
  const { forData, now } = asked.get(query) ?? AT_START;
  const { fetchStatus, status } = query.state;
  return fetchStatus === 'fetching' ? now > change : forData > change && status === 'success';
}

/**
 * Whoever changes an order fetches it anew, and so does a start or the return of the network: events that come meanwhile
 * need no second fetch. `onOrders` hears that orders have come, and at which moment the server was asked for them. Returns the
 * way to stop following.
 */
export function followFetches(client: QueryClient, onOrders: (asked: number) => void): () => void {
  return client.getQueryCache().subscribe((event) => {
    if (event.type !== 'updated') return;
    const { query, action } = event;
    const known = asked.get(query) ?? AT_START;
    if (action.type === 'fetch') {
      asked.set(query, { ...known, now: nextMoment() });
    }
    if (action.type !== 'success' || action.manual) return;
    asked.set(query, { ...known, forData: known.now });
    if (query.queryKey[0] === 'orders' || query.queryKey[0] === 'online-orders') onOrders(known.now);
  });
}

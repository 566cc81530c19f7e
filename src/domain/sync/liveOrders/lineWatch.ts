import { doubtOlderOrders } from '@/domain/orders/olderUnpaid';
import { fetchOrdersSummary } from '@/domain/orders/useOrderLists';
import { appState } from '@/platform/appState';
import { getIsOnlineCached } from '@/server/offline/network';
import { pause } from '@/utils/pause';
import { refreshOrdersSoon } from './refresh';

/*
 * Events tell of each change. But a connection can stand and bring none, when the server has forgotten to which restaurant
 * the device belongs. So the day's figures are compared now and then: they are some bytes, the lists some megabytes.
 */

/**
 * Shortly before the lists are read again after a connection: a change that they don't bring then shows in the next figures.
 */
const FIRST_MS = 9_000;
const EVERY_MS = 120_000;
/** An event may come later than the figures that it has changed. */
const LATE_MS = 3_000;

/** How many events have come. */
let heard = 0;
/** The last figures, and what had been heard when they were asked for. */
let known: { figures: string; heard: number } | null = null;
let timer: ReturnType<typeof setTimeout> | undefined;

export function noteHeard(): void {
  heard += 1;
}

/** To be called after each connection. */
export function watchLine(): void {
  stopWatchingLine();
  timer = setTimeout(look, FIRST_MS, { isFirst: true });
}

export function stopWatchingLine(): void {
  clearTimeout(timer);
  // A `look` that still waits for its figures notices by this that it is over.
  timer = undefined;
  known = null;
}

async function look({ isFirst = false } = {}): Promise<void> {
  const own = setTimeout(look, EVERY_MS);
  timer = own;
  // Nothing to compare now: everything is read anew when the app or the network comes back.
  if (appState.current() !== 'active' || !getIsOnlineCached()) return;
  const heardBefore = heard;
  const figures = await fetchOrdersSummary().then(JSON.stringify, () => null);
  if (figures === null || timer !== own) return;
  const last = known;
  known = { figures, heard: heardBefore };
  if (isFirst || last?.figures === figures) return;
  await pause(LATE_MS);
  if (timer !== own || (last !== null && last.heard !== heard)) return;
  doubtOlderOrders();
  refreshOrdersSoon();
}

import { fetchOrdersSummary } from '@/domain/orders/useOrderLists';
import { appState } from '@/platform/appState';
import { getIsOnlineCached } from '@/server/offline/network';
import { pause } from '@/utils/pause';
import { refreshOrdersSoon } from './refresh';

/*
 * Events tell of each change, but a line can stand and bring nothing: the server may have forgotten in which restaurant the
 * device is. So the day's figures are asked for now and then, which are some bytes in place of some megabytes.
 */

/** A moment before all is read after a connection: what the reading doesn't show, the next figures do. */
const FIRST_MS = 9_000;
const EVERY_MS = 120_000;
/** An event may come later than the figures that it has changed. */
const LATE_MS = 3_000;

/** Counts events. */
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
  // A look that waits for its figures sees by it that it's over.
  timer = undefined;
  known = null;
}

async function look({ isFirst = false } = {}): Promise<void> {
  const own = setTimeout(look, EVERY_MS);
  timer = own;
  // Whoever comes back has all read anew.
  if (appState.current() !== 'active' || !getIsOnlineCached()) return;
  const heardBefore = heard;
  const figures = await fetchOrdersSummary().then(JSON.stringify, () => null);
  if (figures === null || timer !== own) return;
  const last = known;
  known = { figures, heard: heardBefore };
  if (isFirst || last?.figures === figures) return;
  await pause(LATE_MS);
  if (timer === own && (last === null || last.heard === heard)) refreshOrdersSoon();
}

import { useBusinessDayStore } from '@/domain/businessDay/businessDayStore';
import { isLocalPlaceholderOrderId } from '@/domain/orders/rules/cartLines';
import { appState } from '@/platform/appState';
import { network } from '@/platform/network';
import { devWarn } from '@/platform/telemetry';
import { getIsOnline, isNetStateOnline } from '@/server/offline/network';
import { getSocket } from '@/server/realtime/socket';
import { AuthSessionManager, runWhenBackgroundAllowed } from '@/server/session';
import { patchTablesListCurrentOrder } from '../cachedTables';
import { fetchRunningTableOrder } from '../runningOrder';
import { flushDueWrites } from './dineInOutbox';
import { awaitsFirstAcceptance, dropForgottenLines, isBlank, rowOf } from './dineInRows';
import { openDineIn, saveWhatIsLeft } from './dineInStorage';
import { useDineInStore } from './dineInStore';
import type { DineInState } from './dineInTypes';

/* Sends what was done at the tables and the server doesn't have yet, again and again until it arrives. */

const INTERVAL_MS = 6_000;
/** How many intervals are skipped at most: a server that doesn't answer is asked once a minute in the end. */
const MOST_SKIPPED = 9;

let interval: ReturnType<typeof setInterval> | undefined;
let timer: ReturnType<typeof setTimeout> | undefined;
let isRunning = false;
let unanswered = 0;
let roundsToSkip = 0;

/** Returns the way to stop it. */
export function installDineInBackgroundSync(): () => void {
  clearInterval(interval);
  interval = setInterval(() => {
    if (roundsToSkip > 0) roundsToSkip -= 1;
    else scheduleDineInBackgroundSync(0);
  }, INTERVAL_MS);
  const subscriptions = [
    appState.subscribe((state) => {
      if (state === 'active') scheduleDineInBackgroundSync(200);
    }),
    network.subscribe((state) => {
      if (isNetStateOnline(state)) scheduleDineInBackgroundSync(300);
    }),
  ];
  scheduleDineInBackgroundSync(800);
  return () => {
    clearInterval(interval);
    clearTimeout(timer);
    for (const stop of subscriptions) stop();
  };
}

/** Asks for a pass. Another call before it begins starts the wait anew. */
export function scheduleDineInBackgroundSync(delayMs = 400): void {
  clearTimeout(timer);
  timer = setTimeout(() => void runDineInBackgroundSyncPass(), delayMs);
}

/** One pass over all tables. A call while one runs only stores what isn't stored yet. Never rejects. */
export async function runDineInBackgroundSyncPass(): Promise<void> {
  useDineInStore.setState((state) => dropForgottenLines(state, Date.now()));
  await saveWhatIsLeft().catch((error) => devWarn('[dineInBackgroundSync] tables not stored', error));
  if (isRunning) return;
  isRunning = true;
  try {
    if (!AuthSessionManager.isAuthenticated() || !(await getIsOnline())) return;
    const isAnswered = await runWhenBackgroundAllowed(syncTables);
    if (isAnswered === null) return;
    unanswered = isAnswered ? 0 : unanswered + 1;
    roundsToSkip = Math.min(2 ** unanswered - 1, MOST_SKIPPED);
  } catch (error) {
    devWarn('[dineInBackgroundSync] pass failed', error);
  } finally {
    isRunning = false;
  }
}

/** The tables that got no answer, the latest last. */
let unansweredTables: string[] = [];

/** False when the server didn't answer. */
async function syncTables(): Promise<boolean> {
  await openDineIn();
  const waiting = new Set(useDineInStore.getState().writes.map(({ tableId }) => tableId));
  unansweredTables = unansweredTables.filter((tableId) => waiting.has(tableId));
  // Tables without an answer come last: one that never gets any would hold up all others.
  const place = (tableId: string) => unansweredTables.indexOf(tableId);
  for (const tableId of [...waiting].sort((a, b) => place(a) - place(b))) {
    if (await flushDueWrites(tableId)) continue;
    // The server wouldn't answer for the next table either: the pass ends here.
    unansweredTables = [...unansweredTables.filter((other) => other !== tableId), tableId];
    return false;
  }
  // With a live connection, events tell when something changes at a table. Without one this has to look.
  return getSocket().connected || findOrderOfEmptyTable();
}

/** Somebody else may have opened an order at the table that has just been chosen here. */
async function findOrderOfEmptyTable(): Promise<boolean> {
  const state = useDineInStore.getState();
  const { activeTableId: tableId, activeTableName, loadExistingOrder } = state;
  if (!tableId || !isBlank(rowOf(state, tableId))) return true;
  const { businessDate } = useBusinessDayStore.getState();
  const order = await fetchRunningTableOrder(tableId, businessDate).catch(() => undefined);
  if (order && !awaitsFirstAcceptance(order) && loadExistingOrder(tableId, activeTableName, order)) {
    patchTablesListCurrentOrder(tableId, order);
  }
  return order !== undefined;
}

/** How many tables have something that the server lacks. */
export function countPendingLocalDineInSync(
  state: Pick<DineInState, 'tableOrders' | 'writes'> = useDineInStore.getState(),
): number {
  const waiting = Object.entries(state.tableOrders)
    .filter(
      ([, row]) => isLocalPlaceholderOrderId(row.orderId) && row.items.length + row.sentItems.length > 0,
    )
    .map(([tableId]) => tableId);
  return new Set([...waiting, ...state.writes.map(({ tableId }) => tableId)]).size;
}

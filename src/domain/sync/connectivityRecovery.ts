import type { Query } from '@tanstack/react-query';
import { useBusinessDayStore } from '@/domain/businessDay/businessDayStore';
import { type RecoveryPhase, useOfflineStore } from '@/domain/checkout/offlineStore';
import { runDineInBackgroundSyncPass } from '@/domain/tables/dineInBackgroundSync';
import { appState } from '@/platform/appState';
import { network } from '@/platform/network';
import { devWarn } from '@/platform/telemetry';
import { getQueryClient } from '@/server/cache/queryClientSingleton';
import { rememberNetworkSnapshot } from '@/server/http/networkDiagnostics';
import {
  configureNetworkReachability,
  getIsOnline,
  getIsOnlineCached,
  getNetworkSnapshot,
  isNetStateOnline,
  snapshotFromNetState,
} from '@/server/offline/network';
import { flushQueuedMutations, requeueDeadLetterMutations } from '@/server/offline/offlineMutationQueue';

/* Brings the device and the server back in step whenever the network, or the user, returns. */

/**
 * One after another; one that fails keeps no later one from its turn. Whoever keeps something for the server adds a step:
 * after the day, which decides what is taken.
 */
const STEPS: { name: string; run: () => Promise<unknown> }[] = [
  { name: 'business day', run: () => useBusinessDayStore.getState().fetchCurrentDay({ ensure: false }) },
  { name: 'dead letters', run: requeueDeadLetterMutations },
  { name: 'mutation queue', run: flushQueuedMutations },
  { name: 'counter sales', run: () => useOfflineStore.getState().syncOrders() },
  { name: 'table orders', run: runDineInBackgroundSyncPass },
  { name: 'server data', run: refreshServerData },
];

const DELAY_MS = 200;
const JUST_LOADED_MS = 10_000;

let running: Promise<void> | null = null;
let timer: ReturnType<typeof setTimeout> | undefined;

const setSyncState = (phase: RecoveryPhase) => useOfflineStore.getState().setRecoveryPhase(phase);

/** Starts a pass, or joins the one that runs. Without a network there is none. */
export function runOnlineRecovery(): Promise<void> | undefined {
  if (!getIsOnlineCached()) {
    setSyncState('offline');
    return undefined;
  }
  running ??= recover().finally(() => {
    running = null;
  });
  return running;
}

async function recover(): Promise<void> {
  setSyncState('syncing');
  for (const { name, run } of STEPS) {
    try {
      await run();
    } catch (error) {
      devWarn(`[onlineRecovery] ${name} failed`, error);
    }
  }
  // The network may have gone meanwhile.
  setSyncState(getIsOnlineCached() ? 'online' : 'offline');
}

async function refreshServerData(): Promise<void> {
  for (const data of ['orders', 'menu', 'tables', 'reports']) {
    // A thousand dishes that a start has just loaded are not loaded again.
    const isOld = ({ state }: Query) => data !== 'menu' || Date.now() - state.dataUpdatedAt > JUST_LOADED_MS;
    await getQueryClient()?.invalidateQueries({ queryKey: [data], predicate: isOld });
  }
}

/** One pass for a burst of reasons. */
export function scheduleOnlineRecovery(): void {
  clearTimeout(timer);
  timer = setTimeout(runOnlineRecovery, DELAY_MS);
}

/** Recovers whenever the app or the network comes back. Returns the way to stop it. */
export function installConnectivityAndRecovery(): () => void {
  configureNetworkReachability();
  void getNetworkSnapshot().then(rememberNetworkSnapshot);
  const follow = (isOnline: boolean) => (isOnline ? scheduleOnlineRecovery() : setSyncState('offline'));
  const subscriptions = [
    appState.subscribe((state) => {
      if (state === 'active') scheduleOnlineRecovery();
    }),
    network.subscribe((state) => {
      rememberNetworkSnapshot(snapshotFromNetState(state));
      follow(isNetStateOnline(state));
    }),
  ];
  void getIsOnline().then(follow);
  return () => {
    for (const stop of subscriptions) stop();
    clearTimeout(timer);
  };
}

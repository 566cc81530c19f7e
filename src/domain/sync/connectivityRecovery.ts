import { useBusinessDayStore } from '@/domain/businessDay/businessDayStore';
import { type RecoveryPhase, useOfflineStore } from '@/domain/checkout/offlineStore';
import { followAcceptances } from '@/domain/orders/acceptedDishes';
import { appState } from '@/platform/appState';
import { network } from '@/platform/network';
import { devWarn } from '@/platform/telemetry';
import { rememberNetworkSnapshot } from '@/server/http/networkDiagnostics';
import {
  configureNetworkReachability,
  getIsOnline,
  getIsOnlineCached,
  getNetworkSnapshot,
  isNetStateOnline,
  snapshotFromNetState,
} from '@/server/offline/network';
import { requeueDeadLetterMutations } from '@/server/offline/offlineMutationQueue';
import { noteUntold } from '@/server/realtime/socket';
import { useAuthStore } from '@/server/session/authStore';
import { resetRefreshCircuit } from '@/server/session/refreshCircuit';
import { nextMoment, refetchAskedBefore } from './liveOrders/refresh';
import { OUTBOXES } from './outboxes';

/* Brings the device and the server back in step whenever the network, or the user, returns. */

/**
 * Done one after another; a step that fails doesn't stop the next ones. Whatever keeps something for the server gets a step
 * here, behind the business day, which decides what the server takes.
 */
const STEPS: { name: string; run: () => Promise<unknown> }[] = [
  {
    name: 'business day',
    run: () => useBusinessDayStore.getState().fetchCurrentDay({ ensure: false, isAwaited: true }),
  },
  { name: 'dead letters', run: requeueDeadLetterMutations },
  ...Object.entries(OUTBOXES).map(([name, { send }]) => ({
    name,
    run: async () => noteDelivered(await send()),
  })),
  { name: 'user and restaurant', run: () => renewUser(Date.now() - lastGapAtMs) },
  { name: 'server data', run: refreshServerData },
  { name: 'accepted dishes', run: followAcceptances },
];

/**
 * The last moment at which something may have happened without an event reaching this device: what it read before has to be
 * read anew. 0 at a start, when nothing has been read yet.
 */
let lastGap = 0;
let lastGapAtMs = 0;

function noteGap(): void {
  lastGap = nextMoment();
  lastGapAtMs = Date.now();
  noteUntold();
}

function noteDelivered(count: number): void {
  if (count > 0) noteGap();
}

/** Rights, taxes and switches are changed on other devices, and no event tells of it. */
const renewUser = (maxAgeMs: number) => useAuthStore.getState().refreshUser({ maxAgeMs });
const USER_MS = 240_000;

const DELAY_MS = 200;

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

/** Reads anew what the screens show, unless it was asked for after the last gap, as at a start. */
function refreshServerData(): Promise<void> {
  return refetchAskedBefore(lastGap, () => true);
}

/** Several calls in a moment start one pass. */
export function scheduleOnlineRecovery(): void {
  clearTimeout(timer);
  timer = setTimeout(runOnlineRecovery, DELAY_MS);
}

/** Recovers whenever the app or the network comes back. Returns the way to stop it. */
export function installConnectivityAndRecovery(): () => void {
  configureNetworkReachability();
  void getNetworkSnapshot().then(rememberNetworkSnapshot);
  const follow = (isOnline: boolean) => {
    if (isOnline) {
      scheduleOnlineRecovery();
      return;
    }
    setSyncState('offline');
    // From now on no event reaches this device.
    noteGap();
  };
  const subscriptions = [
    appState.subscribe((state) => {
      if (state !== 'active') return;
      noteGap();
      scheduleOnlineRecovery();
    }),
    network.subscribe((state) => {
      rememberNetworkSnapshot(snapshotFromNetState(state));
      // What failed before says nothing about the new line, and without a fresh session nothing can be sent.
      resetRefreshCircuit();
      follow(isNetStateOnline(state));
    }),
  ];
  void getIsOnline().then(follow);
  const renewal = setInterval(() => {
    if (getIsOnlineCached() && appState.current() === 'active') void renewUser(USER_MS / 2);
  }, USER_MS);
  return () => {
    clearInterval(renewal);
    for (const stop of subscriptions) stop();
    clearTimeout(timer);
  };
}

import { devWarn } from '@/platform/telemetry';
import { flushAfterSignIn, flushQueuedMutations } from '@/server/offline/offlineMutationQueue';
import { disconnectSocket, initializeSocket, reconnectSocket } from '@/server/realtime/socket';
import { AuthSessionManager } from './AuthSessionManager';
import { onAuthEvent } from './authEvents';
import { onAuthCancel } from './cancelTokens';
import { isExpiring } from './jwt';
import { clearServerData } from './sessionEnd';
import { startupSlots } from './startupSlots';
import type { AuthEvent, AuthEventType } from './types';

type Step = (event: AuthEvent) => unknown;

const syncNativeWorker: Step = () => startupSlots.syncNativeQrKotConfig();

const syncSocket: Step = ({ type, accessToken }) => {
  if (!accessToken) return;
  const socket = initializeSocket();
  if (type === 'LOGIN') reconnectSocket();
  if (!socket.connected) socket.connect();
};

/** Not awaited: with a bad network it may take minutes. */
const resumeOfflineQueue: Step = () => void flushQueuedMutations().catch(() => undefined);

const deliverOwnWrites: Step = () => void flushAfterSignIn();

const ON_NEW_TOKEN = [syncSocket, syncNativeWorker, resumeOfflineQueue];
// The data is cleared first: the native worker may take so long that the next user is at work before it is done.
const ON_END = [disconnectSocket, clearServerData, syncNativeWorker];

const STEPS: Partial<Record<AuthEventType, Step[]>> = {
  LOGIN: [syncSocket, syncNativeWorker, deliverOwnWrites],
  TOKEN_ROTATED: ON_NEW_TOKEN,
  SESSION_RECOVER: ON_NEW_TOKEN,
  WATCHDOG_REPAIR: ON_NEW_TOKEN,
  LOGOUT: ON_END,
  SESSION_EXPIRED: ON_END,
  SESSION_DESTROY: ON_END,
};

/** Makes the rest of the app follow the session. Later calls do nothing. */
export function bindAuthConsumers(): void {
  if (AuthSessionManager.areConsumersBound()) return;
  AuthSessionManager.markConsumersBound();
  for (const [type, steps] of Object.entries(STEPS)) {
    onAuthEvent(type as AuthEventType, (event) => runInOrder(steps, event));
  }
  onAuthEvent('HYDRATED', (event) => {
    // A token that is about to expire isn't passed on: a new one soon comes with its own event.
    if (event.accessToken && !isExpiring(event.accessToken)) {
      return runInOrder([syncSocket, syncNativeWorker], event);
    }
  });
  onAuthCancel(() => {
    disconnectSocket();
    return startupSlots.syncNativeQrKotConfig();
  });
}

/** A step that fails doesn't keep the next ones from running. */
async function runInOrder(steps: readonly Step[], event: AuthEvent): Promise<void> {
  for (const step of steps) {
    try {
      await step(event);
    } catch (error) {
      devWarn(`[auth] after ${event.type}`, error);
    }
  }
}

import { forgetRecords } from '@/server/cache/keptRecords';
import { getQueryClient } from '@/server/cache/queryClientSingleton';
import { configureApiBaseURL } from '@/server/http/baseUrl';
import { authAPI } from './api';
import { pauseBackgroundTasks, resumeBackgroundTasks } from './backgroundCoordinator';
import { cancelAllAuthBoundWork } from './cancelTokens';
import { type LifecycleTurn, withLifecycleLock } from './lifecycleLock';
import { resetRefreshCircuit } from './refreshCircuit';
import { clearRefreshQueue } from './refreshQueue';
import { clearSessionIdentity, getGeneration, getSessionIdentity } from './sessionIdentity';
import { emitSessionEvent, forceTransitionTo, getState, tryTransitionTo } from './sessionState';
import { logAuthEvent } from './sessionTelemetry';
import { mirrorAccessToken } from './sessionTokens';
import { clearPersistedSession } from './tokenStorage';
import { stopWatchdogTimer } from './watchdogTimer';

export interface TeardownOptions {
  /** Tell the server, so that it ends the session too. */
  serverLogout?: boolean;
}

let teardown: Promise<void> = Promise.resolve();

/** Declares the session over and removes every trace of it. Callers that hold the lifecycle lock hand down their turn. */
export function endSession(reason: string, turn?: LifecycleTurn): Promise<void> {
  const sessionId = getSessionIdentity()?.sessionId;
  return withLifecycleLock(
    'expire',
    async (ownTurn) => {
      const present = getSessionIdentity()?.sessionId;
      // While this waited for its turn somebody signed in: that session is not the one to end.
      if (present && present !== sessionId) return;
      tryTransitionTo('SESSION_EXPIRED', 'session_revoked', reason);
      logAuthEvent('SESSION_REVOKED', { reason });
      emitSessionEvent('SESSION_EXPIRED', { accessToken: null, reason, generation: getGeneration() });
      await teardownLocalSession(reason, {}, ownTurn);
    },
    { turn },
  );
}

/** Signs out on this device. A second call while the first is at work shares it. */
export function teardownLocalSession(
  reason: string,
  { serverLogout = false }: TeardownOptions = {},
  turn?: LifecycleTurn,
): Promise<void> {
  if (getState() !== 'LOGGING_OUT') {
    teardown = withLifecycleLock('logout', () => runTeardown(reason, serverLogout), { turn });
  }
  return teardown;
}

async function runTeardown(reason: string, serverLogout: boolean): Promise<void> {
  const startedAt = Date.now();
  // Everything before the first `await` runs at once: requests that wait for the session get their answer before anything
  // else happens.
  forceTransitionTo('LOGGING_OUT', 'logout_start', reason);
  pauseBackgroundTasks();
  cancelAllAuthBoundWork(reason);
  clearRefreshQueue();
  logAuthEvent('CANCEL_ALL', { reason });
  try {
    await clearServerData();
    // The local sign-out counts, whether the server hears of it or not.
    if (serverLogout) await authAPI.logout().catch(() => undefined);
    clearSessionIdentity();
    await clearPersistedSession();
    mirrorAccessToken(null);
    resetRefreshCircuit();
    stopWatchdogTimer();
    const durationMs = Date.now() - startedAt;
    logAuthEvent('LOGOUT', { reason, server: serverLogout, durationMs });
    logAuthEvent('SESSION_DESTROY', { reason });
    emitSessionEvent('LOGOUT', { accessToken: null, reason, durationMs });
    emitSessionEvent('SESSION_DESTROY', { accessToken: null, reason });
  } finally {
    forceTransitionTo('LOGGED_OUT', 'logout_done', reason);
    resumeBackgroundTasks();
  }
}

/** Drops everything that was read from the server for this user. */
export async function clearServerData(): Promise<void> {
  const queryClient = getQueryClient();
  await queryClient?.cancelQueries().catch(() => undefined);
  queryClient?.clear();
  // What stays on a device that fails twice is nobody else's: each list names its user.
  await forgetRecords().catch(() => undefined);
}

export function switchTenant(config: { apiBaseUrl: string }): Promise<void> {
  return withLifecycleLock('switch_tenant', async (turn) => {
    await teardownLocalSession('switch_tenant', { serverLogout: true }, turn);
    configureApiBaseURL(config.apiBaseUrl);
  });
}

import { configureApiBaseURL } from '@/server/http/baseUrl';
import { resumeBackgroundTasks } from './backgroundCoordinator';
import { persistCachedUserJson } from './cachedUser';
import { type LifecycleTurn, withLifecycleLock } from './lifecycleLock';
import { resetRefreshCircuit } from './refreshCircuit';
import { trustNewTokens } from './refusedTokens';
import { endSession, teardownLocalSession } from './sessionEnd';
import {
  createSessionIdentity,
  getGeneration,
  parseSessionMeta,
  restoreSessionIdentity,
  rotateSessionTokens,
} from './sessionIdentity';
import { getSnapshot } from './sessionSnapshot';
import { emitSessionEvent, getState, transitionTo, tryTransitionTo } from './sessionState';
import { logAuthEvent } from './sessionTelemetry';
import { adoptNewTokens, ensureIdentity } from './sessionTokens';
import { canTransition } from './stateMachine';
import { isTenantMatching, resolveTenantBinding } from './tenantBinding';
import { clearPersistedSession, getPersistedMemoryTokens, hydratePersistedTokens } from './tokenStorage';
import type { AuthSessionSnapshot } from './types';
import { startWatchdog } from './watchdog';

let hydrating: Promise<AuthSessionSnapshot> | null = null;

/** Reads the stored session when the app starts. Never rejects; callers that ask meanwhile share the one reading. */
export function hydrate(): Promise<AuthSessionSnapshot> {
  if (hydrating) return hydrating;
  if (holdsOrEndsSession()) return Promise.resolve(getSnapshot());
  hydrating = withLifecycleLock('hydrate', async (turn) => {
    try {
      // Looked at again: somebody may have signed in while this waited for its turn.
      if (!holdsOrEndsSession()) await readStoredSession(turn);
    } catch (error) {
      logAuthEvent('HYDRATE', {
        phase: 'fail',
        error: error instanceof Error ? error.message : String(error),
      });
      tryTransitionTo('FAILED', 'validate_fail');
    }
    return getSnapshot();
  }).finally(() => {
    hydrating = null;
  });
  return hydrating;
}

function holdsOrEndsSession(): boolean {
  return getSnapshot().isReady && getState() !== 'LOGGED_OUT' && getState() !== 'FAILED';
}

async function readStoredSession(turn: LifecycleTurn): Promise<void> {
  const startedAt = Date.now();
  tryTransitionTo('BOOTING', 'boot_start');
  transitionTo('HYDRATING', 'hydrate_start');
  logAuthEvent('HYDRATE', { phase: 'start' });
  await hydratePersistedTokens();
  const { accessToken, refreshToken, sessionMetaRaw } = getPersistedMemoryTokens();
  const meta = parseSessionMeta(sessionMetaRaw);
  const isStored = accessToken !== null || refreshToken !== null;
  if (meta && isStored) restoreSessionIdentity({ ...meta, accessToken: accessToken ?? '', refreshToken });

  transitionTo('VALIDATING', 'validate_start');
  if (!isTenantMatching()) return endSession('tenant_mismatch', turn);
  if (!isStored) {
    transitionTo('LOGGED_OUT', 'hydrate_empty');
    emitSessionEvent('HYDRATED', { durationMs: Date.now() - startedAt });
    return;
  }

  // The access token has expired by each morning. Only requests wait for a new one; the screens open at once. The device
  // may fail to store the identity: the session then goes on from memory.
  await ensureIdentity().catch(() => undefined);
  transitionTo('AUTHENTICATED', 'validate_ok');
  startWatchdog();
  emitSessionEvent('HYDRATED', { generation: getGeneration(), durationMs: Date.now() - startedAt });
}

interface EstablishSessionInput {
  accessToken: string;
  refreshToken?: string | null;
  tenantKey?: string | null;
  apiBaseUrl?: string | null;
  deviceId?: string | null;
  /** The user's record as JSON; it is on the device before anybody hears of the session. */
  userJson?: string | null;
  reason?: string;
}

/** Starts a session from the tokens of a sign-in. When that fails the user is signed out, and the failure passed on. */
export function establishSession(input: EstablishSessionInput): Promise<void> {
  return withLifecycleLock('login', async (turn) => {
    try {
      await startSession(input);
    } catch (error) {
      await teardownLocalSession('login_failed', {}, turn);
      throw error;
    }
  });
}

async function startSession(input: EstablishSessionInput): Promise<void> {
  const { accessToken, refreshToken, deviceId, userJson, reason = 'login' } = input;
  const { tenantKey, apiBaseUrl } = resolveTenantBinding(input);
  if (!canTransition(getState(), 'AUTHENTICATED')) transitionTo('LOGGED_OUT', 'login', reason);
  resetRefreshCircuit();
  trustNewTokens();
  if (userJson !== undefined) {
    // The old session is removed first: if the app is closed halfway, it must not find one user's record beside another's
    // tokens.
    await clearPersistedSession();
    await persistCachedUserJson(userJson);
  }
  const identity = createSessionIdentity({
    accessToken,
    refreshToken,
    tenantId: tenantKey,
    deviceId,
    apiBaseUrl,
  });
  configureApiBaseURL(apiBaseUrl);
  await adoptNewTokens(identity);
  transitionTo('AUTHENTICATED', 'login', reason);

  const { sessionId, generation } = identity;
  logAuthEvent('LOGIN_SUCCESS', { tenantKey, sessionId, generation, reason });
  emitSessionEvent('LOGIN', { reason, generation });
  emitSessionEvent('GENERATION_CHANGED', { generation });
  startWatchdog();
  resumeBackgroundTasks();
}

/** New tokens for the present session, as after a change of password; without a session they start one. */
export async function rotateTokens(accessToken: string, refreshToken: string | null): Promise<void> {
  const identity = rotateSessionTokens(getGeneration(), { accessToken, refreshToken });
  if (!identity) return establishSession({ accessToken, refreshToken, reason: 'rotate_tokens' });

  await adoptNewTokens(identity);
  const { generation } = identity;
  logAuthEvent('TOKEN_ROTATED', { reason: 'explicit_rotate', generation });
  emitSessionEvent('TOKEN_ROTATED', { generation });
  emitSessionEvent('GENERATION_CHANGED', { generation });
}

import { getErrorMessage } from '@/server/http/errors';
import { pauseBackgroundTasks, resumeBackgroundTasks } from './backgroundCoordinator';
import { getLifecycleLockOwner } from './lifecycleLock';
import { refresh } from './refresh';
import { releaseRefreshQueue } from './refreshQueue';
import { endSession, teardownLocalSession } from './sessionEnd';
import {
  getGeneration,
  getSessionIdentity,
  parseSessionMeta,
  restoreSessionIdentity,
} from './sessionIdentity';
import { emitSessionEvent, getState, transitionTo, tryTransitionTo } from './sessionState';
import { logAuthEvent } from './sessionTelemetry';
import { persistIdentity } from './sessionTokens';
import { isTenantMatching } from './tenantBinding';
import { getPersistedMemoryTokens, readSecureSnapshot, setPersistedMemoryTokens } from './tokenStorage';

/** Reasons that leave no doubt. For any other the session gets one more chance. */
const FINAL_REASONS: ReadonlySet<string> = new Set([
  'tenant_mismatch',
  'no_refresh_token',
  'INVALID_REFRESH',
  'SESSION_REVOKED',
  'refresh_empty_access',
  'logout',
  'password_change',
  'switch_tenant',
]);

let healing: Promise<boolean> | null = null;

/** Ends the session, unless the reason may be passing and a forced refresh shows that it is. */
export async function expireSession(reason: string): Promise<void> {
  const state = getState();
  if (state === 'LOGGING_OUT' || state === 'LOGGED_OUT') return;
  if (state === 'SESSION_EXPIRED') return teardownLocalSession(reason);
  const mayHeal = healing || state === 'AUTHENTICATED' || state === 'REFRESHING' || state === 'FAILED';
  if (mayHeal && !FINAL_REASONS.has(reason) && (await attemptSelfHeal(reason))) return;
  await endSession(reason);
}

/**
 * The last attempt before a session is given up: true when it still holds a token after a forced refresh and the server
 * did not refuse it. Several requests may find the session ailing at once: the first one's attempt decides for all.
 */
export function attemptSelfHeal(reason: string): Promise<boolean> {
  healing ??= heal(reason).finally(() => {
    healing = null;
  });
  return healing;
}

async function heal(reason: string): Promise<boolean> {
  const startedAt = Date.now();
  if (!tryTransitionTo('RECOVERING', 'recover_start', reason)) return false;
  logAuthEvent('SESSION_RECOVER', { reason, phase: 'start' });
  pauseBackgroundTasks();
  try {
    await reconcileWithSecureStore();
    if (!isTenantMatching()) return giveUp('tenant_mismatch');

    const result = await refresh({ reason: `recover:${reason}`, force: true });
    // The refresh has already begun to end the session.
    if (result.sessionDead) return false;
    // Nothing can ever renew what the server has refused.
    if (result.outcome === 'NO_REFRESH_TOKEN') return giveUp(result.outcome);

    const durationMs = Date.now() - startedAt;
    emitSessionEvent('SESSION_RECOVER', { reason, generation: getGeneration(), durationMs });
    transitionTo('AUTHENTICATED', 'recover_ok', reason);
    // If the refresh never reached the server, the requests that came meanwhile still wait: they go on with the present
    // token.
    releaseRefreshQueue({ ...result, outcome: 'SUCCESS' });
    logAuthEvent('SESSION_RECOVER', { reason, phase: 'ok', durationMs });
    return true;
  } catch (error) {
    logAuthEvent('SESSION_RECOVER', {
      reason,
      phase: 'fail',
      error: getErrorMessage(error) || String(error),
    });
    return false;
  } finally {
    resumeBackgroundTasks();
  }
}

function giveUp(reason: string): false {
  transitionTo('SESSION_EXPIRED', 'recover_fail', reason);
  return false;
}

/**
 * Brings the tokens in memory and in the secure store back in line: the newer generation wins. Nothing is touched while
 * somebody else may be writing them. True when memory has other tokens now.
 */
export async function reconcileWithSecureStore(): Promise<boolean> {
  if (getLifecycleLockOwner()) return false;
  const held = getPersistedMemoryTokens();
  const stored = await readSecureSnapshot();
  if (getLifecycleLockOwner() || getPersistedMemoryTokens() !== held) return false;
  if (!stored.accessToken) return false;
  if (stored.accessToken === held.accessToken && stored.refreshToken === held.refreshToken) return false;

  const identity = getSessionIdentity();
  const meta = parseSessionMeta(stored.sessionMetaRaw);
  // Without a refresh token the stored session can't be renewed, so the one in memory is better whatever its generation.
  const isStoreOlder =
    identity !== null &&
    ((meta?.generation ?? 0) < identity.generation || (!stored.refreshToken && held.refreshToken !== null));
  logAuthEvent('MEMORY_REPAIR', { action: isStoreOlder ? 'rewrite_secure' : 'resync_from_secure' });
  if (isStoreOlder) {
    // The device may fail to store it: the session goes on from memory, and the next check tries again.
    await persistIdentity(identity).catch(() => undefined);
    return false;
  }
  setPersistedMemoryTokens(stored);
  const { accessToken, refreshToken } = getPersistedMemoryTokens();
  if (meta) restoreSessionIdentity({ ...meta, accessToken: accessToken ?? '', refreshToken });
  return true;
}

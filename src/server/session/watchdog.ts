import { isExpiring } from './jwt';
import { refresh } from './refresh';
import { expireSession, reconcileWithSecureStore } from './selfHeal';
import { getGeneration, isLeaseValid } from './sessionIdentity';
import { emitSessionEvent, getState } from './sessionState';
import { logAuthEvent } from './sessionTelemetry';
import { isTenantMatching } from './tenantBinding';
import { getPersistedMemoryTokens } from './tokenStorage';
import { startWatchdogTimer } from './watchdogTimer';

/** Looks after the session every 30 s from now on, until it ends. */
export function startWatchdog(): void {
  // If one check fails, the next one makes up for it.
  startWatchdogTimer(() => void runWatchdogTick().catch(() => undefined));
}

/** Keeps a signed-in session usable without the user noticing, or ends one that cannot go on. */
export async function runWatchdogTick(): Promise<void> {
  if (getState() !== 'AUTHENTICATED' && getState() !== 'REFRESHING') return;
  if (!isLeaseValid()) {
    logAuthEvent('WATCHDOG_REPAIR', { action: 'lease_expired' });
    return expireSession('lease_expired');
  }

  let isRepaired = await reconcileWithSecureStore();
  if (!isTenantMatching()) return expireSession('tenant_mismatch');

  const { accessToken, refreshToken } = getPersistedMemoryTokens();
  if (refreshToken && isExpiring(accessToken)) {
    await refresh({ reason: 'watchdog', force: true });
    isRepaired ||= getPersistedMemoryTokens().accessToken !== accessToken;
  }
  // Without a new token nobody needs to be told: all work on with the one that they have.
  if (!isRepaired) return;
  const generation = getGeneration();
  logAuthEvent('WATCHDOG_REPAIR', { generation });
  emitSessionEvent('WATCHDOG_REPAIR', { generation });
  emitSessionEvent('TOKEN_ROTATED', { reason: 'watchdog', generation });
}

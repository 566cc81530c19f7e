import { isExpired, isExpiring } from './jwt';
import {
  beginRefreshQueue,
  enqueueRefreshWaiter,
  isRefreshQueueActive,
  releaseRefreshQueue,
} from './refreshQueue';
import { getSessionIdentity, isLeaseValid } from './sessionIdentity';
import type {
  AuthSessionState,
  RefreshOutcome,
  RefreshResult,
  RequestDenial,
  RequestGateResult,
} from './types';

export const BLOCKED_STATES: readonly AuthSessionState[] = [
  'UNINITIALIZED',
  'BOOTING',
  'LOGGING_OUT',
  'SESSION_EXPIRED',
  'LOGGED_OUT',
  'FAILED',
];

const PASSING_FAILURES: readonly RefreshOutcome[] = [
  'OFFLINE',
  'TIMEOUT',
  'NETWORK_ERROR',
  'SERVER_ERROR',
  'CIRCUIT_OPEN',
];

/** The gate's view of the session, given by its manager. */
interface RequestGateConfig {
  getState(): AuthSessionState;
  getAccessToken(): string | null;
  /** The tenant that requests are meant for; null when any will do. */
  getExpectedTenantId(): string | null;
  ensureFresh(): Promise<RefreshResult>;
  forceRefresh(): Promise<RefreshResult>;
}

let config: RequestGateConfig | null = null;

export function configureRequestGate(next: RequestGateConfig): void {
  config = next;
}

/** Decides whether a request of the signed-in user may be sent, and with which token. Waits for a running refresh. */
export async function authorizeRequest(options: { skipRefresh?: boolean } = {}): Promise<RequestGateResult> {
  if (!config) return deny('NO_SESSION');
  const state = config.getState();
  if (BLOCKED_STATES.includes(state)) return deny('STATE_BLOCKED');
  if (state === 'REFRESHING' || state === 'RECOVERING' || isRefreshQueueActive()) {
    return allowRefreshed(await enqueueRefreshWaiter());
  }

  const identity = getSessionIdentity();
  if (!identity) return deny('NO_SESSION');
  if (!isLeaseValid()) return deny('LEASE_EXPIRED');
  const expectedTenant = config.getExpectedTenantId();
  if (identity.tenantId && expectedTenant && identity.tenantId !== expectedTenant)
    return deny('TENANT_MISMATCH');

  const token = config.getAccessToken() || identity.accessToken;
  if (!token) return options.skipRefresh ? deny('NO_TOKEN') : allowRefreshed(await refreshForAll(config));
  if (options.skipRefresh || !isExpiring(token)) return allow(token);

  const refreshed = await config.ensureFresh();
  if (refreshed.sessionDead && !refreshed.accessToken) return deny('REFRESH_FAILED', refreshed);
  return isUnreachable(refreshed) ? deny('UNREACHABLE') : allow(refreshed.accessToken || token);
}

/** The queue is opened before the refresh begins, so that many requests without a token lead to one refresh. */
async function refreshForAll({ forceRefresh }: RequestGateConfig): Promise<RefreshResult> {
  beginRefreshQueue();
  const result = await forceRefresh();
  if (isRefreshQueueActive()) releaseRefreshQueue(result);
  return result;
}

function allow(accessToken: string): RequestGateResult {
  return { allowed: true, accessToken };
}

/**
 * The server can't be reached for a new token, and the old one has expired: sent all the same, the request would only wait
 * until it times out, too.
 */
function isUnreachable({ outcome, accessToken }: RefreshResult): boolean {
  return PASSING_FAILURES.includes(outcome) && (!accessToken || isExpired(accessToken));
}

function allowRefreshed(result: RefreshResult): RequestGateResult {
  if (isUnreachable(result)) return deny('UNREACHABLE');
  return result.accessToken && !result.sessionDead
    ? allow(result.accessToken)
    : deny('REFRESH_FAILED', result);
}

function deny(reason: RequestDenial, refreshResult?: RefreshResult): RequestGateResult {
  return { allowed: false, reason, refreshResult };
}

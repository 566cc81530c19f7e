export type AuthSessionState =
  | 'UNINITIALIZED'
  | 'BOOTING'
  | 'HYDRATING'
  | 'VALIDATING'
  | 'AUTHENTICATED'
  | 'REFRESHING'
  | 'RECOVERING'
  | 'SESSION_EXPIRED'
  | 'LOGGING_OUT'
  | 'LOGGED_OUT'
  | 'FAILED';

export interface AuthSessionSnapshot {
  state: AuthSessionState;
  accessToken: string | null;
  refreshToken: string | null;
  tenantKey: string | null;
  apiBaseUrl: string | null;
  sessionId: string | null;
  /** 0 without a session. */
  generation: number;
  leaseExpiresAt: number | null;
  /** The stored session has been looked at: the state is past VALIDATING. */
  isReady: boolean;
  isAuthenticated: boolean;
}

export type RefreshOutcome =
  | 'SUCCESS'
  | 'NO_REFRESH_TOKEN'
  | 'CIRCUIT_OPEN'
  | 'STALE_GENERATION'
  | 'INVALID_REFRESH'
  | 'SESSION_REVOKED'
  | 'OFFLINE'
  | 'TIMEOUT'
  | 'NETWORK_ERROR'
  | 'SERVER_ERROR';

/** How a token refresh ended. A refresh never rejects. */
export interface RefreshResult {
  outcome: RefreshOutcome;
  /** After a passing failure the tokens still held. */
  accessToken: string | null;
  refreshToken: string | null;
  /** The session cannot go on. */
  sessionDead: boolean;
  generation?: number;
}

export type AuthEventType =
  | 'STATE_CHANGED'
  | 'HYDRATED'
  | 'LOGIN'
  | 'GENERATION_CHANGED'
  | 'TOKEN_ROTATED'
  | 'REFRESH'
  | 'BACKGROUND_PAUSE'
  | 'BACKGROUND_RESUME'
  | 'SESSION_RECOVER'
  | 'SESSION_EXPIRED'
  | 'LOGOUT'
  | 'SESSION_DESTROY'
  | 'WATCHDOG_REPAIR';

export interface AuthEvent {
  type: AuthEventType;
  state: AuthSessionState;
  accessToken: string | null;
  at: number;
  reason?: string;
  generation?: number;
  outcome?: RefreshOutcome;
  durationMs?: number;
}

export type RequestDenial =
  | 'NO_SESSION'
  | 'STATE_BLOCKED'
  | 'REFRESH_FAILED'
  | 'LEASE_EXPIRED'
  | 'TENANT_MISMATCH'
  | 'NO_TOKEN'
  | 'UNREACHABLE';

export type RequestGateResult =
  | { allowed: true; accessToken: string }
  | { allowed: false; reason: RequestDenial; refreshResult?: RefreshResult };

/*
 * Turns session events, state changes and refresh outcomes into telemetry, all sent through
 * `logAuthEvent`, which sets the name prefix and level.
 */
import { capturePosEvent } from '@/platform/telemetry';
import type { UnknownRecord } from '@/utils/serverValues';
import type { AuthSessionState, RefreshOutcome } from './types';

const WARNINGS = ['LOGIN_FAILED', 'SESSION_REVOKED', 'REFRESH_FAILED', 'TENANT_MISMATCH', 'CIRCUIT_OPEN'];

export function logAuthEvent(event: string, payload: UnknownRecord = {}): void {
  const level = WARNINGS.includes(event) ? 'warning' : 'info';
  // `source` comes last, so a payload can't replace it.
  capturePosEvent(`auth_${event.toLowerCase()}`, { ...payload, source: 'AuthSessionManager' }, level);
}

export function logStateChange(from: AuthSessionState, to: AuthSessionState, reason: string): void {
  logAuthEvent('STATE_CHANGED', { from, to, reason });
}

/**
 * Outcomes that share an event stay distinct through the `outcome` field: INVALID_REFRESH is sent
 * as `auth_session_revoked`, a warning.
 */
const REFRESH_EVENTS: Partial<Record<RefreshOutcome, string>> = {
  SUCCESS: 'TOKEN_ROTATED',
  TIMEOUT: 'NETWORK_TIMEOUT',
  NETWORK_ERROR: 'NETWORK_TIMEOUT',
  OFFLINE: 'NETWORK_TIMEOUT',
  SESSION_REVOKED: 'SESSION_REVOKED',
  INVALID_REFRESH: 'SESSION_REVOKED',
  CIRCUIT_OPEN: 'CIRCUIT_OPEN',
  STALE_GENERATION: 'STALE_GENERATION_IGNORED',
};

export function logRefreshOutcome(outcome: RefreshOutcome, payload: UnknownRecord = {}): void {
  // Outcomes without an entry count as REFRESH_FAILED, also a warning.
  logAuthEvent(REFRESH_EVENTS[outcome] ?? 'REFRESH_FAILED', { outcome, ...payload });
}

/*
 * Joins the state, the tokens in memory and the identity into one view of the session. Being
 * authenticated takes both a signed-in state and a token with a valid lease.
 */
import { getSessionIdentity, isLeaseValid } from './sessionIdentity';
import { getState } from './sessionState';
import { getPersistedMemoryTokens } from './tokenStorage';
import type { AuthSessionSnapshot, AuthSessionState } from './types';

const STARTING_STATES: readonly AuthSessionState[] = ['UNINITIALIZED', 'BOOTING', 'HYDRATING', 'VALIDATING'];
/**
 * VALIDATING is in both lists: while a stored session is checked, `isAuthenticated` can be true
 * with `isReady` still false.
 */
const SIGNED_IN_STATES: readonly AuthSessionState[] = [
  'AUTHENTICATED',
  'REFRESHING',
  'RECOVERING',
  'VALIDATING',
];

export function getSnapshot(): AuthSessionSnapshot {
  const state = getState();
  const identity = getSessionIdentity();
  const { accessToken, refreshToken, tenantKey, apiBaseUrl } = getPersistedMemoryTokens();
  return {
    state,
    accessToken,
    refreshToken,
    tenantKey,
    apiBaseUrl,
    sessionId: identity?.sessionId ?? null,
    generation: identity?.generation ?? 0,
    leaseExpiresAt: identity?.leaseExpiresAt ?? null,
    isReady: !STARTING_STATES.includes(state),
    isAuthenticated: isSignedInState() && holdsSession(),
  };
}

export function isSignedInState(): boolean {
  return SIGNED_IN_STATES.includes(getState());
}

/** A token and a session it belongs to, whatever the state. */
export function holdsSession(): boolean {
  // A refresh token alone is enough, but tokens without an identity don't count, because
  // `isLeaseValid` is false then.
  const { accessToken, refreshToken } = getPersistedMemoryTokens();
  return (accessToken !== null || refreshToken !== null) && isLeaseValid();
}

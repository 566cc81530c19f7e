/*
 * Rules on which moves between session states are legal, by looking both ends up in one fixed
 * table; the current state is not kept here, so the caller passes it in.
 */
import type { AuthSessionState } from './types';

/**
 * Each row lists the states that may directly follow its key, and a pair that is not listed is
 * refused. An expired session, for example, cannot return straight to AUTHENTICATED: it has to
 * pass through LOGGED_OUT first.
 */
const TRANSITIONS: Record<AuthSessionState, readonly AuthSessionState[]> = {
  UNINITIALIZED: ['BOOTING', 'HYDRATING', 'LOGGED_OUT'],
  BOOTING: ['HYDRATING', 'LOGGED_OUT', 'FAILED'],
  HYDRATING: ['VALIDATING', 'AUTHENTICATED', 'REFRESHING', 'LOGGED_OUT', 'SESSION_EXPIRED', 'FAILED'],
  VALIDATING: ['AUTHENTICATED', 'REFRESHING', 'RECOVERING', 'SESSION_EXPIRED', 'LOGGED_OUT', 'FAILED'],
  AUTHENTICATED: ['REFRESHING', 'RECOVERING', 'LOGGING_OUT', 'SESSION_EXPIRED', 'FAILED'],
  REFRESHING: ['AUTHENTICATED', 'RECOVERING', 'SESSION_EXPIRED', 'LOGGING_OUT', 'FAILED'],
  RECOVERING: ['AUTHENTICATED', 'REFRESHING', 'SESSION_EXPIRED', 'LOGGING_OUT', 'FAILED'],
  SESSION_EXPIRED: ['LOGGING_OUT', 'LOGGED_OUT'],
  LOGGING_OUT: ['LOGGED_OUT'],
  LOGGED_OUT: ['BOOTING', 'HYDRATING', 'AUTHENTICATED', 'UNINITIALIZED'],
  FAILED: ['RECOVERING', 'LOGGING_OUT', 'LOGGED_OUT', 'HYDRATING'],
};

class IllegalAuthTransitionError extends Error {
  override readonly name = 'IllegalAuthTransitionError';

  constructor(from: AuthSessionState, to: AuthSessionState, trigger: string) {
    super(`Illegal auth transition ${from} → ${to} (trigger=${trigger})`);
  }
}

export function canTransition(from: AuthSessionState, to: AuthSessionState): boolean {
  // Staying in the same state is allowed although no row lists its own key, so asking for
  // REFRESHING twice does not throw. A `from` without a row gives false.
  return from === to || (TRANSITIONS[from]?.includes(to) ?? false);
}

/** Throws when the table doesn't allow the move. `trigger` is the operation that asks for it. */
export function assertTransition(from: AuthSessionState, to: AuthSessionState, trigger: string): void {
  if (!canTransition(from, to)) throw new IllegalAuthTransitionError(from, to, trigger);
}

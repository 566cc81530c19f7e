import type { AuthSessionState } from './types';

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

const HISTORY_LENGTH = 100;

export interface AuthTransitionRecord {
  from: AuthSessionState;
  to: AuthSessionState;
  /** The operation that asked for the move. */
  trigger: string;
  at: number;
  reason?: string;
}

export class IllegalAuthTransitionError extends Error {
  override readonly name = 'IllegalAuthTransitionError';

  constructor(
    readonly from: AuthSessionState,
    readonly to: AuthSessionState,
    readonly trigger: string,
  ) {
    super(`Illegal auth transition ${from} → ${to} (trigger=${trigger})`);
  }
}

const history: AuthTransitionRecord[] = [];

export function canTransition(from: AuthSessionState, to: AuthSessionState): boolean {
  return from === to || (TRANSITIONS[from]?.includes(to) ?? false);
}

/** Notes the move in the history, or throws when the table doesn't allow it. Staying where one is leaves no note. */
export function assertTransition(
  from: AuthSessionState,
  to: AuthSessionState,
  trigger: string,
  reason?: string,
): AuthTransitionRecord {
  if (!canTransition(from, to)) throw new IllegalAuthTransitionError(from, to, trigger);
  const record = { from, to, trigger, at: Date.now(), reason };
  if (from !== to) history.push(record);
  if (history.length > HISTORY_LENGTH) history.shift();
  return record;
}

/** The last 100 moves, oldest first. */
export function getTransitionHistory(): readonly AuthTransitionRecord[] {
  return history;
}

export function clearTransitionHistory(): void {
  history.length = 0;
}

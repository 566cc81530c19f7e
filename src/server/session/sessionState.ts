import { emitAuthEvent } from './authEvents';
import { getGeneration } from './sessionIdentity';
import { logStateChange } from './sessionTelemetry';
import { assertTransition, canTransition } from './stateMachine';
import { getPersistedMemoryTokens } from './tokenStorage';
import type { AuthEvent, AuthEventType, AuthSessionState } from './types';

let state: AuthSessionState = 'UNINITIALIZED';

export function getState(): AuthSessionState {
  return state;
}

/** Moves the session on and tells everybody before it returns. Throws when the move isn't allowed. */
export function transitionTo(to: AuthSessionState, trigger: string, reason?: string): void {
  if (state === to) return;
  const from = state;
  assertTransition(from, to, trigger);
  state = to;
  logStateChange(from, to, reason ?? trigger);
  emitSessionEvent('STATE_CHANGED', { reason: reason ?? trigger, generation: getGeneration() });
}

/** Moves the session on if that is allowed. */
export function tryTransitionTo(to: AuthSessionState, trigger: string, reason?: string): boolean {
  if (!canTransition(state, to)) return false;
  transitionTo(to, trigger, reason);
  return true;
}

/** For the sign-out alone, which must go through from every state: where the move isn't allowed it goes unannounced. */
export function forceTransitionTo(to: AuthSessionState, trigger: string, reason: string): void {
  if (!tryTransitionTo(to, trigger, reason)) state = to;
}

/** Sends an event with the state and access token of this moment, unless `fields` says otherwise. */
export function emitSessionEvent(type: AuthEventType, fields: Partial<AuthEvent> = {}): void {
  const { accessToken } = getPersistedMemoryTokens();
  emitAuthEvent({ type, state, accessToken, at: Date.now(), ...fields });
}

import type { AuthEvent, AuthEventType } from './types';

/** An asynchronous listener is started and not waited for. */
type AuthEventListener = (event: AuthEvent) => unknown;

const listeners = new Map<AuthEventType | 'ANY', Set<AuthEventListener>>();

function subscribe(type: AuthEventType | 'ANY', listener: AuthEventListener): () => void {
  const known = listeners.get(type) ?? new Set();
  listeners.set(type, known.add(listener));
  return () => void known.delete(listener);
}

export function subscribeAuthEvents(listener: AuthEventListener): () => void {
  return subscribe('ANY', listener);
}

export function onAuthEvent(type: AuthEventType, listener: AuthEventListener): () => void {
  return subscribe(type, listener);
}

/** Tells everybody before it returns; no listener's failure reaches the sender or the other listeners. */
export function emitAuthEvent(event: AuthEvent): void {
  for (const listener of [...(listeners.get('ANY') ?? []), ...(listeners.get(event.type) ?? [])]) {
    notify(() => listener(event));
  }
}

/** Runs a listener whose failure is its own business, also when it fails later. */
export function notify(listener: () => unknown): void {
  new Promise((resolve) => resolve(listener())).catch(() => undefined);
}

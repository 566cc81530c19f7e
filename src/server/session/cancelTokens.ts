import axios, { type CancelTokenSource } from 'axios';
import { notify } from './authEvents';

type AuthCancelListener = (epoch: number, reason: string) => unknown;

const tracked = new Set<CancelTokenSource>();
const listeners = new Set<AuthCancelListener>();
let epoch = 0;

/** A handle for one request that carries the user's token: signing out cancels it. */
export function createAuthCancelToken(): CancelTokenSource {
  const source = axios.CancelToken.source();
  tracked.add(source);
  return source;
}

export function releaseAuthCancelToken(source: CancelTokenSource): void {
  tracked.delete(source);
}

export function onAuthCancel(listener: AuthCancelListener): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

export function getAuthCancelEpoch(): number {
  return epoch;
}

/** Cancels every tracked request and tells the listeners. */
export function cancelAllAuthBoundWork(reason: string): number {
  epoch += 1;
  const cancelled = [...tracked];
  tracked.clear();
  for (const source of cancelled) notify(() => source.cancel(`AUTH_CANCELLED:${reason}`));
  for (const listener of [...listeners]) notify(() => listener(epoch, reason));
  return epoch;
}

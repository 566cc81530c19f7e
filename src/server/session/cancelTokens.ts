import axios, { type CancelTokenSource, type InternalAxiosRequestConfig } from 'axios';
import { notify } from './authEvents';

type AuthCancelListener = (epoch: number, reason: string) => unknown;

const tracked = new Map<CancelTokenSource, InternalAxiosRequestConfig>();
const listeners = new Set<AuthCancelListener>();
let epoch = 0;

/** A handle for one request that carries the user's token: signing out cancels it. */
export function createAuthCancelToken(config: InternalAxiosRequestConfig): CancelTokenSource {
  const source = axios.CancelToken.source();
  tracked.set(source, config);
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

export function cancelAllAuthBoundWork(reason: string): number {
  epoch += 1;
  const cancelled = [...tracked];
  tracked.clear();
  // With its request the error is handled like any other: a write is kept for when its user is back.
  for (const [source, config] of cancelled) notify(() => source.cancel(`AUTH_CANCELLED:${reason}`, config));
  for (const listener of [...listeners]) notify(() => listener(epoch, reason));
  return epoch;
}

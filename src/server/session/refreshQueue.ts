import type { RefreshResult } from './types';

/** Requests that wait for a running refresh to tell them which token to carry. */

const WAIT_AT_MOST_MS = 20_000;

type Waiter = (result: RefreshResult) => void;

let active = false;
let waiters: Waiter[] = [];

export function isRefreshQueueActive(): boolean {
  return active;
}

export function beginRefreshQueue(): void {
  active = true;
}

export function getRefreshQueueDepth(): number {
  return waiters.length;
}

/** Resolves with the refresh's result, or with TIMEOUT. Never rejects. */
export function enqueueRefreshWaiter(timeoutMs = WAIT_AT_MOST_MS): Promise<RefreshResult> {
  return new Promise((resolve) => {
    const waiter: Waiter = (result) => {
      clearTimeout(timer);
      resolve(result);
    };
    const timer = setTimeout(() => {
      waiters = waiters.filter((other) => other !== waiter);
      if (waiters.length === 0) active = false;
      resolve({ outcome: 'TIMEOUT', accessToken: null, refreshToken: null, sessionDead: false });
    }, timeoutMs);
    waiters.push(waiter);
  });
}

export function releaseRefreshQueue(result: RefreshResult): void {
  const released = waiters;
  waiters = [];
  active = false;
  for (const release of released) release(result);
}

/** The session is over for everybody who waits. */
export function clearRefreshQueue(): void {
  releaseRefreshQueue({
    outcome: 'SESSION_REVOKED',
    accessToken: null,
    refreshToken: null,
    sessionDead: true,
  });
}

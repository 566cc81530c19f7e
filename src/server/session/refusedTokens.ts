import { forceRefresh, isRefreshInFlight } from './refresh';
import type { RefreshResult } from './types';

/*
 * A new token mends a refusal, but not where the server also refuses tokens that it has just renewed, or where one of its
 * routes is at fault. Each further refusal would then cost two more requests, for ever: so the next new token waits, longer
 * each time.
 */

const FIRST_WAIT_MS = 15_000;
/** For so long a till may stand still after the server has recovered. */
const LONGEST_WAIT_MS = 5 * 60_000;

let renewedAt = 0;
let waitMs = 0;
let lastRefused: string | null = null;

/** Gets a new token for one that the server has refused; null while that has no point. */
export async function renewRefusedToken(): Promise<RefreshResult | null> {
  const sinceMs = Date.now() - renewedAt;
  // Below 0 the device's clock was set back.
  const mustWait = sinceMs >= 0 && sinceMs < waitMs;
  if (mustWait && !isRefreshInFlight()) return null;
  if (!mustWait) renewedAt = Date.now();
  return forceRefresh();
}

/** What became of a token that was renewed after a refusal. Many requests may tell the same. */
export function judgeRenewedToken(token: string | null, isAccepted: boolean): void {
  if (isAccepted) {
    trustNewTokens();
  } else if (token !== lastRefused) {
    lastRefused = token;
    waitMs = Math.min(Math.max(2 * waitMs, FIRST_WAIT_MS), LONGEST_WAIT_MS);
  }
}

export function trustNewTokens(): void {
  waitMs = 0;
  lastRefused = null;
}

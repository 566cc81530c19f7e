import { storage } from '@/platform/storage';
import { askTwice } from '@/utils/askTwice';
import { readClaimMs } from './tokenClaims';

/* A tablet's own clock can be wrong by days. Orders, bills and reports go by the server's. */

/** How far this device's clock is ahead of the server's. Read it through `aheadMs`. */
let clockAheadMs = 0;
/** What the device's clock showed last. */
let seenMs = 0;

/**
 * When a clock that was ahead jumps back, somebody has set it right. Until the next token told that, all sales would count on
 * an earlier day.
 */
function aheadMs(): number {
  const nowMs = Date.now();
  if (clockAheadMs > 0 && nowMs < seenMs) clockAheadMs = Math.max(0, clockAheadMs - (seenMs - nowMs));
  seenMs = nowMs;
  return clockAheadMs;
}

/** A moment that was noted by this device's clock, as the server's clock tells it. */
export const onServerClock = (deviceMs: number): number => deviceMs - aheadMs();

export const serverNow = (): number => onServerClock(Date.now());

/**
 * Call it with each token that was issued just now: its time of issue tells how wrong the tablet's clock is. By a wrong
 * clock every token might look expired.
 */
export function learnServerTime(newToken: string): void {
  const issuedAt = readClaimMs(newToken, 'iat');
  if (issuedAt === null) return;
  seenMs = Date.now();
  clockAheadMs = seenMs - issuedAt;
}

const CLOCK_KEY = 'tavolex-clock-ahead-ms-v1';

/** Kept for the next start: hours may pass there before a new token tells the time. */
export const keepServerTime = (): Promise<void> =>
  storage.setItem(CLOCK_KEY, String(clockAheadMs)).catch(() => undefined);

export async function recallServerTime(): Promise<void> {
  clockAheadMs = Number(await askTwice(() => storage.getItem(CLOCK_KEY)).catch(() => null)) || 0;
}

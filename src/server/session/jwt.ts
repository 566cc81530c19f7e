import { ids } from '@/platform/ids';
import { storage } from '@/platform/storage';

/** When the token was issued, in ms of the server's clock; null when it doesn't say. */
function getJwtIatMs(token: string | null | undefined): number | null {
  return readClaimMs(token, 'iat');
}

/** When the token expires, in ms of the server's clock; null when it doesn't say: such a token counts as fresh. */
function getJwtExpMs(token: string | null | undefined): number | null {
  return readClaimMs(token, 'exp');
}

/** A token is renewed when it has less than this left. */
const FRESH_FOR_MS = 60_000;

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

const CLOCK_KEY = 'tavolex-clock-ahead-ms-v1';

/** Kept for the next start: hours may pass there before a new token tells the time. */
export const keepServerTime = (): Promise<void> =>
  storage.setItem(CLOCK_KEY, String(clockAheadMs)).catch(() => undefined);

export async function recallServerTime(): Promise<void> {
  clockAheadMs = Number(await storage.getItem(CLOCK_KEY).catch(() => null)) || 0;
}

/**
 * Call it with each token that was issued just now: its time of issue tells how wrong the tablet's clock is. By a wrong
 * clock every token might look expired.
 */
export function learnServerTime(newToken: string): void {
  const issuedAt = getJwtIatMs(newToken);
  if (issuedAt === null) return;
  seenMs = Date.now();
  clockAheadMs = seenMs - issuedAt;
}

/** A moment that was noted by this device's clock, as the server's clock tells it: by that one orders are dated. */
export const onServerClock = (deviceMs: number): number => deviceMs - aheadMs();

export const serverNow = (): number => onServerClock(Date.now());

export function isExpiring(token: string | null | undefined, leftMs = FRESH_FOR_MS): boolean {
  const expiresAt = getJwtExpMs(token);
  return expiresAt !== null && expiresAt + aheadMs() - Date.now() < leftMs;
}

export const isExpired = (token: string | null | undefined) => isExpiring(token, 0);

/** The signature is the server's business. */
function readClaimMs(token: string | null | undefined, claim: 'iat' | 'exp'): number | null {
  const payload = token?.split('.')[1];
  if (!payload) return null;
  try {
    const seconds = JSON.parse(new TextDecoder().decode(ids.base64Decode(payload)))[claim];
    return typeof seconds === 'number' && seconds !== 0 ? seconds * 1000 : null;
  } catch {
    return null;
  }
}

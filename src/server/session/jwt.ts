import { serverNow } from './serverClock';
import { readClaimMs } from './tokenClaims';

/** A token is renewed when it has less than this left. */
const FRESH_FOR_MS = 60_000;

/** A token that doesn't say when it expires counts as fresh. */
export function isExpiring(token: string | null | undefined, leftMs = FRESH_FOR_MS): boolean {
  const expiresAt = readClaimMs(token, 'exp');
  return expiresAt !== null && expiresAt - serverNow() < leftMs;
}

export const isExpired = (token: string | null | undefined) => isExpiring(token, 0);

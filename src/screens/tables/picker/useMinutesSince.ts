import { useNow } from '@/components/useNow';
import { serverNow } from '@/server/session/jwt';

/** Guests who have been at a table for so long may have left it. */
export const LONG_SITTING_MINUTES = 90;

const LOOK_MS = 15_000;

/** Whole minutes since then, also while nothing else changes on the screen; null without a time. */
export function useMinutesSince(time: unknown): number | null {
  const sinceMs =
    typeof time === 'string' || typeof time === 'number' ? new Date(time).getTime() : Number.NaN;
  const isKnown = !Number.isNaN(sinceMs);
  const nowMs = useNow(isKnown ? LOOK_MS : null, serverNow);
  return isKnown ? Math.max(0, Math.floor((nowMs - sinceMs) / 60_000)) : null;
}

import { useNow } from '@/components/useNow';
import { serverNow } from '@/server/session/serverClock';

/** After this time the tile warns that the guests may have left. */
export const LONG_SITTING_MINUTES = 90;

const LOOK_MS = 15_000;

/** The whole minutes since `time`, kept up to date by a clock of its own; null without a time. */
export function useMinutesSince(time: unknown): number | null {
  const sinceMs =
    typeof time === 'string' || typeof time === 'number' ? new Date(time).getTime() : Number.NaN;
  const isKnown = !Number.isNaN(sinceMs);
  const nowMs = useNow(isKnown ? LOOK_MS : null, serverNow);
  return isKnown ? Math.max(0, Math.floor((nowMs - sinceMs) / 60_000)) : null;
}

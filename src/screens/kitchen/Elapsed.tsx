import { useNow } from '@/components/useNow';
import { serverNow } from '@/server/session/serverClock';
import { formatClockDuration, parseTimestamp } from '@/utils/timeFormatter';

/** The time since an order came onto the board, as a running clock. */
export function Elapsed({ since }: { since: string | undefined }) {
  const now = useNow(1_000, serverNow);
  const start = parseTimestamp(since);
  return <>{formatClockDuration(start ? now - start.getTime() : 0)}</>;
}

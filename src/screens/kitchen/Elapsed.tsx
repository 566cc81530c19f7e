import { useEffect, useState } from 'react';
import { formatClockDuration, parseTimestamp } from '@/utils/timeFormatter';

/** How long an order has been on the board, as a running clock. */
export function Elapsed({ since }: { since: string | undefined }) {
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    const timer = setInterval(() => setNow(Date.now()), 1_000);
    return () => clearInterval(timer);
  }, []);
  const start = parseTimestamp(since);
  return <>{formatClockDuration(start ? now - start.getTime() : 0)}</>;
}

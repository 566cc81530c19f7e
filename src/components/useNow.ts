import { useEffect, useState } from 'react';

/**
 * The time in milliseconds since the epoch, which goes on every `ms` while the screen is there; null stops it. `clock`: the
 * device's, or `serverNow` where the server's times are compared with it.
 */
export function useNow(ms: number | null, clock: () => number = Date.now): number {
  const [now, setNow] = useState(clock);
  useEffect(() => {
    if (ms === null) return undefined;
    const timer = setInterval(() => setNow(clock()), ms);
    return () => clearInterval(timer);
  }, [ms, clock]);
  return now;
}

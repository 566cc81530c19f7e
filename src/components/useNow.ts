import { useEffect, useState } from 'react';

/**
 * The present time in milliseconds, updated every `ms` while the screen is there; null stops the updates. Give
 * `serverNow` as `clock` where the result is compared with times from the server: the device's clock may be wrong.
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

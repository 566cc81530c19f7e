import { useEffect, useState } from 'react';

interface Beat {
  updates: Set<() => void>;
  timer: ReturnType<typeof setInterval>;
}

/** By the milliseconds from one to the next. */
const beats = new Map<number, Beat>();

/** Whatever is updated as often shares a timer: drawn one by one, the clocks of many cards keep a cheap tablet busy. */
function onBeat(ms: number, update: () => void): () => void {
  const { updates, timer } = beats.get(ms) ?? startBeat(ms);
  updates.add(update);
  return () => {
    updates.delete(update);
    if (updates.size > 0) return;
    clearInterval(timer);
    beats.delete(ms);
  };
}

function startBeat(ms: number): Beat {
  const updates: Beat['updates'] = new Set();
  const timer = setInterval(() => {
    for (const update of updates) update();
  }, ms);
  const beat = { updates, timer };
  beats.set(ms, beat);
  return beat;
}

/**
 * The present time in milliseconds, updated every `ms` while the screen is there; null stops the updates. Give
 * `serverNow` as `clock` where the result is compared with times from the server: the device's clock may be wrong.
 */
export function useNow(ms: number | null, clock: () => number = Date.now): number {
  const [now, setNow] = useState(clock);
  useEffect(() => (ms === null ? undefined : onBeat(ms, () => setNow(clock()))), [ms, clock]);
  return now;
}

import { useEffect, useRef } from 'react';

type Writes = readonly { id: string }[];

const QUIET_MS = 300;

const hasLost = (before: Writes, now: Writes) =>
  before.some(({ id }) => !now.some((write) => write.id === id));

/** Calls, once for a burst, when writes that waited have left the device: the server has taken or refused them. */
export function useDepartures(waiting: Writes, onGone: () => unknown): void {
  const told = useRef(waiting);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another function is no departure.
  useEffect(() => {
    if (!hasLost(told.current, waiting)) {
      told.current = waiting;
      return;
    }
    const timer = setTimeout(() => {
      told.current = waiting;
      onGone();
    }, QUIET_MS);
    return () => clearTimeout(timer);
  }, [waiting]);
}

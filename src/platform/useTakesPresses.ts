import { useEffect, useState } from 'react';

const READING_MS = 300;

/**
 * Whether a window over the screen answers to the finger. Not while it comes in and shortly after: the second tap of a
 * double tap would choose what nobody has read. And not from the moment it closes, or that tap runs a button twice.
 */
export function useTakesPresses(isOpen: boolean, arrivalMs: number): boolean {
  const [standsStill, setStandsStill] = useState(false);
  useEffect(() => {
    if (!isOpen) return;
    const timer = setTimeout(setStandsStill, arrivalMs + READING_MS, true);
    return () => {
      clearTimeout(timer);
      setStandsStill(false);
    };
  }, [isOpen, arrivalMs]);
  return isOpen && standsStill;
}

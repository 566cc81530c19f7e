import { useEffect, useState } from 'react';

/** So many come with each further picture. */
const STEP = 4;
const NEXT_PICTURE_MS = 16;

/**
 * How many pieces of a long page are drawn: one in the first picture, so that it comes at once, and soon all of them. None
 * waits until somebody scrolls there.
 */
export function useDrawnPieces(total: number): number {
  const [drawn, setDrawn] = useState(1);
  const isWhole = drawn >= total;
  useEffect(() => {
    if (isWhole) return;
    // Once all are there, one that is added is drawn with the others.
    const next = drawn + STEP >= total ? Number.POSITIVE_INFINITY : drawn + STEP;
    const timer = setTimeout(setDrawn, NEXT_PICTURE_MS, next);
    return () => clearTimeout(timer);
  }, [drawn, total, isWhole]);
  return drawn;
}

import { useEffect, useState } from 'react';

/** How many pieces are added at a time. */
const STEP = 4;
const NEXT_PICTURE_MS = 16;

/** How many pieces of a long page are drawn: one at first, so that it shows at once, and soon all of them. */
export function useDrawnPieces(total: number): number {
  const [drawn, setDrawn] = useState(1);
  const isWhole = drawn >= total;
  useEffect(() => {
    if (isWhole) return;
    // Infinity, so that a piece that is added later is drawn at once.
    const next = drawn + STEP >= total ? Number.POSITIVE_INFINITY : drawn + STEP;
    const timer = setTimeout(setDrawn, NEXT_PICTURE_MS, next);
    return () => clearTimeout(timer);
  }, [drawn, total, isWhole]);
  return drawn;
}

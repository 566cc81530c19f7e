import { useIsFocused } from '@react-navigation/native';
import { useEffect, useRef } from 'react';

/**
 * Calls `look` each time the screen comes into view, and also when `subject` changes while it is in view. `isReturn`
 * is true when the user comes back from another screen. To read a query anew take `useRefetchOnReturn`.
 */
export function useEachVisit(look: (isReturn: boolean) => unknown, subject?: unknown): void {
  const isInView = useIsFocused();
  const wasLeft = useRef(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: `look` is a new function at each draw, which is no visit.
  useEffect(() => {
    if (isInView) void look(wasLeft.current);
    wasLeft.current = !isInView;
  }, [isInView, subject]);
}

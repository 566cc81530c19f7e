import { useIsFocused } from '@react-navigation/native';
import { useEffect, useRef } from 'react';

/**
 * Calls `look` each time the screen comes into view, and while it is there when `subject` changes. `isReturn`: somebody
 * was here before, and comes back from another screen. For a query take `useRefetchOnReturn`.
 */
export function useEachVisit(look: (isReturn: boolean) => unknown, subject?: unknown): void {
  const isInView = useIsFocused();
  const wasLeft = useRef(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new function is no visit.
  useEffect(() => {
    if (isInView) void look(wasLeft.current);
    wasLeft.current = !isInView;
  }, [isInView, subject]);
}

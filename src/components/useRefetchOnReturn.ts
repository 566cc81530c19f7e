import { useIsFocused } from '@react-navigation/native';
import { useEffect, useRef } from 'react';

/** Reads a query anew when its screen comes back into view: what was changed on the screen above shows at once. */
export function useRefetchOnReturn(refetch: () => unknown): void {
  const isInView = useIsFocused();
  const wasLeft = useRef(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new function is no return.
  useEffect(() => {
    if (isInView && wasLeft.current) void refetch();
    wasLeft.current = !isInView;
  }, [isInView]);
}

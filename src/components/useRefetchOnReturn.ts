import { useEachVisit } from './useEachVisit';

/**
 * Reads a query anew when its screen comes back into view: what was changed on the screen above shows at once. The first
 * time it is read by itself.
 */
export const useRefetchOnReturn = (refetch: () => unknown): void =>
  useEachVisit((isReturn) => isReturn && refetch());

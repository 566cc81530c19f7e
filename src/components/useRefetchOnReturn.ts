import { useEachVisit } from './useEachVisit';

/** Reads a query again when the user comes back to its screen: another screen may have changed its data. */
export const useRefetchOnReturn = (refetch: () => unknown): void =>
  useEachVisit((isReturn) => isReturn && refetch());

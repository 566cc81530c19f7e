import type { Query } from '@tanstack/react-query';

/**
 * For `refetchInterval`: counts from the last answer. The library begins an interval anew with each change of the data, and
 * events change some lists all the time.
 */
export function dueIn({ state }: Pick<Query, 'state'>, everyMs: number): number {
  if (state.fetchStatus === 'fetching') return everyMs;
  const sinceMs = Date.now() - Math.max(state.dataUpdatedAt, state.errorUpdatedAt);
  return Math.min(Math.max(everyMs - sinceMs, 1_000), everyMs);
}

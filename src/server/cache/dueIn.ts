import type { Query } from '@tanstack/react-query';

/**
 * For `refetchInterval`: counts from the last answer. The library itself counts anew from each change of the data, so a
 * list that events change all the time would never be read again.
 */
export function dueIn({ state }: Pick<Query, 'state'>, everyMs: number): number {
  if (state.fetchStatus === 'fetching') return everyMs;
  const sinceMs = Date.now() - Math.max(state.dataUpdatedAt, state.errorUpdatedAt);
  return Math.min(Math.max(everyMs - sinceMs, 1_000), everyMs);
}

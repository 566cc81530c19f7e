import type { QueryKey } from '@tanstack/react-query';
import { getQueryClient } from './queryClientSingleton';

/**
 * Reads everything of these subjects anew ("crm", "orders"), or under a longer key: what is on screen at once, the rest
 * when it is next shown.
 */
export function refetchLists(...subjects: (string | QueryKey)[]): void {
  for (const subject of subjects) {
    const queryKey = typeof subject === 'string' ? [subject] : subject;
    void getQueryClient()?.invalidateQueries({ queryKey });
  }
}

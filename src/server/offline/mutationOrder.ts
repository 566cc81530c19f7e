import { parseRequestBody } from '@/server/http/requestIds';
import type { OfflineMutation } from './mutationTypes';

/* Which of two writes has to come first. */

/** "/orders/1" for everything that is done to that order; null for what adds to a list. Only ids have digits in them. */
export function recordOf({ url, method }: OfflineMutation): string | null {
  const path = url.split('?', 1)[0]!;
  const record = path.match(/^.*?\/[^/]*\d[^/]*/)?.[0];
  return record ?? (method.toUpperCase() === 'POST' ? null : path);
}

/**
 * Where a write has to wait, later ones to the same record wait behind it: an order isn't paid before its dishes are on it.
 * A write that adds to a list, or moves things between records, names in its body the records that it needs.
 */
export function behind(kept: readonly OfflineMutation[]): (entry: OfflineMutation) => boolean {
  const records = new Set(kept.map(recordOf));
  const bodies = JSON.stringify(
    kept.filter((entry) => !recordOf(entry)).map(({ data }) => parseRequestBody(data)),
  );
  return (entry) => {
    const record = recordOf(entry);
    return record !== null && (records.has(record) || bodies.includes(`"${record.split('/').at(-1)}"`));
  };
}

/**
 * Puts a write where it belongs by its time. One that fails late may be older than others that wait already: sent after
 * them, its old value would replace theirs.
 */
export function placed(items: readonly OfflineMutation[], entry: OfflineMutation): OfflineMutation[] {
  const place = items.findLastIndex(({ enqueuedAt }) => enqueuedAt <= entry.enqueuedAt) + 1;
  return [...items.slice(0, place), entry, ...items.slice(place)];
}

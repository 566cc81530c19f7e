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
 * What adds to a list, or moves between records, names in its body those that it needs.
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
 * Puts a write where it belongs by its time: one that fails late was made before others that wait already, and sent last it
 * would hold.
 */
export function placed(items: readonly OfflineMutation[], entry: OfflineMutation): OfflineMutation[] {
  const place = items.findLastIndex(({ enqueuedAt }) => enqueuedAt <= entry.enqueuedAt) + 1;
  return [...items.slice(0, place), entry, ...items.slice(place)];
}

import { notifyManager, type QueryKey } from '@tanstack/react-query';
import { shareById } from '@/utils/shareById';
import { answerOf, setAnswer } from './overlay';
import { getQueryClient } from './queryClientSingleton';

/**
 * Changes the server's answers that are cached under a key prefix, below what waits on this device (`overlay.ts`). `change`
 * gives back the same value for what stays as it is. A changed entry is as old as before, and one that waits to be fetched
 * anew goes on waiting.
 */
export function changeCachedData(prefix: QueryKey, change: (data: unknown, key: QueryKey) => unknown): void {
  notifyManager.batch(() => {
    for (const query of getQueryClient()?.getQueryCache().findAll({ queryKey: prefix }) ?? []) {
      const answer = answerOf(query);
      const changed = answer === undefined ? answer : change(answer, query.queryKey);
      if (changed !== answer) setAnswer(query, changed);
    }
  });
}

/**
 * Stops the fetches under way of what is known already: their replies would bring back what was before a change. Stopped,
 * the cache restores what it held when the fetch began, so what was changed meanwhile is put back.
 */
export function stopFetches(prefix: QueryKey): void {
  notifyManager.batch(() => {
    for (const query of getQueryClient()?.getQueryCache().findAll({ queryKey: prefix }) ?? []) {
      const { data, dataUpdatedAt, status, isInvalidated, fetchStatus } = query.state;
      if (data === undefined || fetchStatus === 'idle') continue;
      void query.cancel({ revert: true });
      if (query.state.data !== data) query.setState({ data, dataUpdatedAt, status, isInvalidated });
    }
  });
}

/**
 * Changes single rows in all lists that `visit` walks through, and returns the way back: rows that are still the patched
 * ones become what they were, and what came from the server meanwhile stays. A row that the patch leaves equal stays the
 * same object, and so does a list without a changed row.
 */
export function patchRows<Row extends object>(
  visit: (change: (rows: Row[]) => Row[]) => void,
  patch: (row: Row) => Row,
): () => void {
  const originals = new Map<Row, Row>();
  visit((rows) =>
    mapRows(rows, (row) => {
      const patched = shareById(row, patch(row));
      if (patched !== row) originals.set(patched, row);
      return patched;
    }),
  );
  return () => visit((rows) => mapRows(rows, (row) => originals.get(row) ?? row));
}

function mapRows<Row>(rows: Row[], map: (row: Row) => Row): Row[] {
  const mapped = rows.map(map);
  return mapped.some((row, place) => row !== rows[place]) ? mapped : rows;
}

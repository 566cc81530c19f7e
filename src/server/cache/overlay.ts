import {
  notifyManager,
  partialMatchKey,
  type Query,
  type QueryClient,
  type QueryKey,
} from '@tanstack/react-query';
import type { OfflineMutation } from '@/server/offline/mutationTypes';
import { isMerged, kindOf, type MeantChange, meantBy, valuesOf } from '@/server/offline/writeKinds';
import { entityId } from '@/utils/ids';
import { isRecord, type UnknownRecord } from '@/utils/serverValues';
import { shareById } from '@/utils/shareById';
import { getQueryClient } from './queryClientSingleton';

/*
 * What screens see of the server's answers: each as it came, and laid over it, in their order, all changes that the server
 * may not have yet. The answer itself is kept beside, so that a change can be taken off again.
 */

/** For queries over which something lies. */
const covered = new WeakMap<Query, { answer: unknown; shown: unknown }>();

/** The changes that the server may not have, the latest last. */
let changes: readonly OfflineMutation[] = [];

/** The answer of a query without what lies over it. */
export function answerOf(query: Query): unknown {
  const known = covered.get(query);
  const { data } = query.state;
  // The screen shows other data than what was laid over the answer: somebody has set that data directly, so it is the
  // answer now.
  return known && known.shown === data ? known.answer : data;
}

/** Puts another answer below what lies over it. It is as old as before, and one that waits to be read anew goes on waiting. */
export function setAnswer(query: Query, answer: unknown): void {
  const shown = withMeant(query.queryKey, answer);
  if (shown === answer) covered.delete(query);
  else covered.set(query, { answer, shown });
  if (shown !== query.state.data) query.setState({ data: shown });
}

/** Lays the changes that the server may not have yet over an answer under this key. Also for data that lives in a store. */
export const withMeant = <Answer>(key: QueryKey, answer: Answer): Answer =>
  changes.reduce((shown, change) => withChange(key, shown, change), answer);

export function withChange<Answer>(key: QueryKey, answer: Answer, write: OfflineMutation): Answer {
  const { shownIn, show = showValues } = kindOf(write) ?? {};
  if (!shownIn || answer === undefined || !partialMatchKey(key, shownIn)) return answer;
  return show(answer, meantBy(write)) as Answer;
}

export function showChanges(next: readonly OfflineMutation[]): void {
  const [before, after] = [new Set(changes), new Set(next)];
  const isNew = (change: OfflineMutation) => !(before.has(change) && after.has(change));
  const touched = [...changes, ...next].filter(isNew).flatMap((change) => {
    const { shownIn } = kindOf(change) ?? {};
    return shownIn ? [shownIn] : [];
  });
  changes = next;
  // Every write comes by here, each sale too. While a price waits, a sale must not redraw the menu.
  if (touched.length === 0) return;
  notifyManager.batch(() => {
    for (const query of getQueryClient()?.getQueryCache().getAll() ?? []) {
      const isTouched = touched.some((key) => partialMatchKey(query.queryKey, key));
      if (isTouched && query.state.data !== undefined) setAnswer(query, answerOf(query));
    }
  });
}

/** Covers each answer that comes, and tells of those that were covered. */
export function followAnswers(client: QueryClient, onCovered: () => void): void {
  client.getQueryCache().subscribe((event) => {
    if (event.type !== 'updated' || event.action.type !== 'success') return;
    covered.delete(event.query);
    setAnswer(event.query, event.query.state.data);
    if (covered.has(event.query)) onCovered();
  });
}

// ------------------------------------------------------------------------------------------------ how changes are shown

function showValues(answer: unknown, { method, params: { id }, ...write }: MeantChange): unknown {
  if (/^post$/i.test(method)) return answer;
  const isDeleted = /^delete$/i.test(method);
  const values = valuesOf({ method, ...write });
  const change = (record: UnknownRecord) => (isDeleted ? null : withValues(record, values));
  if (id !== undefined) return changeRecord(answer, id, change);
  return isRecord(answer) && !isDeleted ? withValues(answer, values) : answer;
}

function withValues(record: UnknownRecord, values: UnknownRecord): UnknownRecord {
  const merged = Object.entries(values).map(([name, value]) => {
    const known = record[name];
    return [name, isMerged(name) && isRecord(value) && isRecord(known) ? { ...known, ...value } : value];
  });
  return shareById(record, { ...record, ...Object.fromEntries(merged) });
}

/**
 * Changes a record wherever an answer has it: alone, in a list, in pages. Where `change` gives null it is taken out of its
 * list; alone, it stays until its screen is left. What isn't changed stays the same object.
 */
export function changeRecord<Row extends object>(
  answer: unknown,
  id: string,
  change: (record: Row) => Row | null,
): unknown {
  if (Array.isArray(answer)) {
    const rows: unknown[] = [];
    for (const row of answer) {
      const own = entityId(row);
      if (own !== id) {
        // A day's changes may lie over a thousand dishes. So nothing is searched for inside a record with another id.
        rows.push(own ? row : changeRecord(row, id, change));
        continue;
      }
      const changed = change(row);
      if (changed) rows.push(changed);
    }
    return isSameList(rows, answer) ? answer : rows;
  }
  if (!isRecord(answer)) return answer;
  if (entityId(answer)) return entityId(answer) === id ? (change(answer as Row) ?? answer) : answer;
  const changed = { ...answer };
  let isSame = true;
  for (const [name, value] of Object.entries(answer)) {
    const next = changeRecord(value, id, change);
    if (next === value) continue;
    isSame = false;
    changed[name] = next;
    const gone = Array.isArray(value) ? value.length - (next as unknown[]).length : 0;
    if (gone > 0 && typeof changed.total === 'number') changed.total -= gone;
  }
  return isSame ? answer : changed;
}

const isSameList = (one: readonly unknown[], other: readonly unknown[]) =>
  one.length === other.length && one.every((row, place) => row === other[place]);

import { hashKey, notifyManager, partialMatchKey, type Query, type QueryKey } from '@tanstack/react-query';
import { create } from 'zustand';
import { appState } from '@/platform/appState';
import { devWarn } from '@/platform/telemetry';
import { isRefusal } from '@/server/http/errors';
import { isToldSince } from '@/server/realtime/socket';
import { msSince } from '@/utils/msSince';
import type { UnknownRecord } from '@/utils/serverValues';
import { keepRecords, readRecords, whenIdle } from './keptRecords';
import { answerOf, setAnswer } from './overlay';
import { getQueryClient, onQueryClient } from './queryClientSingleton';

/*
 * What the device shows after a start without internet: some lists are kept on it, and stand in for answers that don't come.
 * Whatever the server answers replaces them.
 */

export interface KeptList {
  name: string;
  /** The queries that it is made of. The first one tells its age. */
  madeOf: readonly QueryKey[];
  /** Asks for those that no screen may have asked for. */
  readRest?(): void;
  /** What is kept of their answers. */
  pack(): readonly object[];
  /** What is made of it, by the beginning of the query's key. */
  answers: readonly (readonly [key: QueryKey, unpack: Unpack])[];
}

/** `isOld`: it is from another working day. Undefined when there is nothing to show. */
export type Unpack = (records: UnknownRecord[], about: { key: QueryKey; isOld: boolean }) => unknown;

const PATIENCE_MS = 2_000;
const OLD_MS = 12 * 3_600_000;
const FIRST_MS = 1_000;
/** Whoever sees an order unpaid that was paid before the app ended takes the money again. */
const EVERY_MS = 5_000;
const EXACT_TO_MS = 60_000;

let lists: readonly KeptList[] = [];

/** How the answer for a query is made of a kept list; undefined where none serves. */
const recipeFor = (key: QueryKey) =>
  lists
    .flatMap(({ name, answers }) => answers.map(([begin, unpack]) => ({ name, begin, unpack })))
    .find(({ begin }) => partialMatchKey(key, begin));

// ------------------------------------------------------------------------------------------------------------- what shows

/** Queries that show what was kept, and since when that may be out of date. By the hash of their key. */
const useKept = create<Readonly<Record<string, number>>>(() => ({}));

/** When the list under this key was as it shows; null when the server has answered since the start. */
export const useLastKnownMs = (key: QueryKey): number | null => useKept((kept) => kept[hashKey(key)] ?? null);

const isKept = ({ queryHash }: Query): boolean => queryHash in useKept.getState();

function noteAnswered({ queryHash }: Query): void {
  const { [queryHash]: kept, ...others } = useKept.getState();
  if (kept !== undefined) useKept.setState(others, true);
}

/** What the server has answered since the start. What was only kept from before doesn't count. */
export function answeredData<Data>(key: QueryKey): Data | undefined {
  const query = getQueryClient()?.getQueryCache().get<Data>(hashKey(key));
  return query && !isKept(query as Query) ? query.state.data : undefined;
}

/** What the device has kept for a query. Null when that is nothing. */
export async function recallLastKnown(key: QueryKey): Promise<{ data: unknown; asOfMs: number } | null> {
  const recipe = recipeFor(key);
  const kept = recipe && (await readRecords(recipe.name));
  if (!kept) return null;
  const { records, asOfMs } = kept;
  const data = await recipe.unpack(records, { key, isOld: msSince(asOfMs) > OLD_MS });
  return data === undefined ? null : { data, asOfMs };
}

/** A refusal is an answer, too: the user may have lost the right to the list. */
const isRefused = ({ state }: Query): boolean => isRefusal(state.error);

async function layIn(query: Query): Promise<void> {
  const isWanted = () =>
    query.state.data === undefined &&
    !isRefused(query) &&
    getQueryClient()?.getQueryCache().get(query.queryHash) === query;
  const known = isWanted() ? await recallLastKnown(query.queryKey) : null;
  if (!known || !isWanted()) return;
  const { data, asOfMs } = known;
  notifyManager.batch(() => {
    useKept.setState({ [query.queryHash]: asOfMs });
    // A failed query stays one: it is asked for again all the sooner.
    const status = query.state.status === 'error' ? 'error' : 'success';
    query.setState({ data, dataUpdatedAt: asOfMs, isInvalidated: true, status });
    setAnswer(query, data);
  });
}

// ------------------------------------------------------------------------------------------------------------ what is kept

/** The hashes of all queries that the lists are made of. */
const sources = new Set<string>();
/** Of each list: the answers that it was last made of, and when the server's records were like that. */
const lastKept = new Map<KeptList, { answers: readonly unknown[]; asOfMs: number }>();
let keptAtMs = Number.NEGATIVE_INFINITY;
let next: ReturnType<typeof setTimeout> | undefined;

/** Since the answer came, events may have kept it up to date. */
const asOf = ({ state: { dataUpdatedAt } }: Query, beforeMs = 0): number =>
  isToldSince(dataUpdatedAt) ? Date.now() : Math.max(dataUpdatedAt, beforeMs);

async function keep(list: KeptList): Promise<boolean> {
  const find = () => list.madeOf.map((key) => getQueryClient()?.getQueryCache().get(hashKey(key)));
  const [main] = find();
  if (main?.state.data === undefined || isKept(main)) return true;
  list.readRest?.();
  const queries = find();
  // Without the answer of one of them, what is kept would lose its records.
  if (!queries.every((query) => query && query.state.status !== 'pending')) return true;
  const before = lastKept.get(list);
  const answers = queries.map((query) => answerOf(query!));
  const asOfMs = asOf(main, before?.asOfMs);
  const isSame = before && answers.every((answer, place) => answer === before.answers[place]);
  // After a quiet evening the device must not call the list hours older than it is.
  if (isSame && asOfMs - before.asOfMs < EXACT_TO_MS) return true;
  if (!(await keepRecords(list.name, list.pack(), asOfMs))) return false;
  lastKept.set(list, { answers, asOfMs });
  return true;
}

async function keepAll(): Promise<void> {
  clearTimeout(next);
  next = undefined;
  keptAtMs = performance.now();
  for (const list of lists) {
    await whenIdle();
    try {
      if (!(await keep(list))) return;
    } catch (error) {
      // The device is full, or busy: what was kept before stays, and the next change tries again.
      devWarn(`Could not keep the ${list.name}`, error);
    }
  }
}

function noteChange({ queryHash }: Query): void {
  if (!sources.has(queryHash)) return;
  next ??= setTimeout(keepAll, Math.max(FIRST_MS, keptAtMs + EVERY_MS - performance.now()));
}

/** Call it once, when the app starts. */
export function keepLastKnown(known: readonly KeptList[]): void {
  lists = known;
  for (const key of lists.flatMap(({ madeOf }) => madeOf)) sources.add(hashKey(key));
  onQueryClient((client) =>
    client.getQueryCache().subscribe((event) => {
      const { query } = event;
      if (event.type === 'removed') noteAnswered(query);
      if (event.type !== 'updated') return;
      const { action } = event;
      if (action.type === 'success' && !action.manual) noteAnswered(query);
      if (action.type === 'success' || action.type === 'setState') noteChange(query);
      if (query.state.data !== undefined || !recipeFor(query.queryKey)) return;
      // A device that can't read now is asked again after the next failure.
      const lay = () => void layIn(query).catch((error) => devWarn('Could not read what was kept', error));
      if (action.type === 'fetch') setTimeout(lay, PATIENCE_MS);
      if (action.type === 'failed' || action.type === 'error') lay();
    }),
  );
  appState.subscribe((state) => {
    // Android ends most apps while they are in the background, and stops their timers there.
    if (state === 'background') void keepAll();
  });
}

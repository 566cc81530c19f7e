import { hashKey, notifyManager, partialMatchKey, type Query, type QueryKey } from '@tanstack/react-query';
import { create } from 'zustand';
import { appState } from '@/platform/appState';
import { devWarn } from '@/platform/telemetry';
import { getHttpStatus, isRefusalStatus } from '@/server/http/errors';
import { isToldSince } from '@/server/realtime/socket';
import type { UnknownRecord } from '@/utils/serverValues';
import { keepRecords, readRecords } from './keptRecords';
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
  /** What is kept of their answers. */
  pack(): readonly object[];
  /** What is made of it, by the beginning of the query's key. */
  answers: readonly (readonly [key: QueryKey, unpack: Unpack])[];
}

/** `isOld`: it is from another working day. Undefined when there is nothing to show. */
type Unpack = (records: UnknownRecord[], about: { key: QueryKey; isOld: boolean }) => unknown;

const PATIENCE_MS = 2_000;
const OLD_MS = 12 * 3_600_000;
const FIRST_MS = 1_000;
const EVERY_MS = 60_000;

let lists: readonly KeptList[] = [];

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

export interface LastKnown {
  data: unknown;
  asOfMs: number;
}

const answerFor = ({ answers }: KeptList, key: QueryKey) =>
  answers.find(([begin]) => partialMatchKey(key, begin));

const listFor = (key: QueryKey) => lists.find((list) => answerFor(list, key));

/** What the device has kept for a query. Null when that is nothing. */
export async function recallLastKnown(key: QueryKey): Promise<LastKnown | null> {
  const list = listFor(key);
  const kept = list && (await readRecords(list.name));
  if (!kept) return null;
  const { records, asOfMs } = kept;
  const [, unpack] = answerFor(list, key)!;
  const data = await unpack(records, { key, isOld: Math.abs(Date.now() - asOfMs) > OLD_MS });
  return data === undefined ? null : { data, asOfMs };
}

/** A refusal is an answer, too: the user may have lost the right to the list. */
const isRefused = ({ state }: Query): boolean => isRefusalStatus(getHttpStatus(state.error) ?? 0);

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

/** Of each list: the answers that it was last made of. */
const keptAnswers = new Map<KeptList, readonly unknown[]>();
const keptAsOfMs = new Map<KeptList, number>();
let keptAtMs = 0;
let next: { timer: ReturnType<typeof setTimeout>; atMs: number } | undefined;

function answersFor({ madeOf }: KeptList): readonly (Query | undefined)[] {
  const cache = getQueryClient()?.getQueryCache();
  return madeOf.map((key) => cache?.get(hashKey(key)));
}

/** Since the answer came, events may have kept it up to date. */
function asOf(list: KeptList, { state }: Query): number {
  const ms = isToldSince(state.dataUpdatedAt)
    ? Date.now()
    : Math.max(state.dataUpdatedAt, keptAsOfMs.get(list) ?? 0);
  keptAsOfMs.set(list, ms);
  return ms;
}

async function keepAll(): Promise<void> {
  clearTimeout(next?.timer);
  next = undefined;
  keptAtMs = performance.now();
  for (const list of lists) {
    const queries = answersFor(list);
    const [main] = queries;
    if (main?.state.data === undefined || isKept(main)) continue;
    const answers = queries.map((query) => query && answerOf(query));
    const before = keptAnswers.get(list) ?? [];
    if (answers.every((answer, place) => answer === before[place])) continue;
    keptAnswers.set(list, before);
    try {
      if (!(await keepRecords(list.name, list.pack(), asOf(list, main)))) return;
      keptAnswers.set(list, answers);
    } catch (error) {
      // The device is full, or busy: what was kept before stays, and the next change tries again.
      devWarn(`Could not keep the ${list.name}`, error);
    }
  }
}

function keepSoon(waitMs: number): void {
  const atMs = performance.now() + waitMs;
  if (next && next.atMs <= atMs) return;
  clearTimeout(next?.timer);
  next = { atMs, timer: setTimeout(keepAll, waitMs) };
}

function noteChange(query: Query): void {
  const list = lists.find(({ madeOf }) => madeOf.some((key) => hashKey(key) === query.queryHash));
  if (!list || isKept(query)) return;
  const restMs = keptAtMs + EVERY_MS - performance.now();
  keepSoon(keptAnswers.has(list) ? Math.max(FIRST_MS, restMs) : FIRST_MS);
}

/** Call it once, when the app starts. */
export function keepLastKnown(kept: readonly KeptList[]): void {
  lists = kept;
  onQueryClient((client) =>
    client.getQueryCache().subscribe((event) => {
      const { query } = event;
      if (event.type === 'removed') noteAnswered(query);
      if (event.type !== 'updated') return;
      const { action } = event;
      if (action.type === 'success' && !action.manual) noteAnswered(query);
      if (action.type === 'success' || action.type === 'setState') noteChange(query);
      if (query.state.data !== undefined || !listFor(query.queryKey)) return;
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

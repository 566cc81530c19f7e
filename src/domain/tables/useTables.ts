import {
  keepPreviousData,
  type QueryClient,
  useMutation,
  useQuery,
  useQueryClient,
} from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { dueIn } from '@/server/cache/dueIn';
import { refetchLists } from '@/server/cache/refetchLists';
import { ensureAccessTokenFresh, getHttpStatus, isAuthHttpError } from '@/server/http';
import { isToldSince } from '@/server/realtime/socket';
import { isRecord, listOf, textOf, type UnknownRecord } from '@/utils/serverValues';
import { shareById } from '@/utils/shareById';
import { tableAPI } from './api';
import { TABLES } from './cachedTables';
import { followTablesList } from './dineIn/dineInFollow';
import { mergeDineInRunningOrdersIntoTables } from './dineIn/dineInOverlay';
import { useDineInStore } from './dineIn/dineInStore';
import { keepSameParts } from './keepSameParts';
import { nextQuestion, withLaterAnswer } from './oneTable';
import { applyTableOccupancyDisplayMerge } from './releasedTables';
import { resolveTableRowId } from './tableStatus';
import type { TableRow } from './types';

const MINUTE_MS = 60_000;

const PAGE_SIZE = 100;

/**
 * The last reading of each of the two lists. When a reading begins anew, the cache drops the earlier one, but that would go
 * on asking for pages: it stops when it isn't the last.
 */
const lastReadings = new Map<boolean, object>();

async function fetchTables(reconcileCounts: boolean): Promise<TableRow[]> {
  const reading = {};
  lastReadings.set(reconcileCounts, reading);
  await ensureAccessTokenFresh().catch(() => undefined);
  const found = new Map<string, { row: TableRow; question: number }>();
  for (let page = 1, isMore = true; isMore; page++) {
    const options = { page, limit: PAGE_SIZE, ...(reconcileCounts && { reconcileCounts: '1' }) };
    const question = nextQuestion();
    const rows = readTables((await tableAPI.getTables(options)).data);
    if (lastReadings.get(reconcileCounts) !== reading) throw new Error('Asked anew meanwhile');
    const known = found.size;
    for (const row of rows) found.set(resolveTableRowId(row), { row, question });
    // A server that doesn't know pages gives the first one again: then nothing new was found.
    isMore = rows.length >= PAGE_SIZE && found.size > known;
  }
  const tables = [...found.values()].map(({ row, question }) => withLaterAnswer(row, question));
  void followTablesList(tables);
  return tables;
}

export function readTables(data: unknown): TableRow[] {
  const list = isRecord(data) ? (data.data ?? data.tables) : data;
  return listOf(list).filter(isRecord).map(readTable);
}

const TEXTS = ['name', 'section', 'shape', 'tableShape', 'status', 'location', 'reservedTime'] as const;

/** A single member of an unexpected type would keep the whole screen from being drawn. */
function readTable(sent: UnknownRecord): TableRow {
  const texts = TEXTS.filter((name) => sent[name] != null).map((name) => [name, textOf(sent[name])]);
  return { ...sent, ...Object.fromEntries(texts), assignedStaff: listOf(sent.assignedStaff) };
}

/** The cache holds the server's rows. What this device knows better is laid over them each time they are shown. */
const tablesQuery = (reconcileCounts = false) => ({
  queryKey: reconcileCounts ? ['tables', 'reconcile'] : TABLES,
  queryFn: () => fetchTables(reconcileCounts),
  gcTime: 2 * MINUTE_MS,
  structuralSharing: shareById,
});

const listOptions = {
  refetchOnWindowFocus: false,
  // A list that is known to be out of date is read as soon as a screen shows it, not at the next interval.
  refetchOnMount: (query: { state: { isInvalidated: boolean } }) => query.state.isInvalidated,
  retry: (failures: number, error: unknown) =>
    failures < 1 || (failures < 2 && [401, 503, 504].includes(getHttpStatus(error) ?? 0)),
  retryDelay: (failures: number) => Math.min(400 * (failures + 1), 1_200),
};

type Shown = Parameters<typeof dueIn>[0];
const eachMinute = (query: Shown): number | false => dueIn(query, MINUTE_MS);
/** After a failed reading the whole list is asked for again: events only bring changes at single tables. */
const afterFailure = (query: Shown): number | false => query.state.status === 'error' && dueIn(query, 45_000);

interface ListUse {
  staleTime?: number;
  refetchInterval?: typeof eachMinute;
  /** The server counts the open orders anew. */
  reconcileCounts?: boolean;
}

/** All tables, as this device knows them: with what was typed and sent here, without the orders that were closed here. */
export function useTables({ staleTime = 0, refetchInterval = afterFailure, reconcileCounts }: ListUse = {}) {
  const query = useQuery({
    ...tablesQuery(reconcileCounts),
    ...listOptions,
    staleTime,
    refetchInterval,
    placeholderData: keepPreviousData,
  });
  const known = useDineInStore(
    useShallow(({ tableOrders, writes, releasedOrders }) => ({ tableOrders, writes, releasedOrders })),
  );
  const [sameParts] = useState(() => keepSameParts<TableRow[]>());
  const open = applyTableOccupancyDisplayMerge(query.data, known);
  return { ...query, data: sameParts(mergeDineInRunningOrdersIntoTables(open, known.tableOrders)) };
}

/** For a screen that keeps the list up to date without showing it. It isn't drawn anew when the list changes. */
export const tablesInUse = {
  ...tablesQuery(),
  ...listOptions,
  staleTime: MINUTE_MS,
  refetchInterval: afterFailure,
  notifyOnChangeProps: [],
};

export const useTablesInUse = (): void => void useQuery(tablesInUse);

/** Reads the list, unless it was read less than a minute ago and events have told of every change since. */
export const prefetchPosTablesCache = (client: QueryClient): Promise<void> =>
  client.prefetchQuery({
    ...tablesQuery(),
    ...listOptions,
    staleTime: ({ state }) => (isToldSince(state.dataUpdatedAt) ? MINUTE_MS : 0),
  });

export function useUpdateTable() {
  return useMutation({
    networkMode: 'always',
    mutationFn: ({ id, data }: { id: string; data: Record<string, unknown> }) =>
      tableAPI.updateTable(id, data),
    onSuccess: () => refetchLists('tables'),
  });
}

// ----------------------------------------------------------------------------------------------------- the tables on show

const OPENING_MS = 400;
const FIRST_PAUSE_MS = 600;
const PATIENT_FAILURES = 3;

/** Whether trying again soon can help: yes while the session is being renewed, no when the user lacks the right. */
const passesSoon = (error: unknown) => isAuthHttpError(error) && getHttpStatus(error) !== 403;

/**
 * The list for a screen that shows it: never older than a minute. While the session has failed it is asked for again, less
 * and less often. `failure` is set when the user has to be told; the known rows stay beside it.
 */
export function useShownTables() {
  const client = useQueryClient();
  const tables = useTables({ staleTime: MINUTE_MS, refetchInterval: eachMinute });
  const { refetch, error, errorUpdatedAt, dataUpdatedAt } = tables;
  const [failures, setFailures] = useState<{ inARow: number; last: unknown }>({ inARow: 0, last: null });

  useEffect(() => {
    const timer = setTimeout(prefetchPosTablesCache, OPENING_MS, client);
    return () => clearTimeout(timer);
  }, [client]);

  useEffect(() => {
    if (dataUpdatedAt > 0) setFailures((known) => (known.inARow === 0 ? known : { inARow: 0, last: null }));
  }, [dataUpdatedAt]);

  useEffect(() => {
    // Kept here, because `error` is empty while the next attempt runs.
    if (errorUpdatedAt > 0 && error) setFailures(({ inARow }) => ({ inARow: inARow + 1, last: error }));
  }, [errorUpdatedAt, error]);

  const { inARow, last } = failures;
  useEffect(() => {
    if (inARow === 0 || !passesSoon(last)) return undefined;
    const timer = setTimeout(
      () => void refetch({ cancelRefetch: false }),
      Math.min(FIRST_PAUSE_MS * 2 ** (inARow - 1), MINUTE_MS),
    );
    return () => clearTimeout(timer);
  }, [inARow, last, refetch]);

  const isTold = inARow >= PATIENT_FAILURES || (inARow > 0 && !passesSoon(last));
  return { ...tables, failure: isTold ? last : null };
}

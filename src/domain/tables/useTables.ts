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

/** The last reading of each of the two lists. The cache drops one that is begun anew, but it would read on. */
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
    // A server that knows no pages sends the same one again.
    isMore = rows.length >= PAGE_SIZE && found.size > known;
  }
  const tables = [...found.values()].map(({ row, question }) => withLaterAnswer(row, question));
  void followTablesList(tables);
  return tables;
}

function readTables(data: unknown): TableRow[] {
  const list = isRecord(data) ? (data.data ?? data.tables) : data;
  return listOf(list).filter(isRecord).map(readTable);
}

const TEXTS = ['name', 'section', 'shape', 'tableShape', 'status', 'location', 'reservedTime'] as const;

/** One member of another kind would close the whole screen. */
function readTable(sent: UnknownRecord): TableRow {
  const texts = TEXTS.filter((name) => sent[name] != null).map((name) => [name, textOf(sent[name])]);
  return { ...sent, ...Object.fromEntries(texts), assignedStaff: listOf(sent.assignedStaff) };
}

/** The cache holds the server's rows. What this device knows better is laid over them each time they are shown. */
const tablesQuery = (reconcileCounts = false) => ({
  queryKey: ['tables', reconcileCounts ? 'reconcile' : 'default'],
  queryFn: () => fetchTables(reconcileCounts),
  gcTime: 2 * MINUTE_MS,
  structuralSharing: shareById,
});

const listOptions = {
  refetchOnWindowFocus: false,
  // What is known to be out of date is not shown as it is until the next interval.
  refetchOnMount: (query: { state: { isInvalidated: boolean } }) => query.state.isInvalidated,
  retry: (failures: number, error: unknown) =>
    failures < 1 || (failures < 2 && [401, 503, 504].includes(getHttpStatus(error) ?? 0)),
  retryDelay: (failures: number) => Math.min(400 * (failures + 1), 1_200),
};

type Shown = Parameters<typeof dueIn>[0];
const eachMinute = (query: Shown): number | false => dueIn(query, MINUTE_MS);
/** Events tell only what happens at single tables from now on. */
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

/** For a screen that doesn't show the list, but keeps it up to date and is never drawn anew by it. */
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

/** A session that is being renewed is soon there again. A user without the right stays without it. */
const passesSoon = (error: unknown) => isAuthHttpError(error) && getHttpStatus(error) !== 403;

/**
 * The list for a screen that shows it: it is never older than a minute, and fetched anew, less and less often, after the
 * session has failed. `failure` is there when the user is to read of it; rows that are known stay beside it.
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
    // A new attempt clears the error for a while.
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

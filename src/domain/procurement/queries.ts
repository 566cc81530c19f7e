import {
  infiniteQueryOptions,
  type QueryFunctionContext,
  useInfiniteQuery,
  useQuery,
} from '@tanstack/react-query';
import { type Pages, pageByPage } from '@/server/cache/pageByPage';
import { getQueryClient } from '@/server/cache/queryClientSingleton';
import { useFreshQuery } from '@/server/cache/useFreshQuery';
import type { PagedReply } from '@/utils/serverValues';
import { type PageParams, purchaseAPI, purchaseEntryAPI, vendorAPI } from './api';
import type { PurchaseOrder, SavedPurchaseEntry } from './types';

/* All query keys begin with "inventory": so `refreshStock` reads purchases anew too. */

const PAGE_ROWS = 20;
/** Further down, one request fetches this many pages. */
const PAGES_AT_ONCE = 10;

/**
 * Reads a list page by page as it is scrolled. A refetch reads all pages with one request: page by page, a user who has
 * scrolled through 1,000 orders would send 50 requests at each return to the list.
 */
function pageReader<Row extends { _id: string }>(
  list: (params: PageParams) => Promise<PagedReply<Row>>,
  versionOf: (row: Row) => string,
) {
  let ahead: PagedReply<Row>[] = [];
  return async ({ client, queryKey, pageParam: page }: QueryFunctionContext<readonly unknown[], number>) => {
    const isAgain = page === 1;
    const known = ahead.find((one) => one.page === page);
    if (!isAgain && known) {
      ahead = ahead.filter((one) => one !== known);
      return known;
    }
    const before = client.getQueryData<Pages<Row>>(queryKey)?.pages ?? [];
    const count = isAgain ? Math.max(1, before.length) : PAGES_AT_ONCE;
    const part = Math.ceil(page / count);
    const firstPage = (part - 1) * count + 1;
    const reply = await list({ page: part, limit: PAGE_ROWS * count });
    const { total } = reply;
    const isWhole = (one: number) =>
      Math.min(one * PAGE_ROWS, total) <= (firstPage - 1) * PAGE_ROWS + reply.items.length;
    // A server may give fewer than it was asked for: the rest comes page by page.
    if (!isAgain && !isWhole(firstPage + count - 1)) return list({ page, limit: PAGE_ROWS });
    // Keep unchanged rows by their version: comparing 1,000 orders member by member would delay typing.
    const rows = new Map(before.flatMap((one) => one.items.map((row) => [row._id, row])));
    const items = reply.items.map((row) => {
      const old = rows.get(row._id);
      return old && versionOf(old) === versionOf(row) ? old : row;
    });
    const pages = Math.max(1, Math.ceil(total / PAGE_ROWS));
    const read = Array.from({ length: count }, (_, place) => ({
      items: items.slice(place * PAGE_ROWS, (place + 1) * PAGE_ROWS),
      page: firstPage + place,
      pages,
      total,
    }));
    ahead = read.filter((one) => one.page > page && isWhole(one.page));
    return read[page - firstPage]!;
  };
}

function pagedList<Row extends { _id: string }>(
  name: string,
  list: (params: PageParams) => Promise<PagedReply<Row>>,
  /** A text that changes whenever the record does. */
  versionOf: (row: Row) => string,
) {
  return infiniteQueryOptions({
    ...pageByPage<Row>(),
    queryKey: ['inventory', name],
    queryFn: pageReader(list, versionOf),
    staleTime: 30_000,
    refetchOnMount: 'always',
  });
}

const ordersQuery = pagedList(
  'purchases',
  (params) => purchaseAPI.list(params),
  ({ updatedAt, status, vendor }) =>
    // A vendor's new number is in the order, but doesn't change its `updatedAt`.
    [updatedAt, status, vendor?.name, vendor?.phone].join(),
);
const entriesQuery = pagedList(
  'purchase-entries',
  purchaseEntryAPI.list,
  ({ createdAt, paymentStatus, paidAmount, summary }) =>
    [createdAt, paymentStatus, paidAmount, summary.paidAmount].join(),
);

/** For a `RecordList`: `data` are the orders of all pages so far, the newest first. */
export const usePurchaseOrders = () => useInfiniteQuery(ordersQuery);

/** The same for bills. */
export const usePurchaseEntries = () => useInfiniteQuery(entriesQuery);

/** Shows the record as the list has it until its own request is answered. */
function fromList<Row extends { _id: string }>(name: string, id: string) {
  const list = getQueryClient()?.getQueryState<Pages<Row>>(['inventory', name]);
  const row = list?.data?.pages.flatMap(({ items }) => items).find(({ _id }) => _id === id);
  return { initialData: row, initialDataUpdatedAt: row && list?.dataUpdatedAt };
}

export const usePurchaseOrder = (id: string) =>
  useQuery({
    queryKey: ['inventory', 'purchases', id],
    queryFn: () => purchaseAPI.get(id),
    staleTime: 15_000,
    enabled: id !== '',
    ...fromList<PurchaseOrder>('purchases', id),
  });

export const usePurchaseEntry = (id: string) =>
  useQuery({
    queryKey: ['inventory', 'purchase-entry', id],
    queryFn: () => purchaseEntryAPI.get(id),
    staleTime: 30_000,
    enabled: id !== '',
    ...fromList<SavedPurchaseEntry>('purchase-entries', id),
  });

/** By name. */
export const useVendors = () =>
  useQuery({
    queryKey: ['inventory', 'vendors'],
    queryFn: vendorAPI.list,
    staleTime: 60_000,
    refetchOnMount: 'always',
  });

export const useVendor = (id: string) =>
  useFreshQuery({ queryKey: ['inventory', 'vendors', id], queryFn: () => vendorAPI.get(id) });

/*
 * Counts, searches and sorts purchase orders that are already loaded. None of the functions
 * changes the array it is given, so they can be applied one after the other to a cached list. The
 * searched text is kept by order object, which relies on a changed order arriving as a new object.
 */
import { poDisplayAmount, poTotalAmount } from './amounts';
import { readDay } from './dates';
import { formatPoNumber, isOpenOrder, purchaseOrderShortId } from './orderLabels';
import type { PurchaseOrder } from './types';
import { vendorDisplayName } from './vendorNames';

/* How the list of purchase orders is counted, searched and sorted. */

export type PurchaseOrderFilter = 'ALL' | 'draft' | 'sent' | 'partially_received' | 'received';

export interface PurchaseOrderStats {
  total: number;
  pending: number;
  received: number;
  /** Rupees. */
  value: number;
  byStatus: Record<PurchaseOrderFilter, number>;
}

/** Cancelled orders count in `total` and `ALL` alone. */
export function purchaseOrderStats(orders: readonly PurchaseOrder[]): PurchaseOrderStats {
  // Cancelled orders have no member here, so the counts of the single statuses can add up to less
  // than `ALL`.
  const byStatus = { ALL: orders.length, draft: 0, sent: 0, partially_received: 0, received: 0 };
  let pending = 0;
  let value = 0;
  for (const order of orders) {
    const { status } = order;
    // `ALL` already holds the number of orders, so a record with that very status must not raise
    // it. An unknown status has no count of its own but still counts as pending below.
    if (status !== 'ALL' && status in byStatus) byStatus[status as PurchaseOrderFilter] += 1;
    if (isOpenOrder(order)) pending += 1;
    if (status !== 'cancelled') value += poDisplayAmount(order);
  }
  return { total: orders.length, pending, received: byStatus.received, value, byStatus };
}

/** Kept for each order: a list of 1,000 is searched at every letter that is typed. */
const searchTexts = new WeakMap<PurchaseOrder, string>();

/**
 * Joined by line breaks, so that a search can't match the end of one part together with the start
 * of the next.
 */
function searchTextOf(order: PurchaseOrder): string {
  const text =
    searchTexts.get(order) ??
    [vendorDisplayName(order.vendor), formatPoNumber(order), purchaseOrderShortId(order._id)]
      .join('\n')
      .toLowerCase();
  searchTexts.set(order, text);
  return text;
}

export function filterPurchaseOrders(
  orders: readonly PurchaseOrder[],
  filter: PurchaseOrderFilter,
  search: string,
): PurchaseOrder[] {
  // An empty search lets all orders of the filter through without making their search texts.
  const text = search.trim().toLowerCase();
  return orders.filter(
    (order) => (filter === 'ALL' || order.status === filter) && (!text || searchTextOf(order).includes(text)),
  );
}

export type PurchaseOrderSort = 'newest' | 'oldest' | 'amount_desc' | 'amount_asc' | 'supplier';

/**
 * One collator for all sorts. Its `compare` is bound to it and can be passed on by itself.
 */
const names = new Intl.Collator();

/** In milliseconds; 0 without a date. */
export const timeOf = (text: string): number => readDay(text)?.getTime() ?? 0;

/** Makes the key of each row once, not at each comparison. */
export function sortByKey<Row, Key extends number | string>(
  rows: readonly Row[],
  keyOf: (row: Row) => Key,
  compare: (one: Key, other: Key) => number,
): Row[] {
  // `map` makes a new array, so `sort` leaves `rows` as it was. Rows with equal keys keep their
  // order.
  return rows
    .map((row) => ({ row, key: keyOf(row) }))
    .sort((one, other) => compare(one.key, other.key))
    .map(({ row }) => row);
}

export const ascending = (one: number, other: number): number => one - other;
export const descending = (one: number, other: number): number => other - one;

export function sortPurchaseOrders(
  orders: readonly PurchaseOrder[],
  sort: PurchaseOrderSort,
): PurchaseOrder[] {
  // Orders without a readable date have the key 0: they come last under "newest" and first under
  // "oldest".
  const createdAt = (order: PurchaseOrder) => timeOf(order.createdAt);
  switch (sort) {
    case 'oldest':
      return sortByKey(orders, createdAt, ascending);
    case 'amount_desc':
      return sortByKey(orders, poTotalAmount, descending);
    case 'amount_asc':
      return sortByKey(orders, poTotalAmount, ascending);
    case 'supplier':
      return sortByKey(orders, ({ vendor }) => vendorDisplayName(vendor), names.compare);
    default:
      return sortByKey(orders, createdAt, descending);
  }
}

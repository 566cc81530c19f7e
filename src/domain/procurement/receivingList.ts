/*
 * Works out what the receiving hub shows for a list of purchase orders: its counts, the filtered
 * and sorted lists and up to three short lines of news. One table of tests, FILTERS, serves both
 * the counts per filter and the filtered list, so the two agree until a search or a date filter
 * narrows the list further. The news lines take their sums from the stats. What counts as today is
 * asked of dateNow.
 */
import { formatWholeRupees } from '@/utils/money';
import { poDisplayAmount, poHasQuotedPricing, poItemRemaining } from './amounts';
import { dateNow, isSameDay, isWithinWeek, readDay } from './dates';
import { formatPoNumber, isOpenOrder, lastChange, poReceivingPriority } from './orderLabels';
import { ascending, descending, sortByKey, timeOf } from './orderList';
import type { PurchaseOrder } from './types';
import { vendorDisplayName } from './vendorNames';

/* How the hub counts, filters and sorts orders for whoever receives their goods. */

/** How much is still to come: kilograms, litres and pieces in one sum. */
export const poItemsAwaitingCheck = ({ items }: PurchaseOrder): number =>
  items.reduce((sum, item) => sum + poItemRemaining(item), 0);

export type ReceivingFilter = 'ALL' | 'PENDING' | 'TODAY' | 'OVERDUE' | 'RECEIVED';
export type ReceivingDateFilter = 'ALL' | 'TODAY' | 'WEEK';
export type ReceivingSort = 'ACTION_FIRST' | 'NEWEST' | 'OLDEST' | 'VALUE_HIGH' | 'VALUE_LOW';

/**
 * Gives none, one or two dates. A date that readDay turns into null is dropped, so callers can
 * compare days without a null check.
 */
const datesOf = ({ createdAt, updatedAt }: PurchaseOrder): Date[] =>
  [createdAt, updatedAt].map(readDay).filter((date) => date !== null);

/** Created, changed or due today. */
function isOfToday(order: PurchaseOrder): boolean {
  const now = dateNow();
  return poReceivingPriority(order) === 'due_today' || datesOf(order).some((date) => isSameDay(date, now));
}

/** Cancelled orders pass "All" alone. */
const FILTERS: Record<ReceivingFilter, (order: PurchaseOrder) => boolean> = {
  ALL: () => true,
  PENDING: isOpenOrder,
  // A cancelled order that was created or changed today would pass isOfToday by its dates, so its
  // status has to rule it out first.
  TODAY: (order) => order.status !== 'cancelled' && isOfToday(order),
  OVERDUE: (order) => poReceivingPriority(order) === 'overdue',
  RECEIVED: ({ status }) => status === 'received',
};

export interface ReceivingStats {
  pending: number;
  receivedToday: number;
  /** Rupees. */
  incomingValue: number;
  awaitingItems: number;
  filterCounts: Record<ReceivingFilter, number>;
}

export function receivingStats(orders: readonly PurchaseOrder[]): ReceivingStats {
  const open = orders.filter(isOpenOrder);
  const now = dateNow();
  const countOf = (filter: ReceivingFilter) => orders.filter(FILTERS[filter]).length;
  const cameToday = orders.filter((order) => {
    // Gives false, null or a date, and the next line drops the first two. The last change stands
    // for the day of arrival.
    const date = order.status === 'received' && readDay(lastChange(order));
    return date && isSameDay(date, now);
  });
  // The incoming value sums open orders with quoted prices, while the awaited quantity sums the
  // open orders with or without prices.
  return {
    pending: open.length,
    receivedToday: cameToday.length,
    incomingValue: open.filter(poHasQuotedPricing).reduce((sum, order) => sum + poDisplayAmount(order), 0),
    awaitingItems: open.reduce((sum, order) => sum + poItemsAwaitingCheck(order), 0),
    filterCounts: {
      ALL: orders.length,
      PENDING: open.length,
      TODAY: countOf('TODAY'),
      OVERDUE: countOf('OVERDUE'),
      RECEIVED: countOf('RECEIVED'),
    },
  };
}

export function filterReceivingOrders(
  orders: readonly PurchaseOrder[],
  filter: ReceivingFilter,
  search: string,
  dateFilter: ReceivingDateFilter = 'ALL',
): PurchaseOrder[] {
  // A blank search becomes an empty string, which is falsy and switches off the text test below.
  const text = search.trim().toLowerCase();
  const now = dateNow();
  const fitsDate = {
    ALL: () => true,
    TODAY: isOfToday,
    WEEK: (order: PurchaseOrder) => datesOf(order).some((date) => isWithinWeek(date, now)),
  }[dateFilter];
  return orders.filter(
    (order) =>
      FILTERS[filter](order) &&
      fitsDate(order) &&
      (!text ||
        [vendorDisplayName(order.vendor), formatPoNumber(order)].some((name) =>
          name.toLowerCase().includes(text),
        )),
  );
}

/** The lower, the sooner somebody has to do something. */
function actionScore(order: PurchaseOrder): number {
  // Orders that are no longer open leave here with 3, so the later tests see open ones alone: 0
  // for overdue, 2 for a remaining draft, 1 for the rest.
  if (!isOpenOrder(order)) return 3;
  if (poReceivingPriority(order) === 'overdue') return 0;
  return order.status === 'draft' ? 2 : 1;
}

export function sortReceivingOrders(orders: readonly PurchaseOrder[], sort: ReceivingSort): PurchaseOrder[] {
  const changedAt = (order: PurchaseOrder) => timeOf(lastChange(order));
  switch (sort) {
    case 'OLDEST':
      return sortByKey(orders, changedAt, ascending);
    case 'VALUE_HIGH':
      return sortByKey(orders, poDisplayAmount, descending);
    case 'VALUE_LOW':
      return sortByKey(orders, poDisplayAmount, ascending);
    case 'ACTION_FIRST':
      // Sorted twice: first newest to oldest, then by score. Within one score the newest stay on
      // top as long as sortByKey leaves equal keys in the order it found them.
      return sortByKey(sortByKey(orders, changedAt, descending), actionScore, ascending);
    default:
      return sortByKey(orders, changedAt, descending);
  }
}

/** `reorders`: how many ingredients `buildPurchaseOrderSuggestions` names. */
export function buildReceivingInsightLines(orders: readonly PurchaseOrder[], reorders: number): string[] {
  const { pending, incomingValue } = receivingStats(orders);
  const due = orders.filter((order) => poReceivingPriority(order) === 'due_today').length;
  const lines = [
    pending > 0 && (pending === 1 ? '1 PO pending' : `${pending} POs pending`),
    reorders > 0 && (reorders === 1 ? '1 reorder needed' : `${reorders} reorders needed`),
    due > 0 && (due === 1 ? 'Delivery today' : `${due} deliveries today`),
    incomingValue > 0 && `${formatWholeRupees(incomingValue)} incoming`,
  ];
  // Conditions that don't hold have left false in the list. With four lines left, the incoming
  // value is the one cut off, so the order of the lines is their rank.
  return lines.filter((line) => line !== false).slice(0, 3);
}

/*
 * Decides how orders, suppliers and bills are worded, coloured, counted, filtered and sorted on
 * the receiving side. Much of it rests on poReceivingPriority, which turns an order's status and
 * age into one of six priorities; the delivery wording, the filters for today and overdue, the
 * action sort and the news lines build on that. The stats and the list filter share the table
 * FILTERS, so their counts match. Functions that return colours take them from the theme passed
 * in. Nothing is kept between calls, but several results depend on the device's clock at the
 * moment of the call.
 */
import type { ThemeColors } from '@/theme';
import { addDaysYmd, localYmd } from '@/utils/calendar';
import { firstLetters } from '@/utils/firstLetters';
import { formatWholeRupees } from '@/utils/money';
import {
  formatInr,
  poDisplayAmount,
  poHasQuotedPricing,
  poItemRemaining,
  poReceivedAmount,
  purchaseEntryGrandTotal,
} from './amounts';
import { formatPoDateShort, readDay } from './dates';
import { ascending, descending, faint, formatPoNumber, isOpenOrder, sortByKey, timeOf } from './orderLabels';
import type { PurchaseOrder, SavedPurchaseEntry } from './types';
import { vendorDisplayName } from './vendorNames';

/* What the receiving side says of orders and bills, and the rules of its lists. */

/** What an order comes to, in words where there is no amount. */
export function purchaseValueDisplay(
  amount: number,
  order: PurchaseOrder,
): { amount: string; label: string } {
  // The dash appears where nothing has been received at a value and no price is quoted. In other
  // cases an amount is shown, even if it is ₹ with a zero.
  const { status } = order;
  const hasCome = poReceivedAmount(order) > 0;
  if (!hasCome && !poHasQuotedPricing(order)) {
    const label = status === 'received' ? 'Received without quoted value' : 'Price not set';
    return { amount: '—', label };
  }
  // NaN, infinite and negative amounts become 0 and so fall to the wording by status below.
  const value = Number.isFinite(amount) ? Math.max(0, amount) : 0;
  const labels: Record<string, string> = {
    received: 'Fully received',
    partially_received: 'Partial receipt',
  };
  // With an amount above 0 the label depends on whether goods have come; at 0 it depends on the
  // status. A sent order at 0 reads "Awaiting invoice".
  const label =
    value > 0 ? (hasCome ? 'Bill value' : 'Purchase value') : (labels[status] ?? 'Awaiting invoice');
  return { amount: `₹${formatInr(value)}`, label };
}

export type ReceivingPriority = 'completed' | 'cancelled' | 'partial' | 'overdue' | 'due_today' | 'new';

const TWO_DAYS_MS = 2 * 86_400_000;

/**
 * Compares calendar days in local time, not a span of 24 hours: 23:59 and 00:01 are two minutes
 * apart and yet different days.
 */
export const isSameDay = (date: Date, reference: Date): boolean => localYmd(date) === localYmd(reference);

/** Today and the six days before it; later dates pass too. */
export const isWithinWeek = (date: Date, reference: Date): boolean =>
  localYmd(date) >= addDaysYmd(localYmd(reference), -6);

/**
 * The three settled statuses return before any date is looked at, so a received, cancelled or
 * partly received order is never overdue, however old it is.
 */
export function poReceivingPriority({ status, createdAt }: PurchaseOrder): ReceivingPriority {
  if (status === 'received') return 'completed';
  if (status === 'cancelled') return 'cancelled';
  if (status === 'partially_received') return 'partial';
  const now = new Date();
  // An order without a creation date counts as made now, which makes it due today. A date that
  // readDay can't read gives null instead: a draft is then "new", and other orders are due today.
  const created = createdAt ? readDay(createdAt) : now;
  // A status not named in this function is treated like "sent". The limit is strict: 47 hours give
  // "due_today", 49 give "overdue", and exactly 48 are still due today.
  if (status !== 'draft') {
    return created && now.getTime() - created.getTime() > TWO_DAYS_MS ? 'overdue' : 'due_today';
  }
  return created && isSameDay(created, now) ? 'due_today' : 'new';
}

/**
 * An unknown status gets the look of a draft.
 */
export function receivingStatusMeta({ status }: PurchaseOrder, colors: ThemeColors) {
  switch (status) {
    case 'received':
      return { label: 'Received', dot: colors.success, bg: colors.successBg, fg: colors.success };
    case 'partially_received':
      return { label: 'In progress', dot: colors.info, bg: colors.infoBg, fg: colors.info };
    case 'sent':
      return { label: 'Awaiting receipt', dot: colors.warning, bg: colors.warningBg, fg: colors.warning };
    case 'cancelled':
      return { label: 'Cancelled', dot: colors.error, bg: colors.errorBg, fg: colors.error };
    default:
      return { label: 'Draft', dot: colors.textHint, bg: colors.surfaceMuted, fg: colors.textSecondary };
  }
}

/**
 * Uses || rather than ??, so an empty updatedAt also falls back to createdAt.
 */
const lastChange = ({ updatedAt, createdAt }: PurchaseOrder) => updatedAt || createdAt;

export function poDeliveryExpectation(order: PurchaseOrder): string {
  const priority = poReceivingPriority(order);
  // Returning early takes "completed" out of the type, so the table below needs words for just the
  // other five, and a newly added priority without words fails the type check.
  if (priority === 'completed') return `Completed ${formatPoDateShort(lastChange(order))}`;
  const words = {
    cancelled: 'Cancelled',
    overdue: 'Overdue',
    due_today: 'Expected today',
    partial: 'Receiving in progress',
    new: 'Scheduled',
  };
  return words[priority];
}

/** A quantity, whatever the units: how much is still to come. */
export const poItemsAwaitingCheck = ({ items }: PurchaseOrder): number =>
  items.reduce((sum, item) => sum + poItemRemaining(item), 0);

// --------------------------------------------------------------------------------------------------- the list's rules

export type ReceivingFilter = 'ALL' | 'PENDING' | 'TODAY' | 'OVERDUE' | 'RECEIVED';
export type ReceivingDateFilter = 'ALL' | 'TODAY' | 'WEEK';
export type ReceivingSort = 'ACTION_FIRST' | 'NEWEST' | 'OLDEST' | 'VALUE_HIGH' | 'VALUE_LOW';

const datesOf = ({ createdAt, updatedAt }: PurchaseOrder): Date[] =>
  [createdAt, updatedAt].map(readDay).filter((date) => date !== null);

/** Created, changed or due today. */
function isOfToday(order: PurchaseOrder): boolean {
  const now = new Date();
  return poReceivingPriority(order) === 'due_today' || datesOf(order).some((date) => isSameDay(date, now));
}

/** Cancelled orders pass "All" alone. */
const FILTERS: Record<ReceivingFilter, (order: PurchaseOrder) => boolean> = {
  ALL: () => true,
  PENDING: isOpenOrder,
  // Without the status test, an order cancelled today would show up here because its change date
  // is today.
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
  /**
   * Counted over the orders handed in, before any search text or date filter.
   */
  filterCounts: Record<ReceivingFilter, number>;
}

export function receivingStats(orders: readonly PurchaseOrder[]): ReceivingStats {
  const open = orders.filter(isOpenOrder);
  const now = new Date();
  const countOf = (filter: ReceivingFilter) => orders.filter(FILTERS[filter]).length;
  const cameToday = orders.filter((order) => {
    // The status test comes first, so dates are read for received orders alone. An edit on a later
    // day moves the order to that day's count.
    const date = order.status === 'received' && readDay(lastChange(order));
    return date && isSameDay(date, now);
  });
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
  const text = search.trim().toLowerCase();
  const now = new Date();
  const fitsDate = {
    ALL: () => true,
    TODAY: isOfToday,
    // One date in range is enough, so an old order that was changed this week passes.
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

/** What somebody has to do comes first. */
function actionScore(order: PurchaseOrder): number {
  // Scores run from 0 for overdue through 1 for other open orders and 2 for drafts to 3 for orders
  // that are no longer open.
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
      // The date sort has to come first. The score sort then groups the orders, and newest first
      // survives inside a group if sortByKey is stable.
      return sortByKey(sortByKey(orders, changedAt, descending), actionScore, ascending);
    // "NEWEST" has no case of its own and ends up here.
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
  // If four lines apply, the incoming amount is dropped because it stands last.
  return lines.filter((line) => line !== false).slice(0, 3);
}

// ------------------------------------------------------------------------------------------------- suppliers and bills

export function vendorAvatarTheme(name: string, colors: ThemeColors) {
  const { primarySubtle, primary, primaryTintBorder, infoBg, info } = colors;
  const looks = [
    { bg: primarySubtle, fg: primary, border: primaryTintBorder },
    { bg: infoBg, fg: info, border: faint(info) },
    { bg: colors.successBg, fg: colors.success, border: faint(colors.success) },
    { bg: colors.warningBg, fg: colors.warning, border: faint(colors.warning) },
  ];
  let place = 0;
  // Weighting each character by its position makes the order of letters count. "AB" gives 65 % 4 =
  // 1, then (1 + 66 × 2) % 4 = 1, the second look; "BA" ends at 0, the first. The same name gets
  // the same look each time, and an empty name gets the first.
  for (let i = 0; i < name.length; i++) place = (place + name.charCodeAt(i) * (i + 1)) % looks.length;
  // The remainder lies between 0 and 3, so there is a look at that place. Adding looks changes the
  // colours of existing names.
  return looks[place]!;
}

/** "FF" for "Fresh Farms Ltd", "ME" for "metro". */
export function vendorInitials(name: string): string {
  const [first = '', second] = name.trim().split(/\s+/);
  // Words after the second are ignored. One word gives up to two letters, and a blank name gives
  // none, which leads to "VN" below.
  const letters = second ? firstLetters(first, 1) + firstLetters(second, 1) : firstLetters(first, 2);
  return letters.toUpperCase() || 'VN';
}

export const billGrandTotal = purchaseEntryGrandTotal;

/**
 * Case doesn't matter, and a status that is neither paid nor partial reads as unpaid.
 */
export function billPaymentTheme(paymentStatus: string, colors: ThemeColors) {
  switch (paymentStatus.toLowerCase()) {
    case 'paid':
      return { bg: colors.successBg, fg: colors.success, label: 'Paid' };
    case 'partial':
      return { bg: colors.warningBg, fg: colors.warning, label: 'Partial' };
    default:
      return { bg: colors.errorBg, fg: colors.error, label: 'Unpaid' };
  }
}

/** "INV-FF-2031", or "INV-2026-3F9A" without a number of the vendor's. */
export function formatBillNumber({ _id, invoiceNumber, invoiceDate, createdAt }: SavedPurchaseEntry): string {
  if (invoiceNumber) return `INV-${invoiceNumber}`;
  // The vendor's date decides the year, then the date of entry, and the current year if neither
  // can be read.
  const year = (readDay(invoiceDate) ?? readDay(createdAt) ?? new Date()).getFullYear();
  return `INV-${year}-${_id.slice(-4).toUpperCase()}`;
}

export function filterPurchaseBills(
  bills: readonly SavedPurchaseEntry[],
  search: string,
): readonly SavedPurchaseEntry[] {
  const text = search.trim().toLowerCase();
  // A blank search hands back the very array it was given, not a copy, which is why the result is
  // readonly.
  if (!text) return bills;
  // The default covers an undefined invoice number, which would otherwise fail at toLowerCase.
  return bills.filter(({ supplierName, invoiceNumber = '' }) =>
    [supplierName, invoiceNumber].some((name) => name.toLowerCase().includes(text)),
  );
}

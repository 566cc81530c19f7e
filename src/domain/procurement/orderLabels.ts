import type { ThemeColors } from '@/theme';
import { poDisplayAmount, poTotalAmount } from './amounts';
import { formatPoDate, readDay } from './dates';
import type { PurchaseOrder } from './types';
import { purchaseOrderShortId, vendorDisplayName } from './vendorNames';

/* What every screen says of an order, and the rules of the list of orders. */

interface StatusWords {
  label: string;
  payment: string;
  delivery: string;
}

const DRAFT: StatusWords = { label: 'Draft', payment: 'Not billed', delivery: 'Not scheduled' };

const STATUSES: Record<string, StatusWords> = {
  draft: DRAFT,
  sent: { label: 'Sent', payment: 'Unpaid', delivery: 'Expected soon' },
  partially_received: { label: 'Partial', payment: 'Partial', delivery: 'In transit' },
  received: { label: 'Received', payment: 'Bill pending', delivery: 'Delivered' },
  // Nothing is owed for it.
  cancelled: { label: 'Cancelled', payment: 'Not billed', delivery: 'Not scheduled' },
};

const wordsOf = (status: string): StatusWords => STATUSES[status] ?? DRAFT;

export const poStatusLabel = (status: string): string => wordsOf(status).label;
export const poPaymentLabel = (status: string): string => wordsOf(status).payment;

/** A role's colour for borders. */
export const faint = (color: string): string => `${color}33`;

export function poStatusTheme(status: string, colors: ThemeColors) {
  const { surfaceMuted, textSecondary, border, infoBg, info, primaryTintBorder } = colors;
  const role = (bg: string, fg: string) => ({ bg, fg, border: faint(fg) });
  const looks: Record<string, { bg: string; fg: string; border: string }> = {
    sent: { bg: infoBg, fg: info, border: primaryTintBorder },
    partially_received: role(colors.warningBg, colors.warning),
    received: role(colors.successBg, colors.success),
    cancelled: role(colors.errorBg, colors.error),
  };
  const look = looks[status] ?? { bg: surfaceMuted, fg: textSecondary, border };
  return { ...look, label: poStatusLabel(status) };
}

export function poExpectedDeliveryLabel({ status, updatedAt, createdAt }: PurchaseOrder): string {
  const date = status === 'received' && (updatedAt || createdAt);
  return [wordsOf(status).delivery, date && formatPoDate(date)].filter(Boolean).join(' ');
}

/** Whether goods may still come. */
export const isOpenOrder = ({ status }: PurchaseOrder): boolean =>
  status !== 'received' && status !== 'cancelled';

/** "PO-2026-2C7E". */
export function formatPoNumber({ _id, createdAt }: Pick<PurchaseOrder, '_id' | 'createdAt'>): string {
  const year = (readDay(createdAt) ?? new Date()).getFullYear();
  return `PO-${year}-${purchaseOrderShortId(_id).slice(-4)}`;
}

/** A line counts as soon as something of it has come. */
export function poItemReceiveProgress({ items }: PurchaseOrder) {
  const receivedItems = items.filter(({ receivedQuantity }) => receivedQuantity > 0).length;
  return { receivedItems, totalItems: items.length, ratio: receivedItems / Math.max(1, items.length) };
}

// ---------------------------------------------------------------------------------------------------- the list's rules

export type PurchaseOrderFilter = 'ALL' | 'draft' | 'sent' | 'partially_received' | 'received';

export interface PurchaseOrderStats {
  total: number;
  pending: number;
  received: number;
  /** Rupees. */
  value: number;
  byStatus: Record<PurchaseOrderFilter, number>;
}

/** Cancelled orders count among all of them, and nowhere else. */
export function purchaseOrderStats(orders: readonly PurchaseOrder[]): PurchaseOrderStats {
  const byStatus = { ALL: orders.length, draft: 0, sent: 0, partially_received: 0, received: 0 };
  let pending = 0;
  let value = 0;
  for (const order of orders) {
    const { status } = order;
    if (status !== 'ALL' && status in byStatus) byStatus[status as PurchaseOrderFilter] += 1;
    if (isOpenOrder(order)) pending += 1;
    if (status !== 'cancelled') value += poDisplayAmount(order);
  }
  return { total: orders.length, pending, received: byStatus.received, value, byStatus };
}

/** Made once for each record: a list of 1,000 is searched at every letter. */
const searchTexts = new WeakMap<PurchaseOrder, string>();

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
  const text = search.trim().toLowerCase();
  return orders.filter(
    (order) => (filter === 'ALL' || order.status === filter) && (!text || searchTextOf(order).includes(text)),
  );
}

export type PurchaseOrderSort = 'newest' | 'oldest' | 'amount_desc' | 'amount_asc' | 'supplier';

const names = new Intl.Collator();

/** In milliseconds; 0 without a date. */
export const timeOf = (text: string): number => readDay(text)?.getTime() ?? 0;

/** The records by their keys, each key made once; equal ones stay as they are. */
export function sortByKey<Row, Key extends number | string>(
  rows: readonly Row[],
  keyOf: (row: Row) => Key,
  compare: (one: Key, other: Key) => number,
): Row[] {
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

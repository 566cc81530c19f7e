import type { PosOrder, PosOrderItem } from '@/domain/orders/types';
import { serverNow } from '@/server/session/serverClock';
import { digitsOf } from '@/utils/phoneNumbers';
import { isRecord, listOf, textOf } from '@/utils/serverValues';
import { createdAtMs } from './fields';

const HOUR_MS = 3_600_000;

/** Part of a phone number, however it is written. Fewer digits are an order's number: they are in most phone numbers. */
const PHONE_PART = /^\+?(\d[\s-]*){4,}$/;

/** Cards show "#A005"; the number itself has no "#". */
export const searchTextOf = (typed: string): string => typed.trim().replace(/^#\s*/, '');

/**
 * Looks for the text in the order's numbers, table, customer, phone and dishes. Cards show a guest's token, but the kitchen
 * calls out the order's own number. A blank text matches everything.
 */
export function orderMatchesSearch(order: PosOrder, search: string): boolean {
  const query = searchTextOf(search).toLowerCase();
  if (!query) return true;
  const has = (text: unknown) =>
    String(text ?? '')
      .toLowerCase()
      .includes(query);
  return (
    has(order.tokenNumber) ||
    has(order.orderNumber) ||
    (isRecord(order.table) && has(order.table.tableNumber)) ||
    has(order.customerName) ||
    (PHONE_PART.test(query) && digitsOf(textOf(order.customerPhone)).includes(digitsOf(query))) ||
    listOf<PosOrderItem>(order.items).some((line) =>
      has((isRecord(line.menuItem) && line.menuItem.name) || line.name),
    )
  );
}

/** A sorted copy: "oldest", "amount-desc", or the newest first. */
export function sortOrders(orders: readonly PosOrder[], sortKey = 'newest'): PosOrder[] {
  const rankOf = (order: PosOrder) => {
    if (sortKey === 'amount-desc') return -(Number(order.totalAmount) || 0);
    return sortKey === 'oldest' ? createdAtMs(order) : -createdAtMs(order);
  };
  // Dates are read once an order and not once a comparison.
  return orders
    .map((order) => ({ order, rank: rankOf(order) }))
    .sort((a, b) => a.rank - b.rank)
    .map(({ order }) => order);
}

/** Whether the order was made in the last hours, one at least. An order without a readable time always passes. */
export function orderWithinHoursAgo(order: PosOrder, hours: number, nowMs = serverNow()): boolean {
  const createdMs = Date.parse(String(order.createdAt));
  return Number.isNaN(createdMs) || createdMs >= nowMs - Math.max(1, hours) * HOUR_MS;
}

/*
 * Joins customers to their sold orders by phone number and derives the figures from that join on
 * the spot. `withOrders` builds the joined records; the sorting, the segment tests and the
 * dashboard counts read those records instead of raw orders. The order of `orders` matters here,
 * because the last visit is simply the first entry. The clock comes in as `nowMs`, so one pass
 * judges all customers against the same moment.
 */
import { round2 } from '@/utils/money';
import { phoneDigits } from '../accounts/people';
import { newestFirst } from '../core/store';
import { isSameText } from '../core/texts';
import { compareTimes, dayMs, localDate } from '../core/time';
import { isSold } from '../orders/rules';
import type { Order } from '../orders/types';
import type { Customer } from './types';

/** A customer with what his orders tell. */
export interface Known {
  customer: Customer;
  /** Paid and not cancelled, newest first. */
  orders: Order[];
  totalSpent: number;
  lastVisitAt: string | null;
  firstSeenAt: string;
}

export function withOrders(customers: Customer[], orders: Order[]): Known[] {
  const byPhone = new Map<string, Order[]>();
  // Sorting before the grouping is enough: pushing keeps the order, so each customer's list is
  // newest first too.
  for (const order of newestFirst(orders)) {
    if (!isSold(order) || !order.customerPhone) continue;
    // The key is the bare digits, so a number typed with spaces still meets `customer.phone`,
    // which must be stored in that form.
    const phone = phoneDigits(order.customerPhone);
    const known = byPhone.get(phone);
    if (known) known.push(order);
    else byPhone.set(phone, [order]);
  }
  return customers.map((customer) => {
    const own = byPhone.get(customer.phone) ?? [];
    // An order can be older than the customer's record, so the earliest of all times wins. Sorting
    // as text works while the times share one ISO format.
    const [firstSeenAt = ''] = [customer.createdAt, ...own.map((order) => order.createdAt)].sort();
    return {
      customer,
      orders: own,
      totalSpent: round2(own.reduce((sum, order) => sum + order.totalAmount, 0)),
      lastVisitAt: own[0]?.createdAt ?? null,
      firstSeenAt,
    };
  });
}

/** By the last visit, newest first; whoever has never been here comes last. */
export const byLastVisit = (known: Known[]): Known[] =>
  known.toSorted((a, b) => compareTimes(b.lastVisitAt ?? '', a.lastVisitAt ?? ''));

const isRepeat = ({ orders }: Known) => orders.length >= 2;
const isVip = ({ customer }: Known) =>
  customer.customerType === 'vip' || customer.tags.some((tag) => isSameText(tag, 'vip'));

type Test = (known: Known, nowMs: number) => boolean;

const agoMs = (at: string, nowMs: number) => nowMs - Date.parse(at);

export const segments = {
  // Today is a calendar day: a visit at 23:50 drops out at midnight, though it stays in `recent`,
  // which counts back 7 times 24 hours.
  today: ({ lastVisitAt }, nowMs) => lastVisitAt !== null && localDate(lastVisitAt) === localDate(nowMs),
  recent: ({ lastVisitAt }, nowMs) => lastVisitAt !== null && agoMs(lastVisitAt, nowMs) <= 7 * dayMs,
  new30: ({ firstSeenAt }, nowMs) => agoMs(firstSeenAt, nowMs) <= 30 * dayMs,
  repeat: isRepeat,
  vip: isVip,
  // Exactly 90 days is not yet inactive, and a customer without any visit is not counted here.
  inactive90: ({ lastVisitAt }, nowMs) => lastVisitAt !== null && agoMs(lastVisitAt, nowMs) > 90 * dayMs,
  highSpend: ({ totalSpent }) => totalSpent >= 10_000,
} satisfies Record<string, Test>;

export function customerStats(known: Known[], nowMs: number) {
  const countOf = (test: Test) => known.filter((one) => test(one, nowMs)).length;
  const ofRepeat = known.filter(isRepeat).reduce((sum, { totalSpent }) => sum + totalSpent, 0);
  return {
    totalCustomers: known.length,
    newCustomers: countOf(segments.new30),
    repeatCustomers: countOf(isRepeat),
    revenueFromRepeatCustomers: round2(ofRepeat),
    inactive90: countOf(segments.inactive90),
    vipCount: countOf(isVip),
  };
}

/** The names of up to 5 dishes that were ordered most. */
export function favoriteItems(orders: Order[]): string[] {
  const counts = new Map<string, number>();
  for (const { snapshotName, quantity } of orders.flatMap(({ items }) => items)) {
    // Portions count, not order lines: 2 and 3 of one name make 5. Names with equal counts keep
    // the order in which they first appeared, as the sort is stable.
    counts.set(snapshotName, (counts.get(snapshotName) ?? 0) + quantity);
  }
  return [...counts]
    .sort(([, a], [, b]) => b - a)
    .slice(0, 5)
    .map(([name]) => name);
}

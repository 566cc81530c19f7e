import { queryOptions, useQuery } from '@tanstack/react-query';
import { orderAPI } from '@/domain/orders/api';
import { EVERY_ORDER } from '@/domain/orders/ordersTab';
import { readPages } from '@/domain/orders/pages';
import { readOrderList } from '@/domain/orders/replies';
import { isPreOrder, statusOf } from '@/domain/orders/rules/fields';
import { WEEK_HOURS } from '@/domain/orders/rules/listedHours';
import { isOrderPaidOnServer } from '@/domain/orders/rules/payment';
import type { PosOrder } from '@/domain/orders/types';
import { localYmd } from '@/utils/calendar';
import { shareById } from '@/utils/shareById';
import { formatDate, parseTimestamp } from '@/utils/timeFormatter';

/* The pre-orders that the server has. */

const HOUR_MS = 3_600_000;

/** All of them: one that is due in an hour may have been ordered before two hundred others. */
async function fetchPreOrders(): Promise<PosOrder[]> {
  const orders: PosOrder[] = [];
  const fetchPage = async (page: number) => {
    // Not the kitchen's view: staff also need the guest, the time and the money.
    const params = { ...EVERY_ORDER, view: undefined, source: 'preorder', hoursAgo: WEEK_HOURS, page };
    const { data } = await orderAPI.getOrdersList(params);
    return readOrderList(data);
  };
  await readPages(fetchPage, (rows) => orders.push(...rows) > 0);
  return orders.filter(isPreOrder);
}

export const preOrdersQuery = queryOptions({
  queryKey: ['orders', 'preorders', WEEK_HOURS],
  queryFn: fetchPreOrders,
  staleTime: 30_000,
  // Events keep it up to date, for the next start without internet, also if nobody opens it.
  gcTime: Number.POSITIVE_INFINITY,
  structuralSharing: shareById,
});

export const usePreordersList = () => useQuery(preOrdersQuery);

const preOrderStatusOf = ({ preOrderStatus }: PosOrder) => String(preOrderStatus ?? '').toUpperCase();

/** Nothing is left to do for it. */
export const isPreorderClosed = (order: PosOrder): boolean =>
  ['COMPLETED', 'CANCELLED', 'NO_SHOW'].includes(preOrderStatusOf(order)) ||
  (statusOf(order) === 'completed' && isOrderPaidOnServer(order));

export const isPreorderDelivery = ({ preOrderFulfillmentType }: PosOrder): boolean =>
  String(preOrderFulfillmentType ?? '').toLowerCase() === 'delivery';

/** Some rows have only the name under which the time was ordered. */
const dueTimeOf = ({ scheduledAt, scheduledAtIso }: PosOrder) =>
  parseTimestamp(scheduledAt ?? scheduledAtIso);

/** Still to come, or due for less than an hour. */
export function isPreorderUpcoming(order: PosOrder, now: Date | number = Date.now()): boolean {
  if (isPreorderClosed(order) || statusOf(order) === 'cancelled') return false;
  const due = dueTimeOf(order);
  return !due || due.getTime() >= Number(now) - HOUR_MS;
}

export const isPreorderToday = (order: PosOrder, date: Date | number = Date.now()): boolean =>
  dayOf(order) === localYmd(new Date(date));

/** The soonest first, those without a time before them. */
export function sortPreordersBySchedule(orders: readonly PosOrder[]): PosOrder[] {
  const dueMs = (order: PosOrder) => dueTimeOf(order)?.getTime() ?? 0;
  const createdMs = ({ createdAt }: PosOrder) => parseTimestamp(createdAt)?.getTime() ?? 0;
  return [...orders].sort((a, b) => dueMs(a) - dueMs(b) || createdMs(b) - createdMs(a));
}

/** The day for which it was made; '' for none. */
function dayOf(order: PosOrder): string {
  const due = dueTimeOf(order);
  return due ? localYmd(due) : '';
}

export interface PreOrderDay {
  /** Empty where no heading is needed: what has no time comes first. */
  title: string;
  orders: PosOrder[];
}

/** Sorted pre-orders, by the day for which they were made. */
export function groupPreordersByDay(sorted: readonly PosOrder[], now = new Date()): PreOrderDay[] {
  const days = new Map<string, PosOrder[]>();
  for (const order of sorted) days.set(dayOf(order), [...(days.get(dayOf(order)) ?? []), order]);
  return [...days].map(([key, orders]) => ({ title: titleOf(key, now), orders }));
}

function titleOf(dayKey: string, now: Date): string {
  if (!dayKey) return '';
  if (dayKey === localYmd(now)) return 'Today';
  const tomorrow = new Date(now.getFullYear(), now.getMonth(), now.getDate() + 1);
  if (dayKey === localYmd(tomorrow)) return 'Tomorrow';
  const noon = new Date(`${dayKey}T12:00:00`);
  return formatDate(noon, 'en-IN', { weekday: 'long', day: 'numeric', month: 'short' });
}

/*
 * Shapes a customer already joined with his orders into what clients receive: a short row for
 * lists and a full view for his own page. Totals and the last visit are taken over from the join,
 * while averages, the highest bill and the timeline are worked out here. Since the join holds only
 * sold orders, cancelled ones appear in none of these.
 */
import { round2 } from '@/utils/money';
import { compareTimes, dayMs, localDate } from '../core/time';
import { favoriteItems, type Known } from './figures';
import type { TimelineEntry } from './types';

export const customerRow = ({ customer, orders, totalSpent }: Known) => ({
  id: customer._id,
  _id: customer._id,
  name: customer.name,
  phone: customer.phone,
  totalOrders: orders.length,
  totalSpent,
  customerType: customer.customerType,
  primarySource: customer.primarySource,
});

function timelineOf({ customer, orders }: Known): TimelineEntry[] {
  const { _id, createdAt, notes, tagLog } = customer;
  // A fresh array, so the sort below does not disturb the stored notes and tag log.
  const entries: TimelineEntry[] = [
    { id: _id, title: 'Customer added', type: 'created', createdAt },
    ...tagLog,
    ...notes.map((note) => ({
      id: note._id,
      title: note.text,
      type: 'note' as const,
      createdAt: note.createdAt,
    })),
    ...orders.map((order) => ({
      id: order._id,
      title: `Order ${order.orderNumber}`,
      type: 'order' as const,
      createdAt: order.createdAt,
    })),
  ];
  return entries.sort((a, b) => compareTimes(b.createdAt, a.createdAt));
}

/** Whole days between two moments, as the calendar counts them. */
const daysBetween = (fromMs: number, toMs: number): number =>
  Math.round((Date.parse(localDate(toMs)) - Date.parse(localDate(fromMs))) / dayMs);

/** The customer as his own page shows him. */
export function customerView(known: Known, nowMs: number) {
  const { customer, orders, totalSpent, lastVisitAt } = known;
  // These members stay out of the reply. The tag log and the creation time still reach the client
  // as timeline entries.
  const { restaurantId, createdAt, updatedAt, tagLog, ...members } = customer;
  // Without orders the average and the highest bill are 0, and `daysSinceLastVisit` is missing
  // altogether, as spreading null adds nothing. Bills of 100 and 250.5 give an average of 175.25.
  // Days follow the calendar: a visit at 23:50 is one day ago at 00:10.
  return {
    id: customer._id,
    ...members,
    lifetimeValue: totalSpent,
    totalSpent,
    totalOrders: orders.length,
    visitCount: orders.length,
    avgOrderValue: orders.length > 0 ? round2(totalSpent / orders.length) : 0,
    highestBill: Math.max(0, ...orders.map((order) => order.totalAmount)),
    lastVisitAt,
    lastOrderDate: lastVisitAt,
    ...(lastVisitAt && { daysSinceLastVisit: daysBetween(Date.parse(lastVisitAt), nowMs) }),
    favoriteItems: favoriteItems(orders),
    timeline: timelineOf(known),
    orders: orders.map((order) => ({
      id: order._id,
      orderNumber: order.orderNumber,
      date: order.createdAt,
      orderType: order.orderType,
      tableNumber: order.table?.tableNumber ?? null,
      paymentMethod: order.paymentMethod,
      amount: order.totalAmount,
    })),
  };
}

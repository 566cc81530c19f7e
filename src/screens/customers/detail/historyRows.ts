/*
 * Flattens a customer's events and orders into one array of rows, so that a single list can show
 * headings, entries and empty notices. The tab decides which sections go in, with the timeline
 * before the orders.
 */
import type { CrmEvent, CrmOrder } from '@/domain/customers/types';
import type { DetailTab } from './CustomerDetailScreen';

/** A row of a customer's history. There can be thousands: guests who give no number are all booked under the same one. */
export type HistoryEntry = { key: string } & (
  | { kind: 'heading'; text: string }
  | { kind: 'nothing'; text: string }
  | { kind: 'event'; event: CrmEvent }
  | { kind: 'order'; order: CrmOrder }
);

/**
 * Entries keep the order in which they are passed in. A tab that matches neither condition gives
 * an empty array.
 */
export function historyRows(
  tab: DetailTab,
  timeline: readonly CrmEvent[],
  orders: readonly CrmOrder[],
): HistoryEntry[] {
  const rows: HistoryEntry[] = [];
  if (tab === 'overview' || tab === 'timeline') {
    rows.push({ key: 'timeline', kind: 'heading', text: 'Timeline' });
    if (timeline.length === 0)
      rows.push({ key: 'no timeline', kind: 'nothing', text: 'No timeline events yet.' });
    // The prefix keeps keys apart in the overview, where an event and an order may share an id: 7
    // gives "event 7" and "order 7".
    for (const event of timeline) rows.push({ key: `event ${event.id}`, kind: 'event', event });
  }
  if (tab === 'overview' || tab === 'orders') {
    rows.push({ key: 'orders', kind: 'heading', text: 'Order history' });
    if (orders.length === 0) rows.push({ key: 'no orders', kind: 'nothing', text: 'No orders linked yet.' });
    for (const order of orders) rows.push({ key: `order ${order.id}`, kind: 'order', order });
  }
  return rows;
}

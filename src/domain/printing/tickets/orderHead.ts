import { destinationOf } from '@/domain/orders/rules/destination';
import { isPreOrder, orderTypeOf } from '@/domain/orders/rules/fields';
import { notesOf } from '@/domain/orders/rules/notes';
import { ONLINE_TYPE_LABELS } from '@/domain/orders/rules/onlineOrders';
import { givenName } from '@/domain/orders/rules/printableNames';
import { ticketNamesOf } from '@/domain/orders/rules/ticketNames';
import type { PosOrder } from '@/domain/orders/types';
import { dueTimeOf } from '@/domain/printing/printItems';
import { isRecord, textOf } from '@/utils/serverValues';
import type { TicketRequest } from './types';

/* What a ticket says of its order besides the dishes. */

/** The name that a guest gave, with the order or with an addition. */
const customerNameOf = ({ customerName, qrOrderSegments }: PosOrder): string =>
  givenName(customerName) ||
  givenName(qrOrderSegments?.find((segment) => givenName(segment.customerName))?.customerName);

/** "T7" for the tables "7" and "T7". The server puts a T before each, so its tickets may say "TT7". */
export const ticketTableName = (name: unknown): string => textOf(name).replace(/^T(?=T)/i, '');

/** The order's place as tickets name it. */
export function tableNameFromOrder(order: PosOrder): string {
  const number = isRecord(order.table) ? textOf(order.table.tableNumber) : '';
  const table = number && ticketTableName(`T${number}`);
  const place = ONLINE_TYPE_LABELS[orderTypeOf(order)];
  if (isPreOrder(order)) return [place, table].filter(Boolean).join(' ');
  return table || place || 'Table';
}

export const headOfOrder = (order: PosOrder) => ({
  ...ticketNamesOf(order),
  tableName: tableNameFromOrder(order),
  orderedAt: textOf(order.createdAt),
  dueAt: dueTimeOf(order),
  destination: destinationOf(order),
  customerName: customerNameOf(order),
  customerNotes: notesOf(order),
});

/** Fills in what the ticket doesn't say yet. */
export function withHead(ticket: TicketRequest, order: PosOrder | null | undefined): TicketRequest {
  if (!order) return ticket;
  const head = headOfOrder(order);
  return {
    ...ticket,
    ...ticketNamesOf(order),
    ordered: order.items ?? [],
    // The server's tickets call it "Counter", like an order to cook now.
    tableName: (!isPreOrder(order) && ticket.tableName) || head.tableName,
    dueAt: ticket.dueAt || head.dueAt,
    destination: head.destination,
    customerName: ticket.customerName || head.customerName,
    customerNotes: ticket.customerNotes ?? head.customerNotes,
  };
}

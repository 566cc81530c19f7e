import { entityId } from '@/utils/ids';
import { textOf } from '@/utils/serverValues';
import type { PosOrder } from '../types';
import { isWithoutTable } from './channels';
import { createdByLooksUnassigned } from './fields';

/** What names an order on its kitchen tickets: the same on all of them, whoever prints them. */
export interface TicketNames {
  /** The id that the till gave it, for the first ticket doesn't wait for the server's; a guest's order has only that one. */
  orderKey: string;
  /** Printed as the order's number: this number, and at the counter that of the guest's bill behind it. */
  orderLabel: string;
  /** The one that the guest holds, or the end of the key. */
  tokenNumber: string;
}

/** How people tell a long id on paper. */
export const lastCharacters = (id: string): string => id.slice(-6).toUpperCase();

export function ticketNamesOf(order: PosOrder): TicketNames {
  const orderKey = textOf(order.clientOrderId) || entityId(order);
  // At the counter the guest's bill names the ticket.
  const isOnBill = !createdByLooksUnassigned(order) && isWithoutTable(order);
  const numbers = [order.orderNumber, isOnBill && order.kotNumber].map((number) => textOf(number || ''));
  return {
    orderKey,
    orderLabel: numbers.filter(Boolean).join(', '),
    tokenNumber: textOf(order.tokenNumber).replace(/^#/, '') || lastCharacters(orderKey),
  };
}

import { entityId } from '@/utils/ids';
import { textOf } from '@/utils/serverValues';
import type { PosOrder } from '../types';
import { isWithoutTable } from './channels';
import { createdByLooksUnassigned } from './fields';

/** What names an order on its kitchen tickets: the same on all of them, whoever prints them. */
export interface TicketNames {
  /**
   * The id that the till gave the order, for the first ticket is printed before the server gives one. A guest's order has
   * the server's id only.
   */
  orderKey: string;
  /** Printed as the order's number. At the counter the number of the guest's bill stands behind it. */
  orderLabel: string;
  /** The number that the guest holds; where there is none, the end of `orderKey`. */
  tokenNumber: string;
}

/** The part of a long id that is printed for people. */
export const lastCharacters = (id: string): string => id.slice(-6).toUpperCase();

/**
 * Where staff drop an order whose ticket the kitchen has, the next one gets this part of its id, and so the same number on
 * paper. It is longer than the number, which two orders can share by chance.
 */
export const inheritedPart = (id: string): string => id.slice(-8);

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

import { thermalPrintLineName } from '@/domain/orders/rules/printableNames';
import type { PosOrderItem } from '@/domain/orders/types';
import type { KotPrintParams, PrintItem } from '@/domain/printers/types';
import { isRecord } from '@/utils/serverValues';

/** The lines of a cart, an order or a ticket as they are printed. */
export const linesToPrintItems = (lines: readonly PosOrderItem[]): PrintItem[] =>
  lines.map((line) => {
    const { menuItem, quantity, price, notes } = line;
    // What the line was sold at comes first, or the paper wouldn't add up to the total.
    const unitPrice = price ?? (isRecord(menuItem) ? menuItem.price : 0);
    return {
      name: thermalPrintLineName(line),
      quantity: Number(quantity) || 0,
      price: Number(unitPrice) || 0,
      notes: String(notes ?? ''),
    };
  });

export const withQuantity = (items: readonly PrintItem[]): PrintItem[] =>
  items.filter(({ quantity }) => quantity > 0);

export interface KotTicket
  extends Pick<
    KotPrintParams,
    'address' | 'paperWidth' | 'items' | 'customerName' | 'customerNotes' | 'extensionNo' | 'kitchenName'
  > {
  /** Its last 6 characters are the token. */
  orderLabel: string;
  tableName?: string;
}

/** A kitchen ticket as the printer takes it: what is blank is left out. */
export function kotPrintParams(ticket: KotTicket): KotPrintParams {
  const { address, paperWidth, items, orderLabel, tableName = '', extensionNo } = ticket;
  const customerName = ticket.customerName?.trim();
  const customerNotes = ticket.customerNotes?.trim();
  const kitchenName = ticket.kitchenName?.trim();
  return {
    address,
    paperWidth,
    orderNumber: orderLabel,
    tableName,
    tokenNumber: lastCharacters(orderLabel),
    ...(customerName && { customerName }),
    ...(customerNotes && { customerNotes }),
    ...(extensionNo && extensionNo > 0 && { extensionNo }),
    ...(kitchenName && { kitchenName }),
    items,
  };
}

/** How people tell a long id on paper. */
export const lastCharacters = (id: string): string => id.slice(-6).toUpperCase();

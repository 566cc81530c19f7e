import { isPreOrder } from '@/domain/orders/rules/fields';
import { thermalPrintLineName } from '@/domain/orders/rules/printableNames';
import { lastCharacters } from '@/domain/orders/rules/ticketNames';
import type { PosOrder, PosOrderItem } from '@/domain/orders/types';
import type { KotPrintParams, PrintItem } from '@/domain/printers/types';
import { filled } from '@/utils/filled';
import { isRecord, textOf } from '@/utils/serverValues';
import { formatDate, parseTimestamp, type TimeValue } from '@/utils/timeFormatter';

/** The lines of a cart, an order or a ticket as they are printed. */
export const linesToPrintItems = (lines: readonly PosOrderItem[]): PrintItem[] =>
  lines.map((line) => {
    const { menuItem, quantity, price, notes } = line;
    // What the line was sold at comes first, or the paper wouldn't add up to the total.
    const unitPrice = price ?? (isRecord(menuItem) ? menuItem.price : 0);
    return {
      name: thermalPrintLineName(line),
      ...filled({ otherName: isRecord(menuItem) ? textOf(menuItem.nameHi) : '' }),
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
    | 'address'
    | 'paperWidth'
    | 'items'
    | 'customerName'
    | 'dueAt'
    | 'destination'
    | 'notice'
    | 'customerNotes'
    | 'extensionNo'
    | 'kitchenName'
  > {
  orderLabel: string;
  /** The number that the guest holds; else the last 6 characters of the label. */
  tokenNumber?: string;
  tableName?: string;
  /** When its dishes were ordered: cooks must see how old they are, however late the paper comes. */
  orderedAt?: TimeValue;
}

/** A kitchen ticket as the printer takes it: what is blank is left out. */
export function kotPrintParams(ticket: KotTicket): KotPrintParams {
  const { address, paperWidth, items, orderLabel, tableName = '', extensionNo } = ticket;
  const { customerName, dueAt, destination, notice, customerNotes, kitchenName } = ticket;
  const orderedAt = parseTimestamp(ticket.orderedAt)?.getTime();
  return {
    address,
    paperWidth,
    orderNumber: orderLabel,
    tableName,
    tokenNumber: ticket.tokenNumber?.trim() || lastCharacters(orderLabel),
    destination,
    ...(orderedAt && { orderedAt }),
    ...filled({ customerName, dueAt, notice, customerNotes, kitchenName }),
    ...(extensionNo && extensionNo > 0 && { extensionNo }),
    items,
  };
}

/** For when the order is, as it is printed; '' for one to cook now. */
export const dueTimeOf = (order: PosOrder): string =>
  isPreOrder(order) ? printedDueTime(order.scheduledAt ?? order.scheduledAtIso) : '';

/** "Thu, 5 Mar, 5:30 pm"; '' for no time. */
export function printedDueTime(value: TimeValue): string {
  const time = parseTimestamp(value);
  const day = { weekday: 'short', day: 'numeric', month: 'short' } as const;
  return time ? formatDate(time, 'en-IN', { ...day, hour: 'numeric', minute: '2-digit' }) : '';
}

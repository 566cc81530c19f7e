import { kotLinesFromOrderPayload } from '@/domain/orders/rules/kotLines';
import { givenName } from '@/domain/orders/rules/printableNames';
import type { KotLine, PosOrderItem } from '@/domain/orders/types';
import { getAuthCancelEpoch } from '@/server/session/cancelTokens';
import { isRecord, textOf } from '@/utils/serverValues';
import { stationFromStaffKotDispatchKey, ticketKindOf } from './dispatchKeys';
import { ticketTableName } from './orderHead';
import type { QrKotPrintPayload, TicketRequest } from './types';

export const POLL_REPORT = { printerChannel: 'android_foreground_service', failureReason: 'UNKNOWN_ERROR' };

/** Why a ticket failed that may be on paper all the same: whoever prints it next, on any device, has to say so. */
export const BROKEN_OFF = 'BLUETOOTH_DISCONNECTED';

/** The quantity of an order line; 1 when it names none. */
export function quantityOf({ quantity, qty }: PosOrderItem): number {
  const value = Number(quantity ?? qty ?? 1);
  return Number.isNaN(value) ? 1 : value;
}

/** The lines that belong on paper. What a guest added and nobody accepted yet must not be cooked. */
export function itemsToCook(items: readonly PosOrderItem[] | null | undefined): PosOrderItem[] {
  if (!Array.isArray(items)) return [];
  return items
    .filter(isRecord)
    .map((line: PosOrderItem) => ({ ...line, quantity: quantityOf(line) }))
    .filter((line) => line.quantity > 0 && line.awaitingGuestQrAddonAccept !== true);
}

/** The same as they are printed. */
export const printableLines = (items: readonly PosOrderItem[] | null | undefined): KotLine[] =>
  kotLinesFromOrderPayload({ items: itemsToCook(items) });

/** Payloads come from outside, so their fields are read as leniently as possible. */
export function readTicketRequest(payload: QrKotPrintPayload): TicketRequest {
  return {
    dispatchKey: textOf(payload.dispatchKey),
    printJobId: textOf(payload.printJobId),
    kotPrinter: payload.kotPrinter === null ? null : textOf(payload.kotPrinter),
    kotPrinted: payload.kotPrinted === true,
    orderId: textOf(payload.orderId),
    orderNumber: textOf(payload.orderNumber),
    orderLabel: textOf(payload.orderLabel),
    orderKey: textOf(payload.orderKey),
    ticketKey: textOf(payload.ticketKey),
    isWhole: payload.isWhole === true,
    ordered: payload.ordered ?? [],
    kotType: ticketKindOf(payload.kotType),
    version: Number(payload.version) || 0,
    extensionNo: Number(payload.extensionNo) || 0,
    tokenNumber: textOf(payload.tokenNumber),
    tableName: ticketTableName(payload.tableName),
    customerName: givenName(payload.customerName),
    orderedAt: textOf(payload.orderedAt),
    dueAt: textOf(payload.dueAt),
    destination: payload.destination ?? [],
    customerNotes: typeof payload.customerNotes === 'string' ? payload.customerNotes.trim() : null,
    toldNotes: payload.toldNotes ?? null,
    lines: printableLines(payload.lines),
    addOnItems: Array.isArray(payload.addOnItems) ? payload.addOnItems : [],
    notice: '',
    reason: textOf(payload.reason),
    force: payload.force === true,
    copies: Number(payload.copies) || 0,
    isAwaited: payload.isAwaited === true,
    report: payload.report ?? POLL_REPORT,
    session: payload.session ?? getAuthCancelEpoch(),
  };
}

/** How the ticket names its order. */
export const orderLabelOf = ({ orderLabel, orderNumber, orderId }: TicketRequest): string =>
  orderLabel || orderNumber || orderId.slice(-6) || 'ORDER';

/** Stands for the key of what a cook prints from his board: guests' orders have no ticket for his station. */
const FROM_BOARD = 'staff-kot:';

const keyOf = ({ ticketKey, dispatchKey }: TicketRequest) => ticketKey || dispatchKey || FROM_BOARD;

/**
 * A pre-order comes to its station when it's time to cook it, hours after its first ticket: that may be lost by then, and
 * doesn't count.
 */
export const isReminder = (ticket: TicketRequest): boolean =>
  ticket.dueAt !== '' &&
  !ticket.kotPrinter &&
  ticket.kotType !== 'CANCEL' &&
  stationFromStaffKotDispatchKey(keyOf(ticket)) !== null;

/** How the dishes of a ticket are recognised on others: see `KnownTicket`. */
export function knownTicketOf(ticket: TicketRequest) {
  const { kotType, ticketKey, dispatchKey, isWhole } = ticket;
  const orderKey = ticket.orderKey || ticket.orderId;
  if (isReminder(ticket)) return { orderKey, ticketKey: keyOf(ticket) };
  if (isWhole) return { orderKey };
  const isFirst = kotType === 'NEW';
  const ordered = isFirst ? [] : itemsToCook(ticket.ordered);
  return {
    orderKey,
    ticketKey: ticketKey || dispatchKey,
    isFirst,
    ordered: ordered.length > 0 ? ordered : undefined,
  };
}

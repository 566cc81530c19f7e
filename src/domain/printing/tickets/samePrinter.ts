import { kotPrinter } from '@/domain/printers/kotPrinter';
import { isPrintedBefore } from '@/domain/printing/printedTickets';
import { linesToPrintItems } from '@/domain/printing/printItems';
import { LocalPrintStore } from './localPrintStore';
import { OUTCOMES, type Outcome } from './outcomes';
import { itemsToCook } from './ticketRequest';
import type { TicketRequest } from './types';

/* Where a till and a cook's device print on the same printer, each dish needs one ticket only: that of the till. */

/** How a ticket's dishes are recognised on others: see `KnownTicket`. */
export function knownTicketOf(ticket: TicketRequest) {
  const { kotType, lines, ticketKey, dispatchKey, isWhole } = ticket;
  const orderKey = ticket.orderKey || ticket.orderId;
  if (isWhole) return { orderKey };
  // A first ticket holds the whole order, too.
  const ordered = kotType === 'NEW' ? lines : itemsToCook(ticket.ordered);
  return {
    orderKey,
    ticketKey: ticketKey || dispatchKey,
    ordered: ordered.length > 0 ? ordered : undefined,
  };
}

/** Whether the device that sent the dishes prints them on the printer of this one. */
export const isSendersToPrint = ({ kotPrinter: name }: TicketRequest): boolean =>
  name !== '' && name === kotPrinter();

const SENDERS_TURN_MS = 20_000;

/**
 * Leaves the printer to the device that sent the dishes: many serve one device at a time, so even asking whether it is there
 * could cost the kitchen that ticket. Null when its time is over.
 */
export async function sendersTurn(ticket: TicketRequest): Promise<Outcome | null> {
  if (ticket.kotPrinted || !isSendersToPrint(ticket)) return null;
  const record = await LocalPrintStore.getRecord(ticket.dispatchKey);
  // The record keeps the time at which this device first heard of the ticket.
  const isWaiting = !record || record.reason === OUTCOMES.sendersTurn.failure;
  const waitedMs = record ? Math.abs(Date.now() - record.updatedAt) : 0;
  return isWaiting && waitedMs < SENDERS_TURN_MS ? OUTCOMES.sendersTurn : null;
}

/** Whether another device may have printed it: staff turn to another one when theirs can't print. */
export const mayBeElsewhere = async ({ force, dispatchKey }: TicketRequest): Promise<boolean> =>
  force || Number((await LocalPrintStore.getRecord(dispatchKey))?.attempts) > 1;

/** Whether the dishes of a station's ticket are known to have come out of this device's printer. */
export async function isOutHere(ticket: TicketRequest): Promise<boolean> {
  const { force, kotType, kotPrinted, lines } = ticket;
  if (kotType === 'CANCEL') return false;
  const isSenders = isSendersToPrint(ticket);
  if (!force && isSenders && kotPrinted) return true;
  const { ordered, ...known } = knownTicketOf(ticket);
  const printer = kotPrinter();
  return isPrintedBefore(
    { ...known, items: linesToPrintItems(lines), ordered: ordered && linesToPrintItems(ordered) },
    {
      asksOthers: printer !== '' && (isSenders || (await mayBeElsewhere(ticket))),
      printer,
      // Only a cook who has tapped "Print" waits for the paper.
      patienceMs: force ? undefined : 10_000,
    },
  );
}

import { kotPrinter } from '@/domain/printers/kotPrinter';
import { usePrinterPrefsStore } from '@/domain/printers/printerPrefsStore';
import { type PrintedShare, printedShare } from '@/domain/printing/printedTickets';
import { linesToPrintItems } from '@/domain/printing/printItems';
import { msSince } from '@/utils/msSince';
import { LocalPrintStore } from './localPrintStore';
import { OUTCOMES, type Outcome } from './outcomes';
import { knownTicketOf } from './ticketRequest';
import type { TicketRequest } from './types';

/* Where a till and a cook's device print on the same printer, each dish needs one ticket only: that of the till. */

/** Whether the device that sent the dishes prints them on the same printer as this one. */
export const hasSendersPrinter = (ticket: Pick<TicketRequest, 'kotPrinter'>): boolean =>
  !!ticket.kotPrinter && ticket.kotPrinter === kotPrinter();

const SENDERS_TURN_MS = 20_000;

let serverAwayAtMs = 0;

/** While the server is away, the device that has printed a ticket can't tell of it: its time begins anew afterwards. */
export function noteServerAway(): void {
  serverAwayAtMs = Date.now();
}

/**
 * Leaves the printer to the device that sent the dishes: many serve one device at a time, so even asking whether it is there
 * could cost the kitchen that ticket. Null when its time is over.
 */
export async function sendersTurn(ticket: TicketRequest): Promise<Outcome | null> {
  if (ticket.kotPrinted || !hasSendersPrinter(ticket)) return null;
  const record = await LocalPrintStore.getRecord(ticket.dispatchKey);
  // The record keeps the time at which this device first heard of the ticket.
  const isWaiting = !record || record.reason === OUTCOMES.sendersTurn.failure;
  const waitedMs = record ? msSince(Math.max(record.updatedAt, serverAwayAtMs)) : 0;
  return isWaiting && waitedMs < SENDERS_TURN_MS ? OUTCOMES.sendersTurn : null;
}

/** Whether another device may have printed it: staff turn to another one when theirs can't print. */
export const mayBeElsewhere = async ({ force, dispatchKey }: TicketRequest): Promise<boolean> =>
  force || Number((await LocalPrintStore.getRecord(dispatchKey))?.attempts) > 1;

/**
 * How much of a station's ticket is known to have come out of this device's printer. Fails when nobody can tell, but not for a
 * cook who waits for the paper: "unknown" is said to him only where tickets print by themselves, so that this is hardly the first.
 */
export async function shareOutHere(ticket: TicketRequest): Promise<PrintedShare> {
  const { force, kotType, lines } = ticket;
  if (kotType === 'CANCEL') return 'none';
  const isSendersPrinter = hasSendersPrinter(ticket);
  // The till has noted its ticket under a key that only the order tells.
  if (!force && isSendersPrinter && !ticket.orderKey) throw new Error('The order could not be read');
  const { ordered, ticketKey, ...known } = knownTicketOf(ticket);
  const printer = kotPrinter();
  const share = await printedShare(
    {
      ...known,
      // An addition is on its sender's paper under another key: all that came out is compared with all that was ordered.
      ticketKey: isSendersPrinter && ordered ? undefined : ticketKey,
      items: linesToPrintItems(lines),
      ordered: ordered && linesToPrintItems(ordered),
    },
    {
      asksOthers: printer !== '' && (isSendersPrinter || (await mayBeElsewhere(ticket))),
      printer,
      // Only a cook who has tapped "Print" waits for the paper.
      patienceMs: force ? undefined : Number.POSITIVE_INFINITY,
    },
  );
  // One that still waits for a printer can only be on its sender's paper.
  const isFirst = ticket.printJobId !== '' && !isSendersPrinter;
  const isReprint = force && !isFirst && usePrinterPrefsStore.getState().kitchenAutoPrint;
  return share === 'unknown' && !isReprint ? 'none' : share;
}

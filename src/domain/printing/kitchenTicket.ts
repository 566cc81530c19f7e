import { paperWidthCharsOf, printersForKitchen } from '@/domain/printers/choice';
import { printerConnection } from '@/domain/printers/connection';
import { checkPermission, needsPermission } from '@/domain/printers/permission';
import { addressOfPrinter } from '@/domain/printers/printerPrefsStore';
import type { PrinterConfig } from '@/domain/printers/types';
import { pause } from '@/utils/pause';
import {
  type KnownTicket,
  MAY_COME_TWICE,
  notePrintedTicket,
  PRINTED_AGAIN,
  printedShare,
  REPLACEMENT,
} from './printedTickets';
import { printTicketCopies } from './printFlow';
import { type KotTicket, kotPrintParams } from './printItems';
import { inPrintersTurn } from './printTurns';

/** What one kitchen has to cook of an order. */
export interface KitchenTicket extends Omit<KotTicket, 'address' | 'paperWidth'>, Omit<KnownTicket, 'items'> {
  /** Null: the dishes belong to no kitchen. */
  kitchenId: string | null;
  /** When missing, the kitchen's printer says how many. */
  copies?: number;
  /** Its note tells what the kitchen hasn't read yet, though it may have all the dishes: cooks leave out what comes again. */
  isNoteNew?: boolean;
}

export interface KitchenPrintOptions {
  /** The pauses between the rounds in which the kitchen's printers are tried: there is one round more than pauses. */
  pausesMs: readonly number[];
  /** For a Bluetooth printer, if Android hasn't given its permission. */
  askPermission(): Promise<boolean>;
  /** Also ask the server whether another device has printed it. */
  asksOthers: boolean;
  /** Asked when a printer's turn has come. */
  isWanted(): boolean;
  /** A whole round of the printers has failed. */
  onRoundFailed(): void;
  /** As `printTicketCopies` has it. */
  onTorn?(): void;
  /**
   * Staff ask for a ticket that mostly has come by itself: if nobody can tell whether another device has printed it, it says
   * so. Not where they ask for each: on a bad line every first ticket would say it, and no cook would heed it.
   */
  isReprint: boolean;
}

const CANCELLED = 'CANCELLED - DO NOT PREPARE';

const isBluetooth = (printer: PrinterConfig) => needsPermission(addressOfPrinter(printer));

/** Nobody is asked for a permission that only a backup printer needs. */
async function permittedPrinters(
  kitchenId: string | null,
  askPermission: () => Promise<boolean>,
): Promise<PrinterConfig[]> {
  const printers = printersForKitchen(kitchenId);
  const [first] = printers;
  if (!first || !printers.some(isBluetooth)) return printers;
  const isPermitted = await (isBluetooth(first) ? askPermission() : checkPermission());
  return isPermitted ? printers : printers.filter((printer) => !isBluetooth(printer));
}

/**
 * Prints a kitchen's ticket: the copies that one of its printers doesn't take come out of the next one, and each comes out
 * once. True when none is missing.
 */
export async function printKitchenTicket(
  { kitchenId, copies, ...ticket }: KitchenTicket,
  { pausesMs, askPermission, asksOthers, isWanted, onRoundFailed, onTorn, isReprint }: KitchenPrintOptions,
): Promise<boolean> {
  const printers = await permittedPrinters(kitchenId, askPermission);
  if (printers.length === 0) return false;

  const wanted = Math.max(1, Math.floor(Number(copies ?? printers[0]?.copies)) || 1);
  let missing = wanted;
  let mark = ticket.isCancelled ? CANCELLED : '';
  const markIfPrinted = async (options?: { asksOthers: boolean }) => {
    if (mark === CANCELLED || mark === PRINTED_AGAIN || missing < wanted) return;
    const printed = await printedShare(ticket, options);
    if (printed === 'all') mark = ticket.isNoteNew ? REPLACEMENT : PRINTED_AGAIN;
    if (printed === 'unknown' && isReprint && !mark) mark = MAY_COME_TWICE;
    // Only for the whole order: an addition leaves the dishes of the earlier ticket to be cooked.
    if (printed === 'some' && !ticket.ticketKey && !ticket.notice?.includes(REPLACEMENT)) mark = REPLACEMENT;
  };
  const printMissing = async (printer: PrinterConfig, address: string) => {
    // The paper before this one may be the same ticket, which somebody has asked for by hand.
    await markIfPrinted();
    if (!isWanted()) return;
    // Another device may still bring the dishes that are new on it.
    const isBoth = mark === REPLACEMENT && ticket.notice;
    const notice = isBoth ? `${mark}. ${ticket.notice}` : mark || ticket.notice;
    const kot = kotPrintParams({ ...ticket, notice, address, paperWidth: paperWidthCharsOf(printer) });
    const left = await printTicketCopies(kot, missing, onTorn);
    if (missing === wanted && left < wanted) void notePrintedTicket({ ...ticket, notice }, address);
    missing = left;
  };
  for (const pauseMs of [...pausesMs, null]) {
    // Before the printer's turn, for it takes a moment in which others could print.
    if (asksOthers) await markIfPrinted({ asksOthers });
    for (const printer of printers) {
      const address = addressOfPrinter(printer);
      if (!(await printerConnection.ensureConnected(address))) continue;
      await inPrintersTurn(address, () => printMissing(printer, address));
      if (missing === 0) return true;
    }
    onRoundFailed();
    if (pauseMs === null || !isWanted()) return false;
    await pause(pauseMs);
  }
  return false;
}

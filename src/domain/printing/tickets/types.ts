import type { KotLine, PosOrderItem } from '@/domain/orders/types';
import type { PaperDetail } from '@/paper/types';

/** The first ticket of a guest's order, one of an addition to it, or one that takes dishes back. */
export type TicketKind = 'NEW' | 'ADD' | 'CANCEL';

/** The one name of a ticket on every device and on the server. See `dispatchKeys`. */
export type QrKotDispatchKey = string;

/**
 * "printed": the ticket is on paper. "failed": this device should have printed it and could not. "skipped": it is not
 * this device's to print, or not now.
 */
export type PrintAnswer = 'printed' | 'failed' | 'skipped';

/** What the server's books say of a print job: who printed it, or why nobody did. */
export interface JobReport {
  printerChannel: string;
  failureReason: string;
  retryCount?: number;
}

/** A ticket to print, as push messages, socket events and screens ask for it. Whatever is missing is looked up. */
export interface QrKotPrintPayload {
  dispatchKey?: QrKotDispatchKey;
  /** The server's print job. */
  printJobId?: string;
  /** On which the device that sent the dishes prints them itself. Null: nobody has looked yet. */
  kotPrinter?: string | null;
  /** It had done so before it sent them. */
  kotPrinted?: boolean;
  orderId?: string;
  orderNumber?: string | number;
  /** Printed as the order's number, in place of it. */
  orderLabel?: string;
  /** As `TicketNames` has it; by default the order's id. */
  orderKey?: string;
  /** The key under which the same dishes were printed before, if that was another one. */
  ticketKey?: QrKotDispatchKey;
  /** Its lines are all that the order holds for whoever asks for them. */
  isWhole?: boolean;
  /** All that the order holds by now. Empty: nobody knows. */
  ordered?: readonly PosOrderItem[];
  /** The number that the guest holds, such as "A007". */
  tokenNumber?: string;
  kotType?: string;
  /** Of the order when the ticket was made. */
  version?: number;
  /** Printed on tickets of additions. */
  extensionNo?: number;
  tableName?: string;
  customerName?: string;
  /** When its dishes were ordered. */
  orderedAt?: string;
  /** Day and time of an order that was made ahead, as they are printed. */
  dueAt?: string;
  destination?: readonly PaperDetail[];
  /** What the guest wrote for the whole order. Missing or null: nobody has looked yet. */
  customerNotes?: string | null;
  /** The same as an event has told it: printed when the order can't be read. */
  toldNotes?: string | null;
  lines?: readonly PosOrderItem[];
  /** The lines of an addition, as some events call them. */
  addOnItems?: readonly PosOrderItem[];
  /** Which path asks. Nothing depends on it. */
  reason?: string;
  /** Staff ask for this paper, whatever the settings say and whether or not it was printed before. */
  force?: boolean;
  /** Of a forced ticket. */
  copies?: number;
  /** Somebody waits for the answer, and is told of a failure by whoever asks for the ticket. */
  isAwaited?: boolean;
  /** How the server's print job, if there is one, is told of the end. */
  report?: JobReport;
  /** The sign-in under which it was asked for; by default the present one. */
  session?: number;
}

/** The same with its texts trimmed, its numbers read (0: none) and only lines that can be printed. */
export interface TicketRequest extends Required<QrKotPrintPayload> {
  kotType: TicketKind;
  orderNumber: string;
  lines: readonly KotLine[];
  /** As in `DineInKotRequest`. */
  notice: string;
}

/** A ticket that the server keeps until a device reports it printed. */
export interface ServerPrintJob {
  /** '' for a job that can't be reported on. */
  id: string;
  orderId: string;
  orderNumber: string;
  kotType: TicketKind;
  dispatchKey: QrKotDispatchKey;
  version: number;
  extensionNo: number;
  tableName: string;
  customerName: string;
  kotPrinter: string;
  kotPrinted: boolean;
  /** A device has the ticket, and the job keeps its dishes for it. */
  isClaimed: boolean;
  /** Empty when other tickets hold its dishes by now; null when the server doesn't say what is on it. */
  items: readonly PosOrderItem[] | null;
  createdAt: string;
  retryCount: number;
  failureReason: string;
  session: number;
}

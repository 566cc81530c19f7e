import type { KotLine } from '@/domain/orders/types';
import { resolveKitchenAddress } from '@/domain/printers/choice';
import { printerConnection } from '@/domain/printers/connection';
import { printDineInKotAsync } from '@/domain/printing/dineInPrinting';
import { devWarn } from '@/platform/telemetry';
import { workQueues } from '@/utils/workQueues';
import { hasTicketPrinter, isForThisDevice } from './deviceRules';
import { isManualTicket } from './dispatchKeys';
import { qrKotExtensionNo } from './guestSegments';
import { LocalPrintStore } from './localPrintStore';
import { OUTCOMES, type Outcome } from './outcomes';
import {
  clearFcmWakeupGrace,
  noteQrKotFcmWakeup,
  releaseQrKotPrintSlot,
  tryAcquireQrKotPrintSlot,
} from './printGates';
import {
  claimPrintJobOnBackend,
  fetchPendingPrintJobByDispatchKey,
  handBackTicket,
  reportPrinted,
  reportSuperseded,
} from './printJobs';
import { warnQrKotNotPrinted } from './printWarning';
import { fetchOrder, resolveQrKotCustomerName } from './requestCompletion';
import { orderLabelOf, printableLines, readTicketRequest } from './ticketRequest';
import type { QrKotPrintPayload, TicketRequest } from './types';

const TRIES = 3;
const RETRY_PAUSE_MS = 500;
const pause = (delayMs: number) => new Promise<void>((resolve) => setTimeout(resolve, delayMs));

const CANCEL_NOTE = 'CANCELLED - DO NOT PREPARE';

/** Staff get the paper they ask for, printed before or not. The attempts that follow when it fails are guarded. */
const isAskedFor = ({ force, isAttempt }: TicketRequest) => force && !isAttempt;

/**
 * The one way to print a ticket, whoever asks: at most once on this device, and at most once among all devices. Never
 * fails. `outcomes` tells what can come of it.
 */
export async function guardedPrint(payload: QrKotPrintPayload): Promise<Outcome> {
  const ticket = readTicketRequest(payload);
  if (!isForThisDevice(ticket)) return ticket.force ? OUTCOMES.notAllowed : OUTCOMES.notForThisDevice;
  // Who waits for a paper doesn't wait for the tickets that print by themselves.
  if (isAskedFor(ticket)) return conclude(ticket, obstacleTo(ticket) ?? (await claimAndPrint(ticket)));

  if (!tryAcquireQrKotPrintSlot(ticket.dispatchKey)) return OUTCOMES.underWay;
  try {
    const outcome = (await formerOutcome(ticket)) ?? obstacleTo(ticket) ?? (await printInTurn(ticket));
    return await conclude(ticket, outcome);
  } finally {
    releaseQrKotPrintSlot(ticket.dispatchKey);
  }
}

/** What the device remembers of the ticket; null when it is still to be printed. */
async function formerOutcome({ dispatchKey }: TicketRequest): Promise<Outcome | null> {
  if (await LocalPrintStore.isPrinted(dispatchKey)) return OUTCOMES.printedBefore;
  // Begun by a run of the app that may have died over it, or at this moment for somebody who asked for it.
  return (await LocalPrintStore.isPrintedOrActivelyPrinting(dispatchKey)) ? OUTCOMES.underWay : null;
}

function obstacleTo({ lines }: TicketRequest): Outcome | null {
  if (lines.length === 0) return OUTCOMES.nothingToPrint;
  return hasTicketPrinter() ? null : OUTCOMES.noPrinter;
}

const MOST_AT_ONCE = 3;

let running = 0;
const waiting: (() => void)[] = [];

/**
 * A claim runs out after some minutes. In a long queue at a slow printer a ticket would lose it, and another device would
 * print the ticket too. So few are claimed at once, but more than one: a request may hang.
 */
async function printInTurn(ticket: TicketRequest): Promise<Outcome> {
  if (running === MOST_AT_ONCE) await new Promise<void>((resolve) => waiting.push(resolve));
  else running += 1;
  try {
    if (!isForThisDevice(ticket)) return OUTCOMES.notForThisDevice;
    // While it waited, somebody may have asked for it.
    return (await formerOutcome(ticket)) ?? (await claimAndPrint(ticket));
  } finally {
    const next = waiting.shift();
    if (next) next();
    else running -= 1;
  }
}

const HEAD_START_MS = 400;

/** The last ticket did not come out. */
let isPrinterInDoubt = false;

async function claimAndPrint(ticket: TicketRequest): Promise<Outcome> {
  const { dispatchKey, printJobId } = ticket;
  // A device without paper would win every other ticket and keep it from those that can print.
  if (isPrinterInDoubt && !isAskedFor(ticket)) await pause(HEAD_START_MS);
  // The printer wakes up while the server decides.
  const connecting = printerConnection.ensureConnected(resolveKitchenAddress());
  if (!(await claimPrintJobOnBackend(printJobId, dispatchKey))) return OUTCOMES.claimedElsewhere;
  noteQrKotFcmWakeup(dispatchKey);
  const lines = await linesOfClaimed(ticket);
  if (lines.length === 0) return OUTCOMES.claimedElsewhere;
  await LocalPrintStore.markPrinting(dispatchKey, printJobId);
  await connecting;
  try {
    isPrinterInDoubt = !(await printInTries({ ...ticket, lines }));
    return isPrinterInDoubt ? OUTCOMES.notTaken : OUTCOMES.printed;
  } catch (error) {
    devWarn('A ticket broke off', error);
    return { ...OUTCOMES.broken, failure: error instanceof Error ? error.message : String(error) };
  }
}

/**
 * What the server has on the ticket now that it is claimed. It may have been settled since it was announced, and the
 * dishes of several additions move between their tickets until these are claimed: printed as announced, some would come
 * twice and others never.
 */
async function linesOfClaimed(ticket: TicketRequest): Promise<readonly KotLine[]> {
  const { dispatchKey, printJobId, orderId, lines } = ticket;
  if (isManualTicket(dispatchKey)) return lines;
  const job = await fetchPendingPrintJobByDispatchKey(dispatchKey);
  if (job?.items?.length === 0) await reportSuperseded(job);
  if (job) return job.items ? printableLines(job.items) : lines;
  if (job === undefined) return [];
  // What is settled comes only for somebody who asks for it, and only in its own restaurant.
  const isWanted = !printJobId || (isAskedFor(ticket) && (await fetchOrder(orderId)) !== null);
  return isWanted ? lines : [];
}

/** A ticket waits here for the one before it. By then somebody else may have signed in. */
const inTurn = workQueues();

async function printInTries(ticket: TicketRequest): Promise<boolean> {
  const { kotType, version, extensionNo, tableName, customerName, isAttempt } = ticket;
  const request = {
    lines: ticket.lines,
    tableName: tableName || 'Table',
    orderLabel: orderLabelOf(ticket),
    // A ticket that is late already doesn't wait for a name.
    customerName: isAttempt ? customerName : await resolveQrKotCustomerName(ticket),
    customerNotes: kotType === 'CANCEL' ? CANCEL_NOTE : undefined,
    kotTrigger: 'serverPush' as const,
    copies: ticket.force ? Math.max(1, ticket.copies) : 1,
    extensionNo: extensionNo > 0 ? extensionNo : (qrKotExtensionNo(kotType, version) ?? undefined),
  };
  const print = () =>
    inTurn('', async () => isForThisDevice(ticket) && (await printDineInKotAsync(request)).success);
  for (let tries = 1; !(await print()); tries += 1) {
    if (tries === TRIES || !isForThisDevice(ticket)) return false;
    await pause(tries * RETRY_PAUSE_MS);
  }
  return true;
}

/** Leaves everything as the outcome says. */
async function conclude(ticket: TicketRequest, outcome: Outcome): Promise<Outcome> {
  const { dispatchKey, printJobId, report } = ticket;
  if (outcome === OUTCOMES.printed) await LocalPrintStore.markPrinted(dispatchKey, printJobId);
  if (outcome.answer === 'printed' && printJobId) await reportPrinted(printJobId, report);
  if (outcome.failure) {
    await LocalPrintStore.markFailed(dispatchKey, outcome.failure, printJobId);
    clearFcmWakeupGrace(dispatchKey);
  }
  if (outcome.handsBack) await handBackTicket(ticket, report);
  if (outcome.alert && isForThisDevice(ticket)) warnQrKotNotPrinted(ticket, outcome.alert);
  return outcome;
}

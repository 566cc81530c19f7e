import { printDineInKotAsync } from '@/services/printing/dineInPrinting';
import { resolveKitchenAddress } from '@/services/printing/printerChoice';
import { printerConnection } from '@/services/printing/printerConnection';
import { devWarn } from '@/services/telemetry';
import type { KotLine } from '@/types/order';
import { hasTicketPrinter, isForThisDevice } from './deviceRules';
import { qrKotExtensionNo } from './guestSegments';
import { LocalPrintStore } from './localPrintStore';
import { OUTCOMES, type Outcome } from './outcomes';
import {
  clearFcmWakeupGrace,
  noteQrKotFcmWakeup,
  releaseQrKotPrintSlot,
  tryAcquireQrKotPrintSlot,
} from './printGates';
import { claimPrintJobOnBackend, fetchPendingPrintJobs, handBackTicket, reportPrinted } from './printJobs';
import { warnQrKotNotPrinted } from './printWarning';
import { resolveQrKotCustomerName } from './requestCompletion';
import { orderLabelOf, printableLines, readTicketRequest } from './ticketRequest';
import type { QrKotPrintPayload, TicketRequest } from './types';

const TRIES = 3;
const RETRY_PAUSE_MS = 500;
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
  if (isAskedFor(ticket)) return conclude(ticket, await printInTurn(ticket));

  if (!tryAcquireQrKotPrintSlot(ticket.dispatchKey)) return OUTCOMES.underWay;
  try {
    return await conclude(ticket, (await formerOutcome(ticket)) ?? (await printInTurn(ticket)));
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

let lastPrint: Promise<unknown> = Promise.resolve();

/**
 * A claim runs out after some minutes. So a ticket is claimed only when its turn has come: in a queue at a slow printer it
 * would lose the claim, and another device would print it too.
 */
async function printInTurn(ticket: TicketRequest): Promise<Outcome> {
  if (ticket.lines.length === 0) return OUTCOMES.nothingToPrint;
  if (!hasTicketPrinter()) return OUTCOMES.noPrinter;
  const turn = lastPrint.then(async () => {
    // While it waited, somebody may have asked for it.
    const former = isAskedFor(ticket) ? null : await formerOutcome(ticket);
    return former ?? claimAndPrint(ticket);
  });
  lastPrint = turn.catch(() => undefined);
  return turn;
}

async function claimAndPrint(ticket: TicketRequest): Promise<Outcome> {
  const { dispatchKey, printJobId, kotType } = ticket;
  await LocalPrintStore.markPrinting(dispatchKey, printJobId);
  // The printer wakes up while the server decides.
  const connecting = printerConnection.ensureConnected(resolveKitchenAddress());
  if (!(await claimPrintJobOnBackend(printJobId, dispatchKey))) return OUTCOMES.claimedElsewhere;
  noteQrKotFcmWakeup(dispatchKey);
  const lines = kotType === 'ADD' ? await linesOfClaimed(ticket) : ticket.lines;
  if (lines.length === 0) return OUTCOMES.claimedElsewhere;
  await connecting;
  try {
    return (await printInTries({ ...ticket, lines })) ? OUTCOMES.printed : OUTCOMES.notTaken;
  } catch (error) {
    devWarn('A ticket broke off', error);
    return { ...OUTCOMES.broken, failure: error instanceof Error ? error.message : String(error) };
  }
}

/**
 * What an addition holds now that it is claimed. The dishes of several additions move between their tickets, depending on
 * which are printed, and from the claim on they stay: printed as announced, some would come twice and others never.
 */
async function linesOfClaimed(ticket: TicketRequest): Promise<readonly KotLine[]> {
  const { dispatchKey, printJobId, lines } = ticket;
  const jobs = await fetchPendingPrintJobs({ dispatchKey }).catch(() => null);
  const job = jobs?.find((one) => one.dispatchKey === dispatchKey);
  if (job) return job.items ? printableLines(job.items) : lines;
  // A job that is settled has nothing left to print; without one the ticket is what it says.
  return jobs && !printJobId ? lines : [];
}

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
  for (let tries = 1; ; tries += 1) {
    if ((await printDineInKotAsync(request)).success) return true;
    if (tries === TRIES) return false;
    await new Promise((resolve) => setTimeout(resolve, tries * RETRY_PAUSE_MS));
  }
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
  if (outcome.alert) warnQrKotNotPrinted(ticket, outcome.alert);
  return outcome;
}

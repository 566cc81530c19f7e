import { lastCharacters } from '@/domain/orders/rules/ticketNames';
import { resolveKitchenAddress } from '@/domain/printers/choice';
import { printerConnection } from '@/domain/printers/connection';
import { printDineInKotAsync } from '@/domain/printing/dineInPrinting';
import { MAY_COME_TWICE, PRINTED_AGAIN } from '@/domain/printing/printedTickets';
import { devWarn } from '@/platform/telemetry';
import { msSince } from '@/utils/msSince';
import { pause } from '@/utils/pause';
import { hasKitchenPrinter, hasTicketPrinter, isForThisDevice, isKitchenStaffUser } from './deviceRules';
import { isGuestTicket, isManualTicket, manualDispatchKey } from './dispatchKeys';
import { qrKotExtensionNo } from './guestSegments';
import { LocalPrintStore } from './localPrintStore';
import { OUTCOMES, type Outcome } from './outcomes';
import {
  claimPrintJobOnBackend,
  fetchPendingPrintJobByDispatchKey,
  handBackTicket,
  reportPrinted,
  reportSuperseded,
} from './printJobs';
import { warnQrKotNotPrinted } from './printWarning';
import { completeClaimed } from './requestCompletion';
import { hasSendersPrinter, isOutHere, isReminder, mayBeElsewhere, sendersTurn } from './samePrinter';
import { knownTicketOf, orderLabelOf, readTicketRequest } from './ticketRequest';
import type { QrKotDispatchKey, QrKotPrintPayload, TicketRequest } from './types';
import { takenByHand } from './waitingTickets';

/** Tickets that some part of this running app is printing. */
const underWay = new Set<QrKotDispatchKey>();

/**
 * The one way to print a ticket, whoever asks: at most once on this device, and at most once among all devices. Never
 * fails. `outcomes` tells what can come of it.
 */
export async function guardedPrint(payload: QrKotPrintPayload): Promise<Outcome> {
  const ticket = readTicketRequest(payload);
  const { dispatchKey, force } = ticket;
  if (!isForThisDevice(ticket)) return force ? OUTCOMES.notAllowed : OUTCOMES.notForThisDevice;
  if (force) return printAskedFor(ticket);

  if (underWay.has(dispatchKey)) return OUTCOMES.underWay;
  if (dispatchKey) underWay.add(dispatchKey);
  try {
    const outcome =
      (await formerOutcome(ticket)) ??
      obstacleTo(ticket) ??
      (await sendersTurn(ticket)) ??
      (await printInTurn(ticket));
    return await conclude(ticket, outcome);
  } finally {
    underWay.delete(dispatchKey);
  }
}

/** Whoever waits for a paper gets it, printed before or not, and ahead of the tickets that print by themselves. */
async function printAskedFor(asked: TicketRequest): Promise<Outcome> {
  const obstacle = obstacleTo(asked);
  if (obstacle) return conclude(asked, obstacle);
  const { dispatchKey, orderId, kotType } = asked;
  const isOfItsOwn = isManualTicket(dispatchKey);
  if (dispatchKey && !isOfItsOwn) takenByHand.add(dispatchKey);
  const isKnown = asked.printJobId !== '' || isOfItsOwn;
  const waitingJob = isKnown ? null : await fetchPendingPrintJobByDispatchKey(dispatchKey).catch(() => null);
  const printJobId = waitingJob?.id || asked.printJobId;
  // If another device has printed the ticket, or is about to, this paper gets a key of its own.
  const isElsewhere = (await claimPrintJobOnBackend(printJobId, dispatchKey)) === false;
  const ownKey = { dispatchKey: manualDispatchKey(orderId, kotType), printJobId: '', ticketKey: dispatchKey };
  const ticket = { ...asked, printJobId, ...(isElsewhere && ownKey) };
  const outcome = await printClaimed(ticket);
  if (isElsewhere || outcome !== OUTCOMES.printed) takenByHand.delete(dispatchKey);
  return conclude(ticket, outcome);
}

/** What the device remembers of the ticket; null when it is still to be printed. */
async function formerOutcome({ dispatchKey }: TicketRequest): Promise<Outcome | null> {
  if (await LocalPrintStore.isPrinted(dispatchKey)) return OUTCOMES.printedBefore;
  // An earlier run of the app may have begun it and ended meanwhile, or somebody has just asked for it.
  return (await LocalPrintStore.isPrintedOrActivelyPrinting(dispatchKey)) ? OUTCOMES.underWay : null;
}

function obstacleTo({ lines }: TicketRequest): Outcome | null {
  if (lines.length === 0) return OUTCOMES.nothingToPrint;
  return hasTicketPrinter() ? null : OUTCOMES.noPrinter;
}

const MOST_AT_ONCE = 10;

let running = 0;
const waiting: (() => void)[] = [];

/**
 * Claims and prints a ticket, only so many at a time. A claim runs out after some minutes: in a long queue at a slow printer, a
 * ticket that was claimed early would lose it, and another device would print it too. But what isn't claimed soon comes out of
 * the bill printer of another till: see `isKitchenFirst`.
 */
async function printInTurn(ticket: TicketRequest): Promise<Outcome> {
  if (running === MOST_AT_ONCE) await new Promise<void>((resolve) => waiting.push(resolve));
  else running += 1;
  try {
    if (!isForThisDevice(ticket)) return OUTCOMES.notForThisDevice;
    // While the ticket waited, somebody may have printed it by hand.
    return (await formerOutcome(ticket)) ?? (await claimAndPrint(ticket));
  } finally {
    const next = waiting.shift();
    if (next) next();
    else running -= 1;
  }
}

const HEAD_START_MS = 400;
const KITCHEN_FIRST_MS = 2_000;
/** After 180 s the server gives the ticket to another device. */
const SAFE_CLAIM_MS = 150_000;
const OVERDUE_MS = 30_000;

/** The last ticket did not come out. */
let isPrinterInDoubt = false;

async function claimAndPrint(ticket: TicketRequest): Promise<Outcome> {
  // Other devices get a head start: one without paper would win every other ticket, and keep it from those that can print.
  if (isPrinterInDoubt) await pause(HEAD_START_MS);
  if (await isKitchenFirst(ticket)) await pause(KITCHEN_FIRST_MS);
  // The printer wakes up while the server decides.
  if (!hasSendersPrinter(ticket)) void printerConnection.ensureConnected(resolveKitchenAddress());
  const askedAt = Date.now();
  const isClaimed = await claimPrintJobOnBackend(ticket.printJobId, ticket.dispatchKey);
  // A claim that can't be confirmed counts as lost: later the server gives it to the same device again.
  if (isClaimed === undefined) return (await isOverdue(ticket)) ? OUTCOMES.overdue : OUTCOMES.unanswered;
  if (!isClaimed) return OUTCOMES.claimedElsewhere;
  // Android can halt an app in the background in the middle of a ticket, and lets it go on when somebody opens it. By then
  // the claim may have run out.
  return printClaimed(ticket, () => msSince(askedAt) < SAFE_CLAIM_MS);
}

/**
 * Whether devices with a kitchen printer come before this one, which has only a printer for bills. They do once for each
 * guest's ticket, unless somebody waits for it here.
 */
async function isKitchenFirst({ dispatchKey, isAwaited }: TicketRequest): Promise<boolean> {
  if (isAwaited || hasKitchenPrinter() || !isGuestTicket(dispatchKey)) return false;
  return (await LocalPrintStore.getRecord(dispatchKey)) === undefined;
}

/** Whether the ticket has been failing for too long: its record keeps the time of the first failure. */
async function isOverdue({ dispatchKey }: TicketRequest): Promise<boolean> {
  const record = await LocalPrintStore.getRecord(dispatchKey);
  if (record?.status !== 'FAILED' || record.reason === OUTCOMES.sendersTurn.failure) return false;
  return msSince(record.updatedAt) > OVERDUE_MS;
}

async function printClaimed(claimed: TicketRequest, isStillClaimed = () => true): Promise<Outcome> {
  const ticket = await completeClaimed(claimed);
  if (!ticket) return OUTCOMES.claimedElsewhere;
  const isOut = isKitchenStaffUser() && (await isOutHere(ticket));
  if (isOut && !ticket.force && !isReminder(ticket)) {
    await reportSuperseded(ticket.printJobId, ticket.report);
    return OUTCOMES.claimedElsewhere;
  }
  await LocalPrintStore.markPrinting(ticket.dispatchKey, ticket.printJobId);
  try {
    const mayBeOut = !ticket.force && hasSendersPrinter(ticket);
    const notice = isOut ? PRINTED_AGAIN : ticket.notice || (mayBeOut ? MAY_COME_TWICE : '');
    isPrinterInDoubt = !(await print({ ...ticket, notice }, isStillClaimed));
    if (!isPrinterInDoubt) return OUTCOMES.printed;
    if (isTakenOver(ticket)) return OUTCOMES.underWay;
    return isStillClaimed() ? OUTCOMES.notTaken : OUTCOMES.claimedElsewhere;
  } catch (error) {
    devWarn('A ticket broke off', error);
    return { ...OUTCOMES.broken, failure: error instanceof Error ? error.message : String(error) };
  }
}

const isTakenOver = ({ dispatchKey, force }: TicketRequest) => !force && takenByHand.has(dispatchKey);

async function print(ticket: TicketRequest, isStillClaimed: () => boolean): Promise<boolean> {
  const { lines, kotType, version, extensionNo, tokenNumber, tableName, notice } = ticket;
  const isCancelled = kotType === 'CANCEL';
  const known = knownTicketOf(ticket);
  const { success } = await printDineInKotAsync({
    lines,
    tableName: tableName || 'Table',
    notice,
    orderLabel: orderLabelOf(ticket),
    tokenNumber: tokenNumber || lastCharacters(known.orderKey),
    ...known,
    customerName: ticket.customerName,
    orderedAt: ticket.orderedAt,
    dueAt: ticket.dueAt,
    destination: ticket.destination,
    ...(isCancelled ? { isCancelled } : { customerNotes: ticket.customerNotes ?? undefined }),
    kotTrigger: 'serverPush',
    // For a cook, `isOutHere` has asked: it knows which printer counts.
    asksOthers: !isKitchenStaffUser() && (await mayBeElsewhere(ticket)),
    copies: ticket.force ? Math.max(1, ticket.copies) : 1,
    extensionNo:
      kotType === 'ADD' ? extensionNo || (qrKotExtensionNo(kotType, version) ?? undefined) : undefined,
    // By the time that the printer is free, somebody else may have signed in.
    isWanted: () => isForThisDevice(ticket) && isStillClaimed() && !isTakenOver(ticket),
  });
  return success;
}

/** Does what the outcome asks for: notes it, reports it and warns staff. */
async function conclude(ticket: TicketRequest, outcome: Outcome): Promise<Outcome> {
  const { dispatchKey, printJobId, report } = ticket;
  if (outcome === OUTCOMES.printed) await LocalPrintStore.markPrinted(dispatchKey, printJobId);
  if (outcome.answer === 'printed' && printJobId) {
    // The server has the sender's own ticket in its books. With this one too, a cancelled order would be taken back twice.
    const close = hasSendersPrinter(ticket) ? reportSuperseded : reportPrinted;
    await close(printJobId, report);
  }
  if (outcome.failure) await LocalPrintStore.markFailed(dispatchKey, outcome.failure, printJobId);
  if (outcome.handsBack) await handBackTicket(ticket, report);
  if (outcome.alert && isForThisDevice(ticket)) warnQrKotNotPrinted(ticket, outcome.alert);
  return outcome;
}

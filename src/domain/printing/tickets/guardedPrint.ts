import { statusOf } from '@/domain/orders/rules/fields';
import { lastCharacters, ticketNamesOf } from '@/domain/orders/rules/ticketNames';
import { resolveKitchenAddress } from '@/domain/printers/choice';
import { printerConnection } from '@/domain/printers/connection';
import { printDineInKotAsync } from '@/domain/printing/dineInPrinting';
import {
  DUE_NOW,
  isTakenBackByOthers,
  knownFromHere,
  MAY_COME_TWICE,
  PRINTED_AGAIN,
  type PrintedShare,
  REPLACEMENT,
} from '@/domain/printing/printedTickets';
import { linesToPrintItems } from '@/domain/printing/printItems';
import { devWarn } from '@/platform/telemetry';
import { withPatience } from '@/server/offline/patience';
import { limitedWork } from '@/utils/limitedWork';
import { msSince } from '@/utils/msSince';
import { pause } from '@/utils/pause';
import { hasKitchenPrinter, hasTicketPrinter, isForThisDevice, isKitchenStaffUser } from './deviceRules';
import {
  isGuestTicket,
  isManualTicket,
  manualDispatchKey,
  stationFromStaffKotDispatchKey,
} from './dispatchKeys';
import { isGuestQrAutoPrintKotEnabled } from './guestAutoPrint';
import { qrKotExtensionNo } from './guestSegments';
import { LocalPrintStore } from './localPrintStore';
import { withHead } from './orderHead';
import { OUTCOMES, type Outcome } from './outcomes';
import {
  claimPrintJobOnBackend,
  fetchPendingPrintJobByDispatchKey,
  handBackTicket,
  releasePrintJobClaim,
  reportPrinted,
  reportSuperseded,
} from './printJobs';
import { warnQrKotNotPrinted } from './printWarning';
import {
  completeClaimed,
  type Findings,
  fetchOrder,
  findJob,
  findTicket,
  ticketOfJob,
} from './requestCompletion';
import { hasSendersPrinter, mayBeElsewhere, sendersTurn, shareOutHere } from './samePrinter';
import { BROKEN_OFF, isReminder, knownTicketOf, orderLabelOf, readTicketRequest } from './ticketRequest';
import type { QrKotDispatchKey, QrKotPrintPayload, TicketRequest } from './types';
import { takenByHand } from './waitingTickets';

/** Tickets that some part of this running app is printing. */
const underWay = new Set<QrKotDispatchKey>();

/**
 * Prints a ticket, whoever asks: at most once on this device, and at most once among all devices. Never fails. `outcomes`
 * tells what can come of it. `print`: for a caller who has asked the server for the ticket himself.
 */
export async function guardedPrint(
  payload: QrKotPrintPayload,
  print: (ticket: TicketRequest) => Promise<Outcome> = printInTurn,
): Promise<Outcome> {
  const ticket = readTicketRequest(payload);
  const { dispatchKey, force } = ticket;
  if (!isForThisDevice(ticket)) return force ? OUTCOMES.notAllowed : OUTCOMES.notForThisDevice;
  if (force) return printAskedFor(ticket);

  if (underWay.has(dispatchKey)) return OUTCOMES.underWay;
  if (dispatchKey) underWay.add(dispatchKey);
  let reported: Promise<unknown> = Promise.resolve();
  try {
    const outcome =
      (await formerOutcome(ticket)) ??
      obstacleTo(ticket) ??
      (await sendersTurn(ticket)) ??
      (await print(ticket));
    await conclude(ticket, outcome);
    // No other ticket waits for it.
    reported = report(ticket, outcome);
    // Staff who hear of the failure may try again at once: by then it has to be free.
    if (ticket.isAwaited && outcome.handsBack) await reported;
    return outcome;
  } finally {
    void reported.finally(() => underWay.delete(dispatchKey));
  }
}

/** Long enough for a lost request to be repeated. */
const STAFF_PATIENCE_MS = 12_000;

/** What the server says while staff wait; undefined when it takes too long. */
const soon = <Reply>(reply: Promise<Reply>): Promise<Reply | undefined> =>
  withPatience(reply, STAFF_PATIENCE_MS).catch(() => undefined);

const UNKNOWN: Findings = { job: undefined, order: undefined, isServerThere: false };

/** Whoever waits for a paper gets it, printed before or not, and ahead of the tickets that print by themselves. */
async function printAskedFor(asked: TicketRequest): Promise<Outcome> {
  const obstacle = obstacleTo(asked);
  if (obstacle) {
    await conclude(asked, obstacle);
    return obstacle;
  }
  const { dispatchKey, orderId } = asked;
  const isOfItsOwn = isManualTicket(dispatchKey);
  if (dispatchKey && !isOfItsOwn) takenByHand.add(dispatchKey);
  const isKnown = asked.printJobId !== '' || isOfItsOwn;
  const waitingJob = isKnown ? null : await soon(fetchPendingPrintJobByDispatchKey(dispatchKey));
  const printJobId = waitingJob?.id || asked.printJobId;
  // A card asks for the whole order, but what waits may be an addition to it.
  const { kotType, version, extensionNo, kotPrinter } = waitingJob ?? asked;
  // If another device has printed the ticket, or is about to, this paper gets a key of its own.
  const isElsewhere = (await soon(claimPrintJobOnBackend(printJobId, dispatchKey))) === false;
  const ofItsOwn = {
    dispatchKey: manualDispatchKey(orderId, kotType),
    printJobId: '',
    ticketKey: dispatchKey,
    notice: MAY_COME_TWICE,
  };
  const ofJob = { kotType, version, extensionNo, kotPrinter, printJobId };
  // Only the order tells what has come out of an addition before.
  const unread = kotType === 'ADD' && {
    customerNotes: null,
    toldNotes: asked.customerNotes ?? asked.toldNotes,
  };
  const ticket = { ...asked, ...ofJob, ...unread, ...(isElsewhere && ofItsOwn) };
  const outcome = await printClaimed(ticket, undefined, (await soon(findTicket(ticket))) ?? UNKNOWN);
  if (isElsewhere || outcome !== OUTCOMES.printed) takenByHand.delete(dispatchKey);
  await conclude(ticket, outcome);
  const reported = report(ticket, outcome);
  if (outcome !== OUTCOMES.printed) await reported;
  return outcome;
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

const inTurn = limitedWork(MOST_AT_ONCE);

/**
 * Claims and prints a ticket, only so many at a time. A claim runs out after some minutes: in a long queue at a slow printer, a
 * ticket that was claimed early would lose it, and another device would print it too. But what isn't claimed soon comes out of
 * the bill printer of another till: see `isKitchenFirst`.
 */
const printInTurn = (ticket: TicketRequest): Promise<Outcome> =>
  inTurn(async () => {
    if (!isForThisDevice(ticket)) return OUTCOMES.notForThisDevice;
    // While the ticket waited, somebody may have printed it by hand.
    return (await formerOutcome(ticket)) ?? (await claimAndPrint(ticket));
  });

const HEAD_START_MS = 400;
const KITCHEN_FIRST_MS = 2_000;
/** After a gap a device hears of tickets by its next poll, for its live line comes back later. */
const PRINTED_THERE_MS = 8_000;
/** After 180 s the server gives the ticket to another device. */
const SAFE_CLAIM_MS = 150_000;
const OVERDUE_MS = 30_000;

/** The last ticket did not come out. */
let isPrinterInDoubt = false;

/**
 * Three ways, by the printer on which the sender of the dishes prints them (`kotPrinter`):
 *  - None, or another one: the ticket is claimed, then printed.
 *  - This device's: his time is over by now, or he has printed. If the dishes are on paper, nothing is claimed.
 *  - Not known yet (null), for a station's ticket that comes from its event: the job tells it, beside the claim. If it can't
 *    be read, the next poll prints the ticket.
 */
async function claimAndPrint(ticket: TicketRequest): Promise<Outcome> {
  // Other devices get a head start: one without paper would win every other ticket, and keep it from those that can print.
  if (isPrinterInDoubt) await pause(HEAD_START_MS);
  // Two tills may print in two kitchens: dishes are taken back where they came out.
  let gone = await knownOfGone(ticket);
  if (gone === 'unknown' || gone === 'taken back for others') {
    await pause(PRINTED_THERE_MS);
    // By now a ticket that was just being printed has come out here, or another device has taken it back.
    gone = await knownOfGone(ticket, { asksOthers: true });
  }
  if (gone === 'taken back') return OUTCOMES.isOut;
  if (gone !== 'to cook' && (await isKitchenFirst(ticket))) await pause(KITCHEN_FIRST_MS);
  // The printer wakes up while the server decides.
  const isSenderKnown = ticket.kotPrinter !== null;
  if (isSenderKnown && !hasSendersPrinter(ticket)) {
    void printerConnection.ensureConnected(resolveKitchenAddress());
  }
  // Mostly its sender has printed it. Without a claim, finding that out leaves more of a slow line to the other tickets.
  if (hasSendersPrinter(ticket) && (await isOutByNow(ticket).catch(() => false))) return OUTCOMES.isOut;
  const askedAt = Date.now();
  // Dishes of guests can move to another ticket until the claim, so only then it is known what theirs hold.
  const isOfStation = stationFromStaffKotDispatchKey(ticket.dispatchKey) !== null;
  const { isClaimed, found } = await (isOfStation ? claimAndFind(ticket) : claim(ticket));
  const job = found?.job;
  const senders = isSenderKnown ? null : await senderOutcome(job, isClaimed);
  if (senders) return senders;
  // A claim that can't be confirmed counts as lost: later the server gives it to the same device again.
  if (isClaimed === undefined) return (await isOverdue(ticket)) ? OUTCOMES.overdue : OUTCOMES.unanswered;
  if (!isClaimed) return OUTCOMES.claimedElsewhere;
  // No device that has printed the dishes wants it, and this one has told the kitchen.
  if (gone === 'taken back for others') return OUTCOMES.isOut;
  // Android can halt an app in the background in the middle of a ticket, and lets it go on when somebody opens it. By then
  // the claim may have run out.
  const isStillClaimed = () => msSince(askedAt) < SAFE_CLAIM_MS;
  const known = isSenderKnown || !job ? ticket : ticketOfJob(job, job.items ?? ticket.lines);
  return printClaimed(known, isStillClaimed, found && (await asClaimed(found, msSince(askedAt) > OLD_MS)));
}

const isOutByNow = async (ticket: TicketRequest): Promise<boolean> =>
  ticket.kotPrinted || (await shareOutHere(withHead(ticket, await fetchOrder(ticket.orderId)))) === 'all';

interface Claim {
  /** As `claimPrintJobOnBackend` has it. */
  isClaimed: boolean | undefined;
  found?: Findings;
}

const claim = async ({ printJobId, dispatchKey }: TicketRequest): Promise<Claim> => ({
  isClaimed: await claimPrintJobOnBackend(printJobId, dispatchKey),
});

/** A job that is read before the claim has reached the server has to be read once more. */
const CLAIM_FIRST_MS = 100;

/** On a slow line each answer takes seconds, so all that the ticket needs is asked for at once. */
async function claimAndFind(ticket: TicketRequest): Promise<Claim> {
  const claiming = claim(ticket);
  await pause(CLAIM_FIRST_MS);
  const found = await findTicket(ticket);
  return { ...(await claiming), found };
}

/** For a ticket that a station has just heard of: what comes of it if its sender prints the dishes here, or nobody can tell. */
async function senderOutcome(job: Findings['job'], isClaimed?: boolean): Promise<Outcome | null> {
  if (!job) return OUTCOMES.unread;
  if (!hasSendersPrinter(job)) return null;
  // A cancelled order is taken back wherever its ticket is claimed.
  if (isClaimed !== false) await releasePrintJobClaim(job.dispatchKey);
  return OUTCOMES.sendersTurn;
}

/** After so long one of the answers was lost, and the others may be out of date. */
const OLD_MS = 5_000;

/** A job keeps its dishes from the claim on: what was found before it, or long ago, may have been cancelled since. */
const asClaimed = async (found: Findings, isOld: boolean): Promise<Findings> =>
  found.job && (isOld || !found.job.isClaimed)
    ? { ...found, ...(await findJob(found.job.dispatchKey)) }
    : found;

/**
 * Whether devices with a kitchen printer come before this one, which has only a printer for bills. They do once for each
 * guest's ticket, unless somebody waits for it here.
 */
async function isKitchenFirst({ dispatchKey, isAwaited }: TicketRequest): Promise<boolean> {
  if (isAwaited || hasKitchenPrinter() || !isGuestTicket(dispatchKey)) return false;
  return (await LocalPrintStore.getRecord(dispatchKey)) === undefined;
}

/**
 * What the kitchen knows from this device of dishes that are to be taken back; null for every other ticket. `asksOthers`: a
 * cook's device has its own ticket for them. Told once more some seconds later, the kitchen would leave out what was ordered
 * again meanwhile.
 */
async function knownOfGone(
  { kotType, dispatchKey, orderId, lines, version }: TicketRequest,
  { asksOthers = false } = {},
) {
  if (kotType !== 'CANCEL' || !isGuestTicket(dispatchKey)) return null;
  const items = linesToPrintItems(lines);
  const known = asksOthers ? 'unknown' : await knownFromHere(orderId, items);
  if (known !== 'unknown') return known;
  // What staff have sent was noted under a key that only the order tells.
  const order = await soon(fetchOrder(orderId));
  if (!order) return known;
  const { orderKey } = ticketNamesOf(order);
  // A new order has a number of its own: what is taken back of the cancelled one is never taken for that.
  const mayBeAgain = asksOthers && statusOf(order) !== 'cancelled';
  const isBack = mayBeAgain && (await soon(isTakenBackByOthers(orderKey, items, version)));
  return isBack ? 'taken back' : knownFromHere(orderKey, items);
}

/** Whether the ticket has been failing for too long: its record keeps the time of the first failure. */
async function isOverdue({ dispatchKey }: TicketRequest): Promise<boolean> {
  const record = await LocalPrintStore.getRecord(dispatchKey);
  if (record?.status !== 'FAILED' || record.reason === OUTCOMES.sendersTurn.failure) return false;
  return msSince(record.updatedAt) > OVERDUE_MS;
}

async function printClaimed(
  claimed: TicketRequest,
  isStillClaimed = () => true,
  found?: Findings,
): Promise<Outcome> {
  const ticket = await completeClaimed(claimed, found);
  return ticket ? printComplete(ticket, isStillClaimed) : OUTCOMES.settled;
}

/** Prints a ticket that lacks nothing, without asking the server for it. */
export async function printComplete(ticket: TicketRequest, isStillClaimed = () => true): Promise<Outcome> {
  const share = isKitchenStaffUser() ? await shareOutHere(ticket).catch(() => null) : 'none';
  if (share === null) return OUTCOMES.unanswered;
  if (share === 'all' && !ticket.force) return OUTCOMES.isOut;
  const { dispatchKey, printJobId, report } = ticket;
  const isTorn = report.failureReason === BROKEN_OFF;
  await LocalPrintStore.markPrinting(dispatchKey, printJobId, { failures: report.retryCount, isTorn });
  try {
    const notice = share === 'all' ? PRINTED_AGAIN : await noticeOf(ticket, share);
    isPrinterInDoubt = !(await print({ ...ticket, notice }, isStillClaimed));
    if (!isPrinterInDoubt) return OUTCOMES.printed;
    if (isTakenOver(ticket)) return OUTCOMES.underWay;
    return isStillClaimed() ? OUTCOMES.notTaken : OUTCOMES.settled;
  } catch (error) {
    devWarn('A ticket broke off', error);
    return { ...OUTCOMES.broken, failure: error instanceof Error ? error.message : String(error) };
  }
}

/** What the kitchen has to know before it cooks. */
async function noticeOf(ticket: TicketRequest, share: PrintedShare): Promise<string> {
  const isInDoubt = (await LocalPrintStore.getRecord(ticket.dispatchKey))?.isInDoubt;
  const mayBeOut = share === 'unknown' || isInDoubt || (!ticket.force && hasSendersPrinter(ticket));
  const isReplacement = share === 'some' && !knownTicketOf(ticket).ticketKey;
  const notices = [
    isReplacement && REPLACEMENT,
    ticket.notice,
    isReminder(ticket) && DUE_NOW,
    mayBeOut && MAY_COME_TWICE,
  ];
  return [...new Set(notices.filter(Boolean))].join('. ');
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
    // For a cook, `shareOutHere` has asked: it knows which printer counts.
    asksOthers: !isKitchenStaffUser() && (await mayBeElsewhere(ticket)),
    // Any other key was claimed: then no device has printed the ticket.
    isReprint: isManualTicket(ticket.dispatchKey) && isGuestQrAutoPrintKotEnabled(),
    copies: ticket.force ? Math.max(1, ticket.copies) : 1,
    extensionNo:
      kotType === 'ADD' ? extensionNo || (qrKotExtensionNo(kotType, version) ?? undefined) : undefined,
    // By the time that the printer is free, somebody else may have signed in.
    isWanted: () => isForThisDevice(ticket) && isStillClaimed() && !isTakenOver(ticket),
    onTorn: () => void LocalPrintStore.markTorn(ticket.dispatchKey),
  });
  return success;
}

/** Does what the outcome asks for on this device: notes it and warns staff. */
async function conclude(ticket: TicketRequest, outcome: Outcome): Promise<void> {
  const { dispatchKey, printJobId } = ticket;
  if (outcome === OUTCOMES.printed) await LocalPrintStore.markPrinted(dispatchKey, printJobId);
  if (outcome.failure) {
    const failures = outcome === OUTCOMES.claimedElsewhere ? (ticket.report.retryCount ?? 0) : undefined;
    await LocalPrintStore.markFailed(dispatchKey, outcome.failure, printJobId, failures);
  }
  if (outcome.alert && isForThisDevice(ticket)) warnQrKotNotPrinted(ticket, outcome.alert);
}

/** Tells the server of the outcome. Never fails. */
async function report(ticket: TicketRequest, { answer, isNeedless, handsBack }: Outcome): Promise<void> {
  const { dispatchKey, printJobId } = ticket;
  if (handsBack) {
    const isInDoubt = (await LocalPrintStore.getRecord(dispatchKey))?.isInDoubt;
    return handBackTicket(ticket, { ...ticket.report, ...(isInDoubt && { failureReason: BROKEN_OFF }) });
  }
  if (!printJobId || (answer !== 'printed' && !isNeedless)) return;
  // The server has the sender's own ticket in its books. With this one too, a cancelled order would be taken back twice.
  const close = isNeedless || hasSendersPrinter(ticket) ? reportSuperseded : reportPrinted;
  await close(printJobId, ticket.report);
}

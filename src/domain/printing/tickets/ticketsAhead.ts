import { isCustomerQrPendingAccept } from '@/domain/orders/rules/acceptance';
import { pickSendToKitchen, statusOf } from '@/domain/orders/rules/fields';
import type { PosOrder, PosOrderItem } from '@/domain/orders/types';
import { type DineInKotRequest, printDineInKotAsync } from '@/domain/printing/dineInPrinting';
import { MAY_COME_TWICE } from '@/domain/printing/printedTickets';
import { withPatience } from '@/server/offline/patience';
import { currentAccountStamp } from '@/server/session/accountStamp';
import { entityId } from '@/utils/ids';
import { msSince } from '@/utils/msSince';
import { textOf } from '@/utils/serverValues';
import { workQueues } from '@/utils/workQueues';
import {
  findTicketAhead,
  forgetTicketAhead,
  keepTicketAhead,
  type TicketAhead,
  ticketsAhead,
} from './aheadStore';
import { buildQrKotDispatchKey, ticketKindOf } from './dispatchKeys';
import { guardedPrint, printComplete } from './guardedPrint';
import { isGuestQrAutoPrintKotEnabled } from './guestAutoPrint';
import { latestAddOn, qrKotExtensionNo } from './guestSegments';
import { LocalPrintStore } from './localPrintStore';
import { headOfOrder } from './orderHead';
import { linesBeyond, orderVersion } from './orderLines';
import { OUTCOMES, type Outcome } from './outcomes';
import {
  claimPrintJobOnBackend,
  fetchPendingPrintJobs,
  releasePrintJobClaim,
  reportPrinted,
} from './printJobs';
import { fetchOrder } from './requestCompletion';
import { POLL_REPORT, printableLines, quantityOf } from './ticketRequest';
import type { QrKotPrintPayload, ServerPrintJob, TicketRequest } from './types';

/*
 * Tickets that staff print before they accept a guest's order, or an addition to it. The server knows nothing of them, so
 * this device sees to it that the kitchen cooks what is accepted, once, and nothing else:
 *
 *    printed ── waits ······ the device renews its claim, or another one would print the ticket after the acceptance
 *       ├────── accepted ··· the server's ticket counts as printed; what the guest has added meanwhile comes out
 *       └────── refused ···· a ticket says that it is not to be prepared
 *
 * Where the server can't be asked for the ticket, the paper says that another device may print it, too.
 */

/** What waits for staff, as the ticket that it becomes when they accept it. */
interface WaitingTicket extends ReturnType<typeof headOfOrder> {
  orderId: string;
  kotType: 'NEW' | 'ADD';
  version: number;
  dispatchKey: string;
  lines: readonly PosOrderItem[];
}

/** Null: nothing waits, or nobody can tell what. */
export function waitingTicketOf(order: PosOrder): WaitingTicket | null {
  if (!isCustomerQrPendingAccept(order)) return null;
  const orderId = entityId(order);
  const isFirst = ['', 'pending'].includes(statusOf(order));
  const { items = [] } = order;
  const marked = items.filter((line) => line.awaitingGuestQrAddonAccept === true);
  const addOn = latestAddOn(order);
  const added = marked.length > 0 ? marked : (addOn?.items ?? []);
  // With a first order, all is accepted that the guest has added to it by then.
  const lines = (isFirst ? items : added).map((line) => ({ ...line, awaitingGuestQrAddonAccept: undefined }));
  if (lines.length === 0) return null;
  const kotType = isFirst ? 'NEW' : 'ADD';
  const version = isFirst ? orderVersion(order) : versionOnceAccepted(order);
  const dispatchKey = buildQrKotDispatchKey(orderId, kotType, version);
  const head = headOfOrder(order);
  const orderedAt = isFirst ? head.orderedAt : textOf(addOn?.createdAt);
  return { ...head, orderedAt, orderId, kotType, version, dispatchKey, lines };
}

/** The version that the addition gets once it is accepted: a new one if the order has changed since it was sent. */
function versionOnceAccepted(order: PosOrder): number {
  const waiting = (order.qrOrderSegments ?? []).filter((segment) => segment.pendingAccept);
  const newest = Math.max(0, ...waiting.map(({ version }) => Number(version) || 0));
  const version = orderVersion(order);
  return newest > 0 && version > newest ? version + 1 : version || newest;
}

const idsOf = (lines: readonly PosOrderItem[]) => lines.map(({ _id }) => textOf(_id)).filter(Boolean);

const inPrint = new Set<string>();

/** Keeps the ticket while `print` prints it, and follows its order from then on. */
async function followed<Result>(ticket: WaitingTicket, print: () => Promise<Result>): Promise<Result> {
  const { dispatchKey, kotType, orderId, orderLabel, tokenNumber, tableName, customerName } = ticket;
  // Stored first, for the app may end while the paper comes out.
  await keepTicketAhead({
    ...{ dispatchKey, kotType, orderId, orderLabel, tokenNumber, tableName, customerName },
    lines: printableLines(ticket.lines),
    lineIds: idsOf(ticket.lines),
    account: currentAccountStamp(),
    printedAt: Date.now(),
    acceptedAt: 0,
  });
  inPrint.add(dispatchKey);
  try {
    return await print();
  } finally {
    inPrint.delete(dispatchKey);
    // The order may have been accepted or refused meanwhile.
    void followTicketsAhead(orderId);
  }
}

/**
 * Prints what waits for staff, once. `isClaimed`: the server has given the ticket to this device; otherwise it can't be asked.
 * `isAwaited`: as for every ticket.
 */
export const printAhead = (
  ticket: WaitingTicket,
  { isClaimed, isAwaited }: { isClaimed: boolean; isAwaited: boolean },
): Promise<Outcome> =>
  followed(ticket, () =>
    guardedPrint({ ...ticket, isAwaited }, (complete) => printFollowed(complete, isClaimed)),
  );

/**
 * Without the server nobody can hold the order's own ticket back, so the paper says that another one may come. But where none
 * comes by itself, this is it.
 */
const unheardNotice = ({ kotType }: { kotType: string }): string =>
  kotType === 'NEW' && !isGuestQrAutoPrintKotEnabled() ? '' : MAY_COME_TWICE;

async function printFollowed(ticket: TicketRequest, isClaimed: boolean): Promise<Outcome> {
  const notice = isClaimed ? ticket.notice : unheardNotice(ticket);
  const outcome: Outcome = await printComplete({ ...ticket, notice });
  if (!outcome.handsBack) return outcome;
  // Staff who hear of the failure turn to another device at once, but don't wait for a server that doesn't answer.
  if (isClaimed) await withPatience(releasePrintJobClaim(ticket.dispatchKey)).catch(() => undefined);
  return { ...outcome, handsBack: undefined };
}

export async function printUnheard(ticket: DineInKotRequest & { kotType: string }): Promise<boolean> {
  const notice = unheardNotice(ticket);
  return (await printDineInKotAsync({ ...ticket, notice, kotTrigger: 'manual', asksOthers: false })).success;
}

/** Prints what waits for staff, printed before or not. `isHeard`: the server can be asked for the ticket. */
export const printAheadByHand = (
  ticket: WaitingTicket,
  { isHeard }: { isHeard: boolean },
): Promise<boolean> =>
  followed(ticket, async () => {
    if (isHeard) {
      return (await guardedPrint({ ...ticket, force: true, isAwaited: true })).answer === 'printed';
    }
    const { dispatchKey, kotType, version } = ticket;
    const extensionNo = qrKotExtensionNo(kotType, version) ?? undefined;
    const isPrinted = await printUnheard({ ...ticket, ticketKey: dispatchKey, extensionNo });
    if (isPrinted) await LocalPrintStore.markPrinted(dispatchKey);
    return isPrinted;
  });

type Fate = 'waits' | 'accepted' | 'refused';

function fateOf({ kotType, lineIds }: TicketAhead, order: PosOrder): Fate {
  const isCancelled = ['cancelled', 'canceled', 'rejected', 'declined'].includes(statusOf(order));
  if (kotType === 'NEW') {
    if (isCancelled) return pickSendToKitchen(order) ? 'accepted' : 'refused';
    return waitingTicketOf(order)?.kotType === 'NEW' ? 'waits' : 'accepted';
  }
  // A refused addition leaves none of its lines in the order.
  const left = (order.items ?? []).filter((line) => lineIds.includes(textOf(line._id)));
  if (left.length === 0) return 'refused';
  if (!left.some((line) => line.awaitingGuestQrAddonAccept)) return 'accepted';
  return isCancelled ? 'refused' : 'waits';
}

const CHECK_GAP_MS = 20_000;

const checkedAt = new Map<string, number>();
const inTurn = workQueues();
/** Those that haven't begun yet: one is enough for all who ask meanwhile. */
const nextChecks = new Map<string, Promise<void>>();

/** Looks what became of the orders. Named ones are looked at at once, the others every now and then. */
export async function followTicketsAhead(orderId = ''): Promise<void> {
  const isRecent = ({ dispatchKey }: TicketAhead) => msSince(checkedAt.get(dispatchKey) ?? 0) < CHECK_GAP_MS;
  const tickets = (await ticketsAhead(orderId)).filter((ticket) => orderId || !isRecent(ticket));
  await Promise.all(tickets.map(({ dispatchKey }) => checkNext(dispatchKey)));
}

function checkNext(dispatchKey: string): Promise<void> {
  const check = async () => {
    nextChecks.delete(dispatchKey);
    const ticket = await findTicketAhead(dispatchKey);
    if (!ticket || inPrint.has(dispatchKey)) return;
    checkedAt.set(dispatchKey, Date.now());
    if (await isSettled(ticket)) await forgetTicketAhead(dispatchKey);
  };
  const next = nextChecks.get(dispatchKey) ?? inTurn(dispatchKey, check);
  nextChecks.set(dispatchKey, next);
  return next;
}

/** False while a ticket that was printed before its acceptance still has to be settled: it must not print by itself too. */
export async function isFreeOfTicketsAhead({
  orderId = '',
  dispatchKey = '',
  kotType,
}: Pick<QrKotPrintPayload, 'orderId' | 'dispatchKey' | 'kotType'>): Promise<boolean> {
  // The server may list its dishes under another key, but of the same kind.
  const isAhead = orderId
    ? (await ticketsAhead(orderId)).some((ticket) => ticket.kotType === ticketKindOf(kotType))
    : await findTicketAhead(dispatchKey);
  if (!isAhead) return true;
  await followTicketsAhead(orderId);
  return !(await findTicketAhead(dispatchKey));
}

async function isSettled(ticket: TicketAhead): Promise<boolean> {
  const record = await LocalPrintStore.getRecord(ticket.dispatchKey);
  // Nothing came out here, or another device has printed it: then that one follows the order.
  if (record?.status !== 'PRINTED' && record?.status !== 'PRINTING') return true;
  // Renews the claim, so that no other device prints the ticket meanwhile.
  const isClaimed = await claimPrintJobOnBackend('', ticket.dispatchKey);
  if (isClaimed === undefined) return false;
  const order = await fetchOrder(ticket.orderId);
  if (!order) return false;
  const fate = fateOf(ticket, order);
  if (fate === 'refused') return isTakenBack(ticket);
  if (fate === 'waits') return keepsWaiting(ticket, order);
  // If the app ended while it printed, nobody knows whether the ticket came out: the server's ticket is printed then.
  return record.status === 'PRINTING' || isCounted(ticket, isClaimed);
}

async function isTakenBack(ticket: TicketAhead): Promise<boolean> {
  const dispatchKey = `${ticket.dispatchKey}:CANCEL`;
  const outcome = await guardedPrint({ ...ticket, dispatchKey, kotType: 'CANCEL', customerNotes: '' });
  return outcome.answer === 'printed' || outcome === OUTCOMES.claimedElsewhere;
}

async function keepsWaiting(ticket: TicketAhead, order: PosOrder): Promise<false> {
  const waiting = waitingTicketOf(order);
  // Somebody has changed the order, so the addition will get another key.
  if (waiting && holdsLines(waiting.lines, ticket)) await noteUnder(waiting.dispatchKey, ticket);
  return false;
}

const holdsLines = (lines: readonly PosOrderItem[], { lineIds }: TicketAhead) =>
  lineIds.length > 0 && lineIds.every((id) => idsOf(lines).includes(id));

async function noteUnder(dispatchKey: string, ticket: TicketAhead): Promise<void> {
  if (dispatchKey === ticket.dispatchKey) return;
  await claimPrintJobOnBackend('', dispatchKey);
  // Until it counts as printed, nobody must take it for one that never came out.
  inPrint.add(dispatchKey);
  await keepTicketAhead({ ...ticket, dispatchKey }, ticket.dispatchKey);
  await LocalPrintStore.markPrinted(dispatchKey);
  inPrint.delete(dispatchKey);
}

/** What the server lists for the accepted dishes; null for nothing. Rejects when it can't be asked. */
async function jobOf(ticket: TicketAhead): Promise<ServerPrintJob | null> {
  const { orderId, dispatchKey, kotType } = ticket;
  const jobs = await fetchPendingPrintJobs({ orderId });
  const isSame = (job: ServerPrintJob) => job.kotType === kotType && holdsLines(job.items ?? [], ticket);
  return jobs.find((job) => job.dispatchKey === dispatchKey) ?? jobs.find(isSame) ?? null;
}

/** How long the server may take to list the ticket after the acceptance. */
const LISTED_WITHIN_MS = 60_000;

async function isCounted(ticket: TicketAhead, isClaimed: boolean): Promise<boolean> {
  const { dispatchKey, acceptedAt } = ticket;
  const job = await jobOf(ticket).catch(() => undefined);
  if (job === undefined) return false;
  if (job === null) {
    if (!acceptedAt) await keepTicketAhead({ ...ticket, acceptedAt: Date.now() });
    return acceptedAt > 0 && msSince(acceptedAt) > LISTED_WITHIN_MS;
  }
  if (job.dispatchKey !== dispatchKey) {
    await noteUnder(job.dispatchKey, ticket);
    return false;
  }
  // Another device is printing it, with all that has been added.
  if (!isClaimed) return false;
  const lines = printableLines(job.items);
  const count = (list: readonly PosOrderItem[]) => list.reduce((sum, line) => sum + quantityOf(line), 0);
  if (count(lines) > count(ticket.lines)) {
    const added = linesBeyond(lines, ticket.lines);
    const rest = { ...ticket, dispatchKey: `${dispatchKey}:ADDED`, kotType: 'ADD', customerNotes: null };
    if ((await guardedPrint({ ...rest, lines: added })).answer !== 'printed') return false;
  }
  await reportPrinted(job.id, POLL_REPORT);
  return true;
}

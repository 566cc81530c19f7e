import { isCustomerQrPendingAccept } from '@/domain/orders/rules/acceptance';
import { pickSendToKitchen, statusOf } from '@/domain/orders/rules/fields';
import type { PosOrder, PosOrderItem } from '@/domain/orders/types';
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
import { buildQrKotDispatchKey } from './dispatchKeys';
import { guardedPrint } from './guardedPrint';
import { latestAddOn } from './guestSegments';
import { LocalPrintStore } from './localPrintStore';
import { headOfOrder } from './orderHead';
import { linesBeyond, orderVersion } from './orderLines';
import { OUTCOMES, type Outcome } from './outcomes';
import { claimPrintJobOnBackend, fetchPendingPrintJobByDispatchKey, reportPrinted } from './printJobs';
import { fetchOrder } from './requestCompletion';
import { POLL_REPORT, printableLines, quantityOf } from './ticketRequest';

/*
 * Tickets that staff print before they accept a guest's order, or an addition to it. The server knows nothing of them, so
 * this device sees to it that the kitchen cooks what is accepted, once, and nothing else:
 *
 *    printed ── waits ······ the device renews its claim, or another one would print the ticket after the acceptance
 *       ├────── accepted ··· the server's ticket counts as printed; what the guest has added meanwhile comes out
 *       └────── refused ···· a ticket says that it is not to be prepared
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

/** Prints what waits for staff. `force`: printed before or not. */
export async function printAhead(ticket: WaitingTicket, { force }: { force: boolean }): Promise<Outcome> {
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
    return await guardedPrint({ ...ticket, force, isAwaited: true });
  } finally {
    inPrint.delete(dispatchKey);
    // The order may have been accepted or refused meanwhile.
    void followTicketsAhead(orderId);
  }
}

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

/** Looks what became of the orders. Named ones are looked at at once, the others every now and then. */
export async function followTicketsAhead(orderId = ''): Promise<void> {
  const tickets = await ticketsAhead(orderId);
  await Promise.all(
    tickets.map(({ dispatchKey }) =>
      inTurn(dispatchKey, async () => {
        const isRecent = msSince(checkedAt.get(dispatchKey) ?? 0) < CHECK_GAP_MS;
        const ticket = await findTicketAhead(dispatchKey);
        if (!ticket || inPrint.has(dispatchKey) || (isRecent && !orderId)) return;
        checkedAt.set(dispatchKey, Date.now());
        if (await isSettled(ticket)) await forgetTicketAhead(dispatchKey);
      }),
    ),
  );
}

/** False while a ticket that was printed before its acceptance still has to be settled: it must not print by itself too. */
export async function isFreeOfTicketsAhead(orderId: string, dispatchKey: string): Promise<boolean> {
  if (!(await findTicketAhead(dispatchKey))) return true;
  await followTicketsAhead(orderId);
  return !(await findTicketAhead(dispatchKey));
}

async function isSettled(ticket: TicketAhead): Promise<boolean> {
  const record = await LocalPrintStore.getRecord(ticket.dispatchKey);
  // Nothing came out here, or another device has printed it: then that one follows the order.
  if (record?.status !== 'PRINTED' && record?.status !== 'PRINTING') return true;
  // Renews the claim, so that no other device prints the ticket meanwhile.
  await claimPrintJobOnBackend('', ticket.dispatchKey);
  const order = await fetchOrder(ticket.orderId);
  if (!order) return false;
  const fate = fateOf(ticket, order);
  if (fate === 'refused') return isTakenBack(ticket);
  if (fate === 'waits') return keepsWaiting(ticket, order);
  // If the app ended while it printed, nobody knows whether the ticket came out: the server's ticket is printed then.
  return record.status === 'PRINTING' || isCounted(ticket);
}

async function isTakenBack(ticket: TicketAhead): Promise<boolean> {
  const dispatchKey = `${ticket.dispatchKey}:CANCEL`;
  const outcome = await guardedPrint({ ...ticket, dispatchKey, kotType: 'CANCEL', customerNotes: '' });
  return outcome.answer === 'printed' || outcome === OUTCOMES.claimedElsewhere;
}

async function keepsWaiting(ticket: TicketAhead, order: PosOrder): Promise<false> {
  const waiting = waitingTicketOf(order);
  const isSame = waiting && String(idsOf(waiting.lines)) === String(ticket.lineIds);
  if (!isSame || waiting.dispatchKey === ticket.dispatchKey) return false;
  // Staff have changed the order, so the addition will get another key: the ticket is noted under that one.
  const { dispatchKey } = waiting;
  await claimPrintJobOnBackend('', dispatchKey);
  await LocalPrintStore.markPrinted(dispatchKey);
  await keepTicketAhead({ ...ticket, dispatchKey }, ticket.dispatchKey);
  return false;
}

/** How long the server may take to list the ticket after the acceptance. */
const LISTED_WITHIN_MS = 60_000;

async function isCounted(ticket: TicketAhead): Promise<boolean> {
  const { dispatchKey, acceptedAt } = ticket;
  const job = await fetchPendingPrintJobByDispatchKey(dispatchKey).catch(() => undefined);
  if (job === undefined) return false;
  if (job === null) {
    if (!acceptedAt) await keepTicketAhead({ ...ticket, acceptedAt: Date.now() });
    return acceptedAt > 0 && msSince(acceptedAt) > LISTED_WITHIN_MS;
  }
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

import type { PosOrder, PosOrderItem } from '@/domain/orders/types';
import { isServerReached } from '@/server/offline/askServer';
import { hasInternet } from '@/server/offline/internet';
import { msSince } from '@/utils/msSince';
import { pause } from '@/utils/pause';
import { isRecord, textOf } from '@/utils/serverValues';
import { hasTicketPrinter } from './deviceRules';
import { buildQrKotDispatchKey, manualDispatchKey } from './dispatchKeys';
import { guardedPrint } from './guardedPrint';
import { latestAddOn, qrKotExtensionNo } from './guestSegments';
import { LocalPrintStore } from './localPrintStore';
import { headOfOrder } from './orderHead';
import { deltaItemsFromLastPrinted, orderVersion } from './orderLines';
import { OUTCOMES } from './outcomes';
import { claimPrintJobOnBackend } from './printJobs';
import { expectPrintJobs, processPendingPrintJobs } from './queueManager';
import { enrichQrKotPayloadIfNeeded, fetchOrder } from './requestCompletion';
import { itemsToCook } from './ticketRequest';
import {
  isFreeOfTicketsAhead,
  printAhead,
  printAheadByHand,
  printUnheard,
  waitingTicketOf,
} from './ticketsAhead';
import type { PrintAnswer, QrKotDispatchKey, QrKotPrintPayload } from './types';
import { printInPlaceOfWaiting } from './waitingTickets';

const EVENT_REPORT = {
  printerChannel: 'android_socket_fallback',
  failureReason: 'ANDROID_SOCKET_FALLBACK_FAILED',
};

async function printNow(ticket: QrKotPrintPayload): Promise<PrintAnswer> {
  const isFree = ticket.force || (await isFreeOfTicketsAhead(ticket));
  const { answer } = isFree ? await guardedPrint(ticket) : OUTCOMES.underWay;
  if (answer !== 'printed') expectPrintJobs();
  return answer;
}

/**
 * Prints a ticket of which the caller knows everything; true when it is on paper, now or since earlier. With `force` it
 * comes out in any case: that is what a KOT button asks for.
 */
export const runQrKotPrint = async (ticket: QrKotPrintPayload): Promise<boolean> =>
  (await printNow({ ...ticket, isAwaited: ticket.force })) === 'printed';

/** Prints a ticket that the server announces by push message or socket, or that a notification's button asks for. */
export async function handleServerKotPrintRequest(request: QrKotPrintPayload): Promise<PrintAnswer> {
  if (!isRecord(request)) return 'skipped';
  return printNow({ ...(await enrichQrKotPayloadIfNeeded(request)), report: EVENT_REPORT });
}

/** Prints what a guest added to an order, from the event that tells of it. */
export async function printQrAddOnKotDirect(event: QrKotPrintPayload): Promise<void> {
  if (!textOf(event?.orderId)) return;
  const ticket = await enrichQrKotPayloadIfNeeded({ ...event, kotType: 'ADD' });
  // Without its key nobody could tell later that it has been printed.
  if (ticket.dispatchKey) await printNow(ticket);
}

export interface OrderPrintOptions {
  /** "delta": what is not on paper yet. "new": the whole order. */
  mode?: 'delta' | 'new';
  reason?: string;
  /** The order as the screen shows it: printed when the server can't tell more. */
  shown?: PosOrder | null;
}

/** As `fetchOrder`, but on a dead line it gives up after two seconds at most. */
async function fetchSoon(orderId: string): Promise<PosOrder | null | undefined> {
  if (!hasInternet()) return undefined;
  const order = fetchOrder(orderId);
  return Promise.race([order, isServerReached().then((isReached) => (isReached ? order : undefined))]);
}

/** The KOT button of a guest's order: a paper each time, printed before or not. True when it came out. */
export async function printQrOrderKotById(
  orderId: string,
  { mode = 'delta', reason, shown }: OrderPrintOptions = {},
): Promise<boolean> {
  const id = textOf(orderId);
  const found = await (shown ? fetchSoon(id) : fetchOrder(id));
  const order = found === undefined ? shown : found;
  if (!order) return false;
  const waiting = waitingTicketOf(order);
  if (waiting && (mode === 'delta' || waiting.kotType === 'NEW')) {
    return printAheadByHand(waiting, { isHeard: !!found });
  }
  const added = mode === 'delta' ? addedItems(order) : [];
  const isDelta = added.length > 0;
  const kotType = isDelta ? 'ADD' : 'NEW';
  const version = (isDelta && orderVersion(order)) || undefined;
  const addOn = latestAddOn(order);
  const items = isDelta ? added : itemsToCook(order.items);
  if (items.length === 0) return false;
  const ticket = {
    ...headOfOrder(order),
    ...(isDelta && {
      orderedAt: textOf(addOn?.createdAt),
      // If the addition's own ticket is printed too, it is recognised as the same.
      ticketKey: buildQrKotDispatchKey(id, kotType, Number(addOn?.version) || version),
      ordered: order.items,
    }),
    isWhole: !isDelta,
    orderId: id,
    kotType,
    dispatchKey: manualDispatchKey(id, kotType),
    lines: items,
    version,
    extensionNo: qrKotExtensionNo(kotType, version) ?? undefined,
    reason,
    force: true,
    isAwaited: true,
  };
  if (!found) return printUnheard(ticket);
  return printInPlaceOfWaiting(id, items, async () => (await guardedPrint(ticket)).answer === 'printed');
}

/** What is not on paper yet; when all of it is, what a guest added last. Empty: only the whole order is left to print. */
function addedItems(order: PosOrder): readonly PosOrderItem[] {
  const version = orderVersion(order) || undefined;
  const unprinted = itemsToCook(deltaItemsFromLastPrinted(order, { kotType: 'ADD', version }));
  return unprinted.length > 0 ? unprinted : itemsToCook(latestAddOn(order)?.items);
}

const ORDER_PATIENCE_MS = 2_000;
const CLAIM_PATIENCE_MS = 8_000;
const CLAIM_PAUSE_MS = 500;
const ELSEWHERE_PATIENCE_MS = 3_000;
const ELSEWHERE_PAUSE_MS = 1_000;

/** As `claimPrintJobOnBackend`, for staff who wait: undefined after 8 s, and at once without internet. */
async function claimSoon(dispatchKey: QrKotDispatchKey): Promise<boolean | undefined> {
  const askedAt = Date.now();
  const tooLate = pause(CLAIM_PATIENCE_MS);
  while (hasInternet() && msSince(askedAt) < CLAIM_PATIENCE_MS) {
    const isClaimed = await Promise.race([claimPrintJobOnBackend('', dispatchKey), tooLate]);
    if (typeof isClaimed === 'boolean') return isClaimed;
    // Some lines lose single requests.
    await pause(CLAIM_PAUSE_MS);
  }
  return undefined;
}

/**
 * Prints a guest's order before staff accept it. `shown`: the order as the screen knows it, for a server that takes its time.
 * Resolves with the order as it was printed, for just that is to be accepted. Also when no ticket is needed: the kitchen has
 * it, or the order doesn't wait for its first acceptance any more (an addition has a ticket of its own, which the server
 * lists). Null: the screen tells staff, who can try again or reject the order.
 */
export async function printQrOrderKotOnAccept(
  orderId: string,
  shown?: PosOrder | null,
): Promise<PosOrder | null> {
  const id = textOf(orderId);
  const dispatchKey = buildQrKotDispatchKey(id);
  const askedAt = Date.now();
  while (hasTicketPrinter()) {
    const fetched = fetchOrder(id);
    const patience = pause(hasInternet() ? ORDER_PATIENCE_MS : 0);
    const isClaimed = await claimSoon(dispatchKey);
    const found = await (shown ? Promise.race([fetched, patience]) : fetched);
    const order = found === undefined ? shown : found;
    if (!order) return null;
    const ticket = waitingTicketOf(order);
    if (ticket?.kotType !== 'NEW') {
      // Somebody else has accepted it. This device may have got the claim before his did, and then it prints the ticket.
      expectPrintJobs();
      return order;
    }
    // The claim was renewed: had it run out, another device would print the ticket when the order is accepted.
    if (await LocalPrintStore.isPrinted(dispatchKey)) return order;
    const outcome =
      isClaimed === false
        ? OUTCOMES.claimedElsewhere
        : await printAhead(ticket, { isClaimed: isClaimed === true, isAwaited: true });
    const isInOtherHands = outcome === OUTCOMES.claimedElsewhere || outcome === OUTCOMES.underWay;
    if (!isInOtherHands) return outcome.answer === 'printed' ? order : null;
    // Another device has the ticket. Mostly it is printing it, and accepts the order a moment later. If it can't, the ticket
    // prints by itself after the acceptance.
    if (msSince(askedAt) >= ELSEWHERE_PATIENCE_MS) return order;
    await pause(ELSEWHERE_PAUSE_MS);
  }
  return null;
}

/**
 * Prints what a guest adds to an order when staff accept it without internet: until the line is back, the server can't have
 * any device print it. False when the kitchen gets no ticket now.
 */
export async function printAdditionUnheard(order: PosOrder): Promise<boolean> {
  const ticket = waitingTicketOf(order);
  if (ticket?.kotType !== 'ADD' || !hasTicketPrinter()) return false;
  const outcome = await printAhead(ticket, { isClaimed: false, isAwaited: false });
  return outcome.answer === 'printed' || outcome === OUTCOMES.underWay;
}

const RECONCILE_GAP_MS = 10_000;

let lastReconcileAt = Number.NEGATIVE_INFINITY;

/** Looks for tickets that were missed while the connection was down or the app away; every 10 s at most. */
export async function reconcileMissedQrKots(reason = 'reconcile_missed_qr_kots'): Promise<void> {
  if (msSince(lastReconcileAt) < RECONCILE_GAP_MS) return;
  lastReconcileAt = Date.now();
  await processPendingPrintJobs(reason);
}

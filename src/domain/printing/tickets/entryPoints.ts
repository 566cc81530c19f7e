import type { PosOrder, PosOrderItem } from '@/domain/orders/types';
import { entityId } from '@/utils/ids';
import { isRecord, textOf } from '@/utils/serverValues';
import { buildQrKotDispatchKey, manualDispatchKey } from './dispatchKeys';
import { guardedPrint } from './guardedPrint';
import { latestAddonSegmentItems, qrKotExtensionNo } from './guestSegments';
import { LocalPrintStore } from './localPrintStore';
import { deltaItemsFromLastPrinted, orderVersion, tableNameFromOrder } from './orderLines';
import { claimPrintJobOnBackend } from './printJobs';
import { expectPrintJobs, processPendingPrintJobs } from './queueManager';
import { enrichQrKotPayloadIfNeeded, fetchOrder } from './requestCompletion';
import { itemsToCook, printableLines } from './ticketRequest';
import type { PrintAnswer, QrKotPrintPayload } from './types';
import { printInPlaceOfWaiting } from './waitingTickets';

const EVENT_REPORT = {
  printerChannel: 'android_socket_fallback',
  failureReason: 'ANDROID_SOCKET_FALLBACK_FAILED',
};

async function printNow(ticket: QrKotPrintPayload): Promise<PrintAnswer> {
  const { answer } = await guardedPrint(ticket);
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
  // Without its key nobody could tell that it has been printed.
  if (ticket.dispatchKey) await printNow(ticket);
}

export interface OrderPrintOptions {
  /** "delta": what is not on paper yet. "new": the whole order. */
  mode?: 'delta' | 'new';
  reason?: string;
}

/** The KOT button of a guest's order: a paper each time, printed before or not. True when it came out. */
export async function printQrOrderKotById(
  orderId: string,
  { mode = 'delta', reason }: OrderPrintOptions = {},
): Promise<boolean> {
  const id = textOf(orderId);
  const order = await fetchOrder(id);
  if (!order) return false;
  const isDelta = mode === 'delta';
  const kotType = isDelta ? 'ADD' : 'NEW';
  const version = (isDelta && orderVersion(order)) || undefined;
  const items = isDelta ? unprintedItems(order, version) : itemsToCook(order.items);
  if (items.length === 0) return false;
  const ticket = {
    ...ticketOf(order, id),
    kotType,
    dispatchKey: manualDispatchKey(id, kotType),
    lines: items,
    version,
    extensionNo: qrKotExtensionNo(kotType, version) ?? undefined,
    reason,
    force: true,
    isAwaited: true,
  };
  return printInPlaceOfWaiting(id, items, async () => (await guardedPrint(ticket)).answer === 'printed');
}

/** What is not on paper yet; when all of it is, what a guest added last, else the whole order. */
function unprintedItems(order: PosOrder, version: number | undefined): readonly PosOrderItem[] {
  const sources = [
    deltaItemsFromLastPrinted(order, { kotType: 'ADD', version }),
    latestAddonSegmentItems(order),
    order.items,
  ];
  return sources.map(itemsToCook).find((items) => items.length > 0) ?? [];
}

const ticketOf = (order: PosOrder, id: string): QrKotPrintPayload => ({
  orderId: entityId(order) || id,
  orderNumber: order.orderNumber,
  tableName: tableNameFromOrder(order),
  customerName: order.customerName,
  customerNotes: textOf(order.customerNotes),
});

/**
 * Prints a guest's order before staff accept it; true when the kitchen has the ticket, now or since earlier. The screen
 * tells of a failure, and staff try again: they may reject the order instead.
 */
export async function printQrOrderKotOnAccept(orderId: string): Promise<boolean> {
  const order = await fetchOrder(textOf(orderId));
  const id = entityId(order).trim();
  if (!order || !id) return false;
  const dispatchKey = buildQrKotDispatchKey(id);
  if (await LocalPrintStore.isPrinted(dispatchKey)) {
    // The claim may have run out since, and once the order is accepted all devices hear of the ticket.
    await claimPrintJobOnBackend('', dispatchKey);
    return true;
  }
  const lines = printableLines(order.items);
  if (lines.length === 0) return false;
  const ticket = { ...ticketOf(order, id), dispatchKey, lines, isAwaited: true };
  return (await guardedPrint(ticket)).answer === 'printed';
}

const RECONCILE_GAP_MS = 10_000;

let lastReconcileAt = Number.NEGATIVE_INFINITY;

/** Looks for tickets that were missed while the connection was down or the app away; every 10 s at most. */
export async function reconcileMissedQrKots(reason = 'reconcile_missed_qr_kots'): Promise<void> {
  if (Math.abs(Date.now() - lastReconcileAt) < RECONCILE_GAP_MS) return;
  lastReconcileAt = Date.now();
  await processPendingPrintJobs(reason);
}

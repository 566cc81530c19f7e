import { textOf } from '@/domain/orders/rules/fields';
import type { PosOrder } from '@/domain/orders/types';
import { entityId } from '@/utils/ids';
import { isRecord } from '@/utils/serverValues';
import { buildQrKotDispatchKey, manualDispatchKey } from './dispatchKeys';
import {
  cancelQrKotEscalation,
  escalateQrKotPrint,
  runQrKotPrint,
  runQrKotPrintDetailed,
} from './escalations';
import { guardedPrint } from './guardedPrint';
import { latestAddonSegmentItems, qrKotExtensionNo } from './guestSegments';
import { LocalPrintStore } from './localPrintStore';
import { deltaItemsFromLastPrinted, orderVersion, tableNameFromOrder } from './orderLines';
import { processPendingPrintJobs } from './queueManager';
import { enrichQrKotPayloadIfNeeded, fetchOrder } from './requestCompletion';
import { printableLines } from './ticketRequest';
import type { PrintAnswer, QrKotPrintPayload } from './types';

const EVENT_REPORT = {
  printerChannel: 'android_socket_fallback',
  failureReason: 'ANDROID_SOCKET_FALLBACK_FAILED',
};

/** Prints a ticket that the server announces by push message or socket, or that a notification's button asks for. */
export async function handleServerKotPrintRequest(request: QrKotPrintPayload): Promise<PrintAnswer> {
  if (!isRecord(request)) return 'skipped';
  const ticket = { ...(await enrichQrKotPayloadIfNeeded(request)), report: EVENT_REPORT };
  const { answer } = await guardedPrint(ticket);
  if (answer === 'printed') cancelQrKotEscalation(ticket.dispatchKey);
  else escalateQrKotPrint(ticket, ticket.dispatchKey, 'fcm_handler_recovery');
  return answer;
}

/** Prints what a guest added to an order, from the event that tells of it. */
export async function printQrAddOnKotDirectDetailed(event: QrKotPrintPayload): Promise<PrintAnswer> {
  if (!textOf(event?.orderId)) return 'skipped';
  const ticket = await enrichQrKotPayloadIfNeeded({ ...event, kotType: 'ADD' });
  if (!ticket.dispatchKey) return 'failed';
  return runQrKotPrintDetailed({ ...ticket, reason: 'orderAddOn_direct' });
}

export async function printQrAddOnKotDirect(event: QrKotPrintPayload): Promise<void> {
  await printQrAddOnKotDirectDetailed(event);
}

export interface OrderPrintOptions {
  /** "delta": what is not on paper yet. "new": the whole order. */
  mode?: 'delta' | 'new';
  reason?: string;
  /** A paper of its own, whether or not the ticket was printed before. */
  reprint?: boolean;
}

/** Prints an order's ticket for staff; true when it came out. */
export async function printQrOrderKotById(
  orderId: string,
  { mode = 'delta', reason, reprint = false }: OrderPrintOptions = {},
): Promise<boolean> {
  const id = textOf(orderId);
  const order = await fetchOrder(id);
  if (!order) return false;
  const isDelta = mode === 'delta';
  const kotType = isDelta ? 'ADD' : 'NEW';
  const version = (isDelta && orderVersion(order)) || undefined;
  const lines = isDelta ? unprintedLines(order, version) : printableLines(order.items);
  if (lines.length === 0) return false;
  return runQrKotPrint({
    ...ticketOf(order, id),
    kotType,
    dispatchKey: reprint ? manualDispatchKey(id, kotType) : buildQrKotDispatchKey(id, kotType, version),
    lines,
    version,
    extensionNo: qrKotExtensionNo(kotType, version) ?? undefined,
    reason: reason || `manual_${reprint ? 'reprint_' : ''}${mode}`,
    force: reprint,
  });
}

/** What is not on paper yet; when all of it is, what a guest added last, else the whole order. */
function unprintedLines(order: PosOrder, version: number | undefined) {
  const sources = [
    deltaItemsFromLastPrinted(order, { kotType: 'ADD', version }),
    latestAddonSegmentItems(order),
    order.items,
  ];
  return sources.map(printableLines).find((lines) => lines.length > 0) ?? [];
}

const ticketOf = (order: PosOrder, id: string): QrKotPrintPayload => ({
  orderId: entityId(order) || id,
  orderNumber: order.orderNumber,
  tableName: tableNameFromOrder(order),
  customerName: order.customerName,
});

/** Prints a guest's order before staff accept it; true when the kitchen has the ticket, now or since earlier. */
export async function printQrOrderKotOnAccept(orderId: string): Promise<boolean> {
  const order = await fetchOrder(textOf(orderId));
  const id = entityId(order).trim();
  if (!order || !id) return false;
  const dispatchKey = buildQrKotDispatchKey(id);
  if (await LocalPrintStore.isPrinted(dispatchKey)) return true;
  const lines = printableLines(order.items);
  if (lines.length === 0) return false;
  return runQrKotPrint({ ...ticketOf(order, id), dispatchKey, lines, reason: 'manual_accept_print_first' });
}

const RECONCILE_GAP_MS = 10_000;

let lastReconcileAt = Number.NEGATIVE_INFINITY;

/** Looks for tickets that were missed while the connection was down or the app away; every 10 s at most. */
export async function reconcileMissedQrKots(reason = 'reconcile_missed_qr_kots'): Promise<void> {
  if (Math.abs(Date.now() - lastReconcileAt) < RECONCILE_GAP_MS) return;
  lastReconcileAt = Date.now();
  await processPendingPrintJobs(reason);
}

import {
  handleServerKotPrintRequest,
  printQrAddOnKotDirect,
  type QrKotPrintPayload,
  triggerImmediatePendingPrintJobs,
} from '@/domain/printing/tickets';
import { ticketTableName } from '@/domain/printing/tickets/orderHead';
import { announceQrOrderAddOn } from '@/domain/voice/orderAnnouncements';
import { useAuthStore } from '@/server/session/authStore';
import { isOwnDoing } from '@/server/session/authUser';
import { isRecord, textOf, type UnknownRecord } from '@/utils/serverValues';
import { alertWaiters, callWaiters, callWaitersToAddition, isAtBoard, tellTicket } from './notices';
import { refreshOrdersSoon } from './refresh';

/* Kitchen tickets. Whether this device prints one, and that it comes out once, is for the ticket engine to know. */

const isSelfOriginPayload = (payload: UnknownRecord) => isOwnDoing(payload, useAuthStore.getState().user);

const readTicket = (payload: UnknownRecord) => ({
  orderId: textOf(payload.orderId),
  dispatchKey: textOf(payload.dispatchKey),
  tableName: ticketTableName(payload.tableName),
  version: Number(payload.version) || undefined,
});

const targetOf = ({ orderId, dispatchKey }: { orderId: string; dispatchKey: string }) => ({
  orderId: orderId || undefined,
  dispatchKey: dispatchKey || undefined,
});

/** Lines were added to an order. */
export function handleOrderAddOn(payload: unknown): void {
  if (!isRecord(payload)) {
    refreshOrdersSoon();
    return;
  }
  // The order itself comes with an event of its own.
  const ticket = readTicket(payload);
  const { orderId, dispatchKey } = ticket;
  // Staff have printed what they added themselves.
  const isOfStaff = payload.staffLocalKot === true || textOf(payload.origin).toLowerCase() === 'staff_pos';
  if (isOfStaff || isSelfOriginPayload(payload)) return;
  const isForCooks = textOf(payload.voiceAudience).toLowerCase() === 'kitchen_staff';
  if (isForCooks === isAtBoard()) {
    void announceQrOrderAddOn({
      ...ticket,
      dispatchKey: dispatchKey || orderId,
      addOnItems: payload.addOnItems,
    });
  }
  triggerImmediatePendingPrintJobs('orderAddOn_immediate', targetOf(ticket));
  void printQrAddOnKotDirect(payload as QrKotPrintPayload);
}

export function handleKotPrintRequested(payload: unknown): void {
  if (!isRecord(payload)) return;
  void handleServerKotPrintRequest({ ...payload, reason: 'kotPrintRequested_socket_fast_path' });
}

/** The server sends a ticket again that nobody has printed: staff have been alerted. */
function isPrintOnlyRetryPayload({ reason, deliveryMode, suppressUserAlert }: UnknownRecord): boolean {
  return (
    /renotify|retry|stuck/i.test(textOf(reason)) ||
    textOf(deliveryMode).toLowerCase() === 'retry' ||
    textOf(suppressUserAlert).toLowerCase() === 'true'
  );
}

export function handleQrKotJobReady(payload: unknown): void {
  if (!isRecord(payload)) return;
  void handleServerKotPrintRequest({ ...payload, reason: 'qrKotJobReady_socket_fast_path' });
  const ticket = readTicket(payload);
  if (!isPrintOnlyRetryPayload(payload) && !isSelfOriginPayload(payload)) announceTicket(payload);
  triggerImmediatePendingPrintJobs('qrKotJobReady', targetOf(ticket));
}

function announceTicket(payload: UnknownRecord): void {
  const ticket = readTicket(payload);
  const { orderId, tableName } = ticket;
  const { lines, addOnItems } = payload;
  const kind = textOf(payload.kotType).toUpperCase();
  // Dishes were taken back: nobody has to be called.
  if (kind === 'CANCEL') return;
  if (kind === 'ADD') {
    callWaitersToAddition({ ...ticket, addOnItems: Array.isArray(addOnItems) ? addOnItems : lines });
  } else if (orderId) {
    alertWaiters(orderId);
    tellTicket(orderId, tableName, textOf(payload.orderNumber));
    callWaiters({
      _id: orderId,
      customerTableQrOrder: true,
      status: 'confirmed',
      orderType: 'dine-in',
      customerName: textOf(payload.customerName) || undefined,
      table: { tableNumber: tableName },
      items: Array.isArray(lines) ? lines : [],
    });
  }
}

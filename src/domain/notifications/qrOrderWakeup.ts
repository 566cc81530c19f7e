import { push } from '@/platform/push';
import { devWarn } from '@/platform/telemetry';
import type { PushMessage } from '@/platform/types';
import { readServerData } from '@/server/http/readServerData';
import { AuthSessionManager } from '@/server/session/AuthSessionManager';
import { useAuthStore } from '@/server/session/authStore';
import { isOwnDoing } from '@/server/session/authUser';
import { isKitchenStaffUser } from '@/server/session/roles';
import { type QrPrintRequest, startupSlots } from '@/server/session/startupSlots';
import { parseJson } from '@/utils/parseJson';
import { isRecord } from '@/utils/serverValues';

/** The fields of a push message about a guest's order. All are texts; any may be missing. */
export type QrOrderPushData = Partial<
  Record<
    | 'type'
    | 'legacyType'
    | 'orderEvent'
    | 'kotPayload'
    | 'printJobId'
    | 'orderId'
    | 'dispatchKey'
    | 'kotType'
    | 'tableName'
    | 'orderVersion'
    | 'extensionNo'
    | 'customerName'
    | 'suppressUserAlert'
    | 'deliveryMode',
    string
  >
>;

type WakeupReason = 'fcm_foreground_qr_order' | 'fcm_background_qr_order';

/** Listens for guests' orders for the life of the app. A build without a push service goes on without. */
export function installQrOrderFcmWakeup(): void {
  try {
    if (!push.available()) return;
    push.setBackgroundMessageHandler((message) => handleQrOrderFcmWakeup(message, 'fcm_background_qr_order'));
    push.onMessage((message) => {
      // Printing handles its own failures, and nobody waits for this one.
      handleQrOrderFcmWakeup(message, 'fcm_foreground_qr_order').catch(() => undefined);
    });
  } catch (error) {
    devWarn('[push] not available', error);
  }
}

/** Alerts, announces and prints a guest's order. In the background the print worker has done all of it. */
export async function handleQrOrderFcmWakeup(message: PushMessage, reason: WakeupReason): Promise<void> {
  const data: QrOrderPushData = message.data ?? {};
  if (!isQrOrderWakeup(data) || reason === 'fcm_background_qr_order') return;

  // On a signed-out device the order is nobody's business.
  const { isAuthenticated } = await AuthSessionManager.hydrate();
  if (!isAuthenticated) return;

  const dispatchKey = trimmed(data.dispatchKey);
  const isPrinted = dispatchKey !== '' && (await startupSlots.isPrinted(dispatchKey));
  const { user } = useAuthStore.getState();
  const request = parseQrKotPayload(data);
  // Cooks are called by their board when there is something to cook, and whoever accepted the order knows of it.
  const isCalled = !isKitchenStaffUser(user) && !isOwnDoing(request ?? {}, user);
  if (!isPrinted && isCalled && !isCancelTicket(data) && !shouldSuppressQrUserAlert(data)) {
    // Alerts must not hold up the ticket, and one that fails is no reason to stop.
    startupSlots.playGuestQrIncomingAlert({ dedupeKey: qrAlertDedupeKey(data) }).catch(() => undefined);
    announce(data).catch(() => undefined);
  }
  // Whether this ticket still has to be printed is for the print engine to know.
  if (request) await startupSlots.handleServerKotPrintRequest({ ...request, reason });
}

/** Dishes were taken back: nothing new to look after. */
export const isCancelTicket = ({ kotType }: QrOrderPushData): boolean => kotType?.toUpperCase() === 'CANCEL';

function announce(data: QrOrderPushData): Promise<unknown> {
  const orderId = data.orderId ?? '';
  const addOnItems = addOnItemsFromFcmData(data);
  const { version, extensionNo } = minimalRequest(data);
  if (data.kotType?.toUpperCase() === 'ADD') {
    const { dispatchKey = '', tableName = '' } = data;
    return startupSlots.announceQrOrderAddOn({
      orderId,
      dispatchKey,
      tableName,
      version,
      extensionNo,
      addOnItems,
    });
  }
  return startupSlots.announceKotOrderVoice({
    _id: orderId,
    id: orderId,
    customerTableQrOrder: true,
    status: 'confirmed',
    orderType: 'dine-in',
    customerName: trimmed(data.customerName) || undefined,
    table: { tableNumber: trimmed(data.tableName) },
    items: addOnItems,
  });
}

export function isQrOrderWakeup(data: QrOrderPushData): boolean {
  const type = data.type?.toUpperCase() ?? '';
  return Boolean(
    type === 'QR_ORDER' ||
      type === 'NEW_QR_ORDER' ||
      data.legacyType?.toUpperCase() === 'QR_ORDER' ||
      data.orderEvent?.toUpperCase().includes('QR_ORDER') ||
      data.printJobId ||
      data.kotPayload,
  );
}

/** The ticket to print: the ready one that came along, else one made of the order's ids; null without either. */
export function parseQrKotPayload(data: QrOrderPushData): QrPrintRequest | null {
  const payload = parseJson(data.kotPayload);
  if (isRecord(payload)) return readServerData(payload);
  // A ticket that arrived broken is read anew from the server, by its ids.
  return trimmed(data.printJobId) || trimmed(data.orderId) ? minimalRequest(data) : null;
}

function minimalRequest(data: QrOrderPushData): QrPrintRequest {
  return {
    printJobId: trimmed(data.printJobId),
    orderId: trimmed(data.orderId),
    dispatchKey: trimmed(data.dispatchKey) || undefined,
    kotType: trimmed(data.kotType) || 'NEW',
    tableName: trimmed(data.tableName) || undefined,
    version: Number(data.orderVersion) || undefined,
    extensionNo: Number(data.extensionNo) || undefined,
  };
}

export function addOnItemsFromFcmData(data: QrOrderPushData): unknown[] | undefined {
  const lines = parseQrKotPayload(data)?.lines;
  return Array.isArray(lines) && lines.length > 0 ? lines : undefined;
}

/** One alert for each ticket, however often the message comes; '' when it names nothing. */
export function qrAlertDedupeKey(data: QrOrderPushData): string {
  const [dispatchKey, printJobId, orderId] = [data.dispatchKey, data.printJobId, data.orderId].map(trimmed);
  return dispatchKey || (printJobId && `job:${printJobId}`) || (orderId && `order:${orderId}`) || '';
}

export function shouldSuppressQrUserAlert(data: QrOrderPushData): boolean {
  return data.suppressUserAlert?.toLowerCase() === 'true' || data.deliveryMode?.toLowerCase() === 'retry';
}

function trimmed(text: string | undefined): string {
  return (text ?? '').trim();
}

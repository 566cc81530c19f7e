import { usePosUiStore } from '@/domain/billing/posUiStore';
import { openScreen } from '@/domain/notifications/openScreen';
import { parseQrKotPayload } from '@/domain/notifications/qrOrderWakeup';
import { showToastDone } from '@/domain/notifications/toastStore';
import { PrinterBridge } from '@/domain/printers/bridge';
import { syncNativeQrKotConfig } from '@/domain/printing/nativeQrKotConfig';
import {
  fetchPendingPrintJobById,
  handleServerKotPrintRequest,
  isReadyToPrint,
  printQrOrderKotById,
  type QrKotPrintPayload,
} from '@/domain/printing/tickets';
import { announceKotPrintFailed } from '@/domain/voice/kotPrintFailed';
import { currentTexts } from '@/i18n/currentTexts';
import { appState } from '@/platform/appState';
import { dialogs } from '@/platform/dialogs';
import { events } from '@/platform/events';
import type { QrNotificationAction } from '@/platform/types';
import { readText, textOf } from '@/utils/serverValues';

/*
 * What a tap on the notification of a guest's order sets off. The device layer hands each tap over once: as an event, to a
 * start-up slot while the app has no screen, or when the app asks for what it has missed.
 */

export const QR_NOTIFICATION_ACTION_EVENT = 'TavolQrNotificationAction';

/** Returns its teardown. */
export function installQrNotificationActionHandlers(): () => void {
  const takeMissed = async () => {
    const action = await PrinterBridge.consumePendingQrNotificationAction();
    if (action) await handleQrNotificationAction(action);
  };
  const listener = events.on(
    QR_NOTIFICATION_ACTION_EVENT,
    (action) => void handleQrNotificationAction(action),
  );
  const unsubscribe = appState.subscribe((state) => {
    if (state === 'active') void takeMissed();
  });
  void takeMissed();
  return () => {
    listener.remove();
    unsubscribe();
  };
}

export async function handleQrNotificationAction(action: Partial<QrNotificationAction>): Promise<void> {
  const orderId = readText(action.orderId);
  if (action.action === 'print_now') await printKotFromNotificationAction(action);
  if (action.action === 'view_order') {
    const tableName = readText(action.tableName);
    usePosUiStore
      .getState()
      .setPendingQrOrdersNav({ orderId: orderId || null, tableName: tableName || null });
    if (!openScreen('Orders')) tellItWaits(action);
  }
}

/** After this time, an order that opens by itself would surprise whoever goes to "Orders". */
const WAITS_MS = 15 * 60_000;

/** The order opens at the next visit of "Orders". */
function tellItWaits(action: Partial<QrNotificationAction>): void {
  const { pendingQrOrdersNav: request, clearPendingQrOrdersNav } = usePosUiStore.getState();
  setTimeout(() => {
    if (usePosUiStore.getState().pendingQrOrdersNav === request) clearPendingQrOrdersNav();
  }, WAITS_MS);
  const { orderNumber, customerName } = ticketOf(action) ?? {};
  const t = currentTexts();
  const number = textOf(orderNumber) && `#${textOf(orderNumber)}`;
  const name = [readText(action.tableName), number, customerName].filter(Boolean).join(' · ');
  showToastDone({ title: name || t.billingQrToastNewTitle, subtitle: t.orderOpensLater });
}

const ticketOf = ({ kotPayload }: Partial<QrNotificationAction>) =>
  parseQrKotPayload({ kotPayload }) as QrKotPrintPayload | null;

type PrintAction = Partial<Pick<QrNotificationAction, 'orderId' | 'printJobId' | 'kotPayload'>>;

/**
 * Prints the ticket once, whether it was printed before or not. The user has left the notification, so a failure is spoken
 * and shown in an alert.
 */
export async function printKotFromNotificationAction(action: PrintAction): Promise<boolean> {
  if (!readText(action.orderId) && !readText(action.printJobId)) return false;
  const isPrinted = (await isReadyToPrint()) && (await print(action).catch(() => false));
  if (!isPrinted) {
    const t = currentTexts();
    void announceKotPrintFailed({ force: true });
    void dialogs.alert(t.tableToastKotFailedTitle, t.tableKotCheckPrinter);
  }
  return isPrinted;
}

/**
 * Tries one way of printing only: a ticket that fails is tried again there, and would come twice if another way were tried
 * too.
 */
async function print(action: PrintAction): Promise<boolean> {
  const orderId = readText(action.orderId);
  const printJobId = readText(action.printJobId);
  const reason = 'notification_action_js';
  await syncNativeQrKotConfig();
  const ticket = ticketOf(action);
  if (ticket || (await fetchPendingPrintJobById(printJobId, orderId))) {
    const answer = await handleServerKotPrintRequest({
      ...ticket,
      printJobId: printJobId || ticket?.printJobId,
      orderId: orderId || ticket?.orderId,
      reason,
      force: true,
      isAwaited: true,
    });
    return answer === 'printed';
  }
  // The server has no open ticket for it any more: staff want another paper.
  return printQrOrderKotById(orderId, { reason });
}

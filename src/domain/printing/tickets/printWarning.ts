import { showToastFailure } from '@/domain/notifications/toastStore';
import { announceKotPrintFailed } from '@/domain/voice/kotPrintFailed';
import { currentTexts } from '@/i18n/currentTexts';
import { formatMsg } from '@/i18n/formatMsg';
import { dialogs } from '@/platform/dialogs';
import { isKitchenStaffUser } from './deviceRules';
import { orderLabelOf, readTicketRequest } from './ticketRequest';
import type { QrKotPrintPayload } from './types';

const ALERT_GAP_MS = 60_000;

/** The tickets of which staff were told. They are tried again every few seconds, but need no second alert. */
const told = new Set<string>();
let lastAlertAt = 0;
let isOpen = false;

/** True at most once a minute. The call itself counts as the alert. */
export function shouldShowAutoPrinterOfflineAlert(now = Date.now()): boolean {
  // The clock may have been set back since.
  if (Math.abs(now - lastAlertAt) < ALERT_GAP_MS) return false;
  lastAlertAt = now;
  return true;
}

/** Tells staff of a ticket that prints by itself, or rather doesn't. Whoever asked for a ticket is told by the screen. */
export function warnQrKotNotPrinted(payload: QrKotPrintPayload, detail: string): void {
  const ticket = readTicketRequest(payload);
  const key = ticket.dispatchKey || ticket.orderId;
  if (ticket.isAwaited || told.has(key)) return;
  // After a night with the printer off there would be hundreds of alerts.
  if (isOpen || !shouldShowAutoPrinterOfflineAlert()) return;
  told.add(key);
  void announceKotPrintFailed();
  if (isKitchenStaffUser()) {
    // A dialog would cover the cook's board, where the order has a button that prints it.
    const t = currentTexts();
    const subtitle = formatMsg(t.kitchenPrintFromCard, { order: orderLabelOf(ticket) });
    showToastFailure({ title: t.tableToastKotFailedTitle, subtitle });
    return;
  }
  isOpen = true;
  const message = [
    `New order KOT has not printed for ${orderLabelOf(ticket)}.`,
    detail,
    'Check Bluetooth printer connection, then use Table Orders > KOT to print manually.',
  ].join('\n\n');
  void dialogs.alert('QR KOT not printed', message).finally(() => {
    isOpen = false;
  });
}

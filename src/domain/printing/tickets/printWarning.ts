import { announceKotPrintFailed } from '@/domain/voice/kotPrintFailed';
import { dialogs } from '@/platform/dialogs';
import { orderLabelOf, readTicketRequest } from './ticketRequest';
import type { QrKotPrintPayload } from './types';

const ALERT_GAP_MS = 60_000;

let lastAlertAt = 0;
let isOpen = false;

/** True once a minute; asking for it uses it up. */
export function shouldShowAutoPrinterOfflineAlert(now = Date.now()): boolean {
  // The clock may have been set back since.
  if (Math.abs(now - lastAlertAt) < ALERT_GAP_MS) return false;
  lastAlertAt = now;
  return true;
}

/** Tells staff of a ticket that prints by itself, or rather doesn't. Whoever asked for a ticket is told by the screen. */
export function warnQrKotNotPrinted(payload: QrKotPrintPayload, detail: string): void {
  const ticket = readTicketRequest(payload);
  if (ticket.isAwaited) return;
  // Over a night with the printer off the till would be buried in them.
  if (isOpen || !shouldShowAutoPrinterOfflineAlert()) return;
  isOpen = true;
  void announceKotPrintFailed();
  const message = [
    `New order KOT has not printed for ${orderLabelOf(ticket)}.`,
    detail,
    'Check Bluetooth printer connection, then use Table Orders > KOT to print manually.',
  ].join('\n\n');
  void dialogs.alert('QR KOT not printed', message).finally(() => {
    isOpen = false;
  });
}

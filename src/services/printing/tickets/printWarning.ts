import { dialogs } from '@/platform/dialogs';
import { shouldShowAutoPrinterOfflineAlert } from './printGates';
import { orderLabelOf, readTicketRequest } from './ticketRequest';
import type { QrKotPrintPayload } from './types';

let isOpen = false;

/** Tells staff of a ticket that printed by itself, or rather didn't. Who asked for a ticket is told by the screen. */
export function warnQrKotNotPrinted(payload: QrKotPrintPayload, detail: string): void {
  const ticket = readTicketRequest(payload);
  if (ticket.force || ticket.reason.startsWith('table_qr_orders_sheet')) return;
  // Over a night with the printer off the till would be buried in them.
  if (isOpen || !shouldShowAutoPrinterOfflineAlert()) return;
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

import { useNotificationPreferencesStore } from '@/domain/notifications/notificationPreferencesStore';
import { showToastDone, showToastSuccess } from '@/domain/notifications/toastStore';
import { resolveKitchenAddress } from '@/domain/printers/choice';
import { usePrinterPrefsStore } from '@/domain/printers/printerPrefsStore';
import { runQrKotPrint, triggerImmediatePendingPrintJobs } from '@/domain/printing/tickets';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { currentTexts } from '@/i18n';
import { dialogs } from '@/platform/dialogs';
import { entityId } from '@/utils/ids';
import { kitchenOrderLabel, kitchenTableLabel } from './ticketText';
import type { KitchenOrderCard } from './types';

const OFFLINE_TOAST_GAP_MS = 300_000;
const OFFLINE_TOAST = { priority: 'medium', category: 'kot_events' } as const;

let lastOfflineToastMs = 0;

function mayTellOfMissingPrinter(): boolean {
  const { canPopup } = useNotificationPreferencesStore.getState();
  if (Math.abs(Date.now() - lastOfflineToastMs) < OFFLINE_TOAST_GAP_MS) return false;
  if (!canPopup(OFFLINE_TOAST.priority, OFFLINE_TOAST.category)) return false;
  lastOfflineToastMs = Date.now();
  return true;
}

/** Has the ticket of dishes that have just come printed, where the kitchen's tickets print by themselves. */
export function requestStationTicket(card: KitchenOrderCard): void {
  const { kitchenPrinter, kitchenAutoPrint } = usePrinterPrefsStore.getState();
  if (!kitchenPrinter && mayTellOfMissingPrinter()) {
    const subtitle = `${kitchenOrderLabel(card)} waiting to print. Reconnect printer.`;
    showToastSuccess({ title: 'Printer not connected', subtitle, ...OFFLINE_TOAST });
  } else if (kitchenAutoPrint && card.dispatchKey) {
    triggerImmediatePendingPrintJobs('kitchen_new_order_socket', { dispatchKey: card.dispatchKey });
  }
}

/** "Print": a paper each time, in place of the ticket that waits if there is one. */
export async function printKitchenCard(card: KitchenOrderCard): Promise<void> {
  const t = currentTexts();
  if (!usePosSettingsStore.getState().kotEnabled) {
    await dialogs.alert(t.tablePrintKotDisabledTitle, t.tablePrintKotDisabledBody);
    return;
  }
  if (!resolveKitchenAddress()) {
    await dialogs.alert('Kitchen printer', 'Connect a kitchen printer first.');
    return;
  }
  const isPrinted = await runQrKotPrint({
    dispatchKey: card.dispatchKey ?? undefined,
    orderId: entityId(card),
    orderNumber: card.orderNumber,
    tableName: kitchenTableLabel(card),
    customerNotes: card.customerNotes ?? '',
    lines: card.items,
    reason: 'kitchen_manual_print',
    force: true,
  }).catch(() => false);
  if (isPrinted) showToastDone({ title: 'KOT print requested', subtitle: kitchenOrderLabel(card) });
  else await dialogs.alert(t.tableToastKotFailedTitle, t.tableKotCheckPrinter);
}

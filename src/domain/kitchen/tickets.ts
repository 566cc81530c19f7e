import { useNotificationPreferencesStore } from '@/domain/notifications/notificationPreferencesStore';
import { showToastDone, showToastFailure, showToastSuccess } from '@/domain/notifications/toastStore';
import { isPreOrder } from '@/domain/orders/rules/fields';
import { resolveKitchenAddress } from '@/domain/printers/choice';
import { usePrinterPrefsStore } from '@/domain/printers/printerPrefsStore';
import { printStationTicket, runQrKotPrint } from '@/domain/printing/tickets';
import { headOfOrder } from '@/domain/printing/tickets/orderHead';
import { currentTexts } from '@/i18n';
import { entityId } from '@/utils/ids';
import { msSince } from '@/utils/msSince';
import { textOf } from '@/utils/serverValues';
import { kitchenOrderLabel, kitchenTableLabel, kitchenTableNumber } from './ticketText';
import type { KitchenOrderCard } from './types';

const OFFLINE_TOAST_GAP_MS = 300_000;
const OFFLINE_TOAST = { priority: 'medium', category: 'kot_events' } as const;

let lastOfflineToastMs = 0;

function mayTellOfMissingPrinter(): boolean {
  const { canPopup } = useNotificationPreferencesStore.getState();
  if (msSince(lastOfflineToastMs) < OFFLINE_TOAST_GAP_MS) return false;
  if (!canPopup(OFFLINE_TOAST.priority, OFFLINE_TOAST.category)) return false;
  lastOfflineToastMs = Date.now();
  return true;
}

/** Has the ticket of dishes that have just come printed, where the kitchen's tickets print by themselves. */
export function requestStationTicket(card: KitchenOrderCard): void {
  const { kitchenAutoPrint } = usePrinterPrefsStore.getState();
  if (!resolveKitchenAddress() && mayTellOfMissingPrinter()) {
    const subtitle = `${kitchenOrderLabel(card)} waiting to print. Reconnect printer.`;
    showToastSuccess({ title: 'Printer not connected', subtitle, ...OFFLINE_TOAST });
  } else if (kitchenAutoPrint && card.dispatchKey) {
    const { actorUserId, dispatchKey, printJobId, items } = card;
    const seller = kitchenTableNumber(card) ? '' : textOf(actorUserId);
    const ticket = { dispatchKey, printJobId: textOf(printJobId), orderId: entityId(card), lines: items };
    void printStationTicket(ticket, seller);
  }
}

/** "Print": a paper each time, in place of the ticket that waits if there is one. No dialog covers the board. */
export async function printKitchenCard(card: KitchenOrderCard): Promise<void> {
  const t = currentTexts();
  if (!resolveKitchenAddress()) {
    showToastFailure({ title: 'Kitchen printer', subtitle: 'Connect a kitchen printer first.' });
    return;
  }
  const isPrinted = await runQrKotPrint({
    dispatchKey: card.dispatchKey ?? undefined,
    orderId: entityId(card),
    ...headOfOrder(card),
    // A card that an event has brought doesn't know all of its order: the ticket asks for the rest.
    ...(card.updatedAt === undefined && { customerNotes: undefined, toldNotes: card.customerNotes }),
    ...(!isPreOrder(card) && { tableName: kitchenTableLabel(card) }),
    lines: card.items,
    isWhole: true,
    reason: 'kitchen_manual_print',
    force: true,
  }).catch(() => false);
  if (isPrinted) showToastDone({ title: 'KOT print requested', subtitle: kitchenOrderLabel(card) });
  else showToastFailure({ title: t.tableToastKotFailedTitle, subtitle: t.tableKotCheckPrinter });
}

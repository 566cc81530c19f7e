import { showToastFailure } from '@/domain/notifications/toastStore';
import { orderMessengerTableLabel } from '@/domain/orders/orderMessenger';
import { isCustomerQrPendingAccept } from '@/domain/orders/rules/acceptance';
import { isOnlineCustomerChannelOrder } from '@/domain/orders/rules/channels';
import {
  orderTypeOf,
  pickCustomerTableQrFlag,
  pickGlobalQrFlag,
  pickSendToKitchen,
  statusOf,
} from '@/domain/orders/rules/fields';
import { ONLINE_TYPE_LABELS } from '@/domain/orders/rules/onlineOrders';
import type { PosOrder } from '@/domain/orders/types';
import { isNativeAvailable } from '@/domain/printers/bridge';
import { resolveKitchenAddress } from '@/domain/printers/choice';
import { type DineInKotRequest, printDineInKotAsync } from '@/domain/printing/dineInPrinting';
import { guestPaperNotice } from '@/domain/printing/printedTickets';
import {
  buildQrKotDispatchKey,
  isGuestQrAutoPrintKotEnabled,
  printAdditionUnheard,
  printQrOrderKotById,
  runQrKotPrint,
} from '@/domain/printing/tickets';
import { headOfOrder } from '@/domain/printing/tickets/orderHead';
import { itemsToCook } from '@/domain/printing/tickets/ticketRequest';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { currentTexts } from '@/i18n/currentTexts';
import { dialogs } from '@/platform/dialogs';
import { getIsOnlineCached } from '@/server/offline/network';
import { entityId } from '@/utils/ids';
import { textOf } from '@/utils/serverValues';

/** What a ticket shows in the place of the table. */
export function onlineOrderKotTableLabel(order: PosOrder): string {
  const place = orderMessengerTableLabel(order) || ONLINE_TYPE_LABELS[orderTypeOf(order)];
  if (place) return place;
  if (pickCustomerTableQrFlag(order)) return 'Table QR';
  const name = textOf(order.customerName);
  if (!pickGlobalQrFlag(order)) return name.slice(0, 24) || 'Online';
  const token = textOf(order.tokenNumber);
  if (!token) return name.slice(0, 24) || 'Store QR';
  return name ? `${name.slice(0, 16)} · #${token}`.slice(0, 28) : `Pickup #${token}`.slice(0, 24);
}

const ticketOf = (order: PosOrder) => ({
  ...headOfOrder(order),
  tableName: onlineOrderKotTableLabel(order),
  lines: itemsToCook(order.items),
});

export const isOnlineOrderAutoPrintKotEnabled = isGuestQrAutoPrintKotEnabled;

/** Prints the first ticket of an order that is ready for the kitchen, unless some device has printed it. Never fails. */
export async function maybeAutoPrintOnlineOrderKot(order: PosOrder): Promise<void> {
  const orderId = entityId(order).trim();
  if (!orderId || !isOnlineCustomerChannelOrder(order)) return;
  const isForKitchen = statusOf(order) !== 'cancelled' && pickSendToKitchen(order) !== false;
  if (!isForKitchen || isCustomerQrPendingAccept(order) || !isOnlineOrderAutoPrintKotEnabled()) return;
  const ticket = ticketOf(order);
  if (ticket.lines.length === 0) return;
  await runQrKotPrint({
    ...ticket,
    orderId,
    orderNumber: order.orderNumber,
    kotType: 'NEW',
    dispatchKey: buildQrKotDispatchKey(orderId),
    reason: 'online_order_socket_auto',
  });
}

/**
 * An acceptance that waits for the network brings the kitchen neither a ticket nor a card on its board, though the orders
 * show as accepted here. What guests add to running ones is printed at once, and staff hear of all else.
 */
export async function followUnheardAcceptance(orders: readonly PosOrder[]): Promise<void> {
  const printed = await Promise.all(orders.map(printAdditionUnheard));
  if (printed.every(Boolean)) return;
  const { kitchenUnawareTitle: title, kitchenUnaware: subtitle } = currentTexts();
  showToastFailure({ title, subtitle });
}

async function printByHand(ticket: DineInKotRequest): Promise<boolean> {
  const notice = await guestPaperNotice();
  const isReprint = isGuestQrAutoPrintKotEnabled();
  const request = { ...ticket, notice, kotTrigger: 'manual', asksOthers: !notice, isReprint } as const;
  return (await printDineInKotAsync(request)).success;
}

type PrintResult = { ok: true } | { ok: false; message: string };

const refused = (message: string): PrintResult => ({ ok: false, message });

/** Prints a paper for each press, whether the ticket was printed before or not. */
export async function printOnlineOrderKot(order: PosOrder): Promise<PrintResult> {
  if (!usePosSettingsStore.getState().kotEnabled) {
    return refused('Enable KOT printing in Settings → Printing & billing.');
  }
  if (!isNativeAvailable()) return refused('Bluetooth printing needs the Android app.');
  if (!resolveKitchenAddress()) {
    return refused('Choose a kitchen printer in Settings → Printing & billing.');
  }
  const ticket = ticketOf(order);
  if (ticket.lines.length === 0) return refused('No line items to print for this order.');
  // An order that still waits gets its ticket after the acceptance. If the server can be reached, this paper counts as that
  // ticket; otherwise both are printed.
  const isCounted = isCustomerQrPendingAccept(order) && getIsOnlineCached();
  const success = isCounted
    ? await printQrOrderKotById(entityId(order), { mode: 'new', reason: 'online_order_card', shown: order })
    : await printByHand({ ...ticket, isCancelled: statusOf(order) === 'cancelled' });
  return success ? { ok: true } : refused('Print failed. Check the kitchen printer connection.');
}

/** The same for a button: `onPrinting` tells it when it is busy, and a failure shows in an alert. */
export async function printOnlineOrderKotWithFeedback(
  order: PosOrder,
  { onPrinting }: { onPrinting?: (isPrinting: boolean) => void } = {},
): Promise<void> {
  onPrinting?.(true);
  const result = await printOnlineOrderKot(order).catch(() => refused('Could not print KOT.'));
  onPrinting?.(false);
  if (!result.ok) await dialogs.alert('Print KOT', result.message);
}

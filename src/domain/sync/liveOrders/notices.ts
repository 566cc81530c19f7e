import { usePosUiStore } from '@/domain/billing/posUiStore';
import { openScreen } from '@/domain/notifications/openScreen';
import { showToastSuccess, type ToastRequest } from '@/domain/notifications/toastStore';
import { shortTableLabels } from '@/domain/orders/orderMessenger';
import {
  inferGlobalQrOrder,
  isOnlineCustomerChannelOrder,
  isTableServiceOrder,
} from '@/domain/orders/rules/channels';
import { givenName } from '@/domain/orders/rules/printableNames';
import type { PosOrder } from '@/domain/orders/types';
import { playGuestQrIncomingAlert } from '@/domain/voice/guestQrAlert';
import {
  announceGuestRequest,
  announceKotOrderVoice,
  announceQrOrderAddOn,
  type QrAddOn,
} from '@/domain/voice/orderAnnouncements';
import { currentTexts } from '@/i18n/currentTexts';
import { useAuthStore } from '@/server/session/authStore';
import { isKitchenStaffUser } from '@/server/session/roles';
import { entityId } from '@/utils/ids';
import { textOf } from '@/utils/serverValues';
import { firstTime } from './firstTime';

/* What tells staff of guests, whatever screen is open: toasts, the vibration and the voice. */

const tell = (toast: ToastRequest) =>
  showToastSuccess({ priority: 'critical', category: 'qr_orders', durationMs: 4_200, ...toast });

/**
 * A cook answers no guests and has none of the screens on which others do. His board calls him, once there is something
 * to cook at his station.
 */
export const isAtBoard = (): boolean => isKitchenStaffUser(useAuthStore.getState().user);

const isUntold = firstTime();

/** Shows once for each key, whichever event comes first. */
function tellWaiters(key: string, toast: ToastRequest): void {
  if (!isAtBoard() && isUntold(key)) tell(toast);
}

/** Vibrates once for each key. */
export function alertWaiters(dedupeKey: string): void {
  if (!isAtBoard()) void playGuestQrIncomingAlert({ dedupeKey });
}

export function callWaiters(order: PosOrder): void {
  if (!isAtBoard()) void announceKotOrderVoice(order);
}

export function callWaitersToAddition(addition: QrAddOn): void {
  if (!isAtBoard()) void announceQrOrderAddOn(addition);
}

const toOnlineOrders = (actionLabel: string) => ({
  actionLabel,
  onAction: () => openScreen('OnlineOrdersDashboard'),
});

const numberOf = ({ tokenNumber, orderNumber }: PosOrder): string => {
  if (textOf(tokenNumber)) return `Token #${textOf(tokenNumber)}`;
  return textOf(orderNumber) && `#${textOf(orderNumber)}`;
};

/** On one line: a second one in a guest's name would read like the app's own words. */
const joined = (...parts: string[]) => parts.filter(Boolean).join(' · ').replace(/\s+/g, ' ');

export function tellOnlineOrder(order: PosOrder): void {
  const t = currentTexts();
  const action = toOnlineOrders(t.onlineOrdersToastAction);
  if (inferGlobalQrOrder(order)) {
    const subtitle = joined(textOf(order.customerName) || 'Customer', numberOf(order));
    tellWaiters(entityId(order), { title: t.billingQrToastNewTitle, subtitle, ...action });
  } else {
    const subtitle = numberOf(order) || t.onlineOrdersToastNewSubtitle;
    tellWaiters(entityId(order), { title: t.onlineOrdersToastNewTitle, subtitle, ...action });
  }
}

/** For an order that nobody had to accept. */
export function tellTicket(orderId: string, tableName: string, orderNumber: string): void {
  const t = currentTexts();
  const subtitle = tableName || (orderNumber && `Order #${orderNumber}`) || t.billingQrToastNewSubtitle;
  const action = toOnlineOrders(t.onlineOrdersToastAction);
  tellWaiters(orderId, { title: t.billingQrToastNewTitle, subtitle, ...action });
}

/** `key`: the order's id, or that of an addition. */
export function tellGuestWaits(key: string, { customerName }: PosOrder): void {
  const t = currentTexts();
  const subtitle = joined(givenName(customerName), t.billingQrToastNewSubtitle);
  tellWaiters(key, { title: t.billingQrToastNewTitle, subtitle });
}

export function callWaitersToRequest(
  requestId: string,
  order: PosOrder,
  kind: 'cancel_request' | 'change_request',
): void {
  if (!isAtBoard()) void announceGuestRequest(requestId, order, kind);
}

export function tellGuestRequest(requestId: string, order: PosOrder, wish: string): void {
  // "Online Orders" lacks what a waiter has taken: the request stands at its table.
  const isAtTable = isTableServiceOrder(order) && !isOnlineCustomerChannelOrder(order);
  tellWaiters(requestId, {
    title: 'Customer Request',
    subtitle: joined(...shortTableLabels([order]), givenName(order.customerName), wish),
    ...toOnlineOrders('Review'),
    ...(isAtTable && { onAction: usePosUiStore.getState().openTablePicker }),
  });
}

export const tellRevisedOrder = () =>
  tell({ title: 'Revised Order Received', subtitle: 'Please check revised KOT.' });

import { openScreen } from '@/domain/notifications/openScreen';
import { showToastSuccess, type ToastRequest } from '@/domain/notifications/toastStore';
import { inferGlobalQrOrder } from '@/domain/orders/rules/channels';
import type { PosOrder } from '@/domain/orders/types';
import { playGuestQrIncomingAlert } from '@/domain/voice/guestQrAlert';
import { announceKotOrderVoice, announceQrOrderAddOn, type QrAddOn } from '@/domain/voice/orderAnnouncements';
import { currentTexts } from '@/i18n';
import { useAuthStore } from '@/server/session/authStore';
import { isKitchenStaffUser } from '@/server/session/roles';
import { textOf } from '@/utils/serverValues';

/* What tells staff of guests, whatever screen is open: toasts, the vibration and the voice. */

const tell = (toast: ToastRequest) =>
  showToastSuccess({ priority: 'critical', category: 'qr_orders', durationMs: 5_200, ...toast });

/**
 * A cook answers no guests and has none of the screens on which others do. His board calls him, once there is something
 * to cook at his station.
 */
export const isAtBoard = (): boolean => isKitchenStaffUser(useAuthStore.getState().user);

function tellWaiters(toast: ToastRequest): void {
  if (!isAtBoard()) tell(toast);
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

const joined = (...parts: string[]) => parts.filter(Boolean).join(' · ');

export function tellOnlineOrder(order: PosOrder): void {
  const t = currentTexts();
  const action = toOnlineOrders(t.onlineOrdersToastAction);
  if (inferGlobalQrOrder(order)) {
    const subtitle = joined(textOf(order.customerName) || 'Customer', numberOf(order));
    tellWaiters({ title: t.billingQrToastNewTitle, subtitle, ...action });
  } else {
    const subtitle = numberOf(order) || t.onlineOrdersToastNewSubtitle;
    tellWaiters({ title: t.onlineOrdersToastNewTitle, subtitle, ...action });
  }
}

export function tellTicket(tableName: string, orderNumber: string): void {
  const t = currentTexts();
  const subtitle = tableName || (orderNumber && `Order #${orderNumber}`) || t.billingQrToastNewSubtitle;
  tellWaiters({ title: t.billingQrToastNewTitle, subtitle, ...toOnlineOrders(t.onlineOrdersToastAction) });
}

export function tellWaitingGuest({ customerName }: PosOrder): void {
  const t = currentTexts();
  const subtitle = joined(textOf(customerName), t.billingQrToastNewSubtitle);
  tellWaiters({ title: t.billingQrToastNewTitle, subtitle });
}

export const tellGuestRequest = (subtitle: string) =>
  tellWaiters({ title: 'Customer Request', subtitle, durationMs: 7_200, ...toOnlineOrders('Review') });

export const tellRevisedOrder = () =>
  tell({ title: 'Revised Order Received', subtitle: 'Please check revised KOT.', durationMs: 6_200 });

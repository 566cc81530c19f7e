import { currentTexts } from '@/i18n/currentTexts';
import { dialogs } from '@/platform/dialogs';
import { sanitizeUserFacingError } from '@/server/http/errors';
import { textOf } from '@/utils/serverValues';
import { patchCachedOrder } from './cachedOrders';

const PAYMENT = /^\/orders\/([^/?]+)\/mark-paid/;

/** The money was taken while there was no network, and whoever took it was told that it would be recorded. */
export function tellRefusedPayment(url: string, error: unknown): void {
  const orderId = PAYMENT.exec(url)?.[1];
  if (!orderId) return;
  const t = currentTexts();
  let number = '';
  patchCachedOrder(orderId, (order) => {
    number = textOf(order.orderNumber);
    return order;
  });
  const reason = sanitizeUserFacingError(error, t.tablePaymentOrderClosed);
  void dialogs.alert(
    t.tablePaymentLostTitle,
    [number && `#${number}:`, reason, t.tablePaymentCheckOrders].filter(Boolean).join(' '),
  );
}

import { tellLostMoney, tellOtherPayment } from '@/domain/tables/paymentAlerts';
import { currentTexts } from '@/i18n/currentTexts';
import { dialogs } from '@/platform/dialogs';
import { getQueryClient } from '@/server/cache/queryClientSingleton';
import { sanitizeUserFacingError } from '@/server/http/errors';
import { parseRequestBody } from '@/server/http/requestIds';
import type { OfflineMutation } from '@/server/offline/mutationTypes';
import { entityId } from '@/utils/ids';
import { textOf } from '@/utils/serverValues';
import { getMergedOrdersFromQueryCache } from './cachedOrderCounts';
import { putCachedOrder } from './cachedOrders';
import { orderMessengerTitle } from './orderMessenger';
import { readOrder } from './replies';

const WRITE = /^\/(?:online-)?orders\/([^/?]+)\/(mark-paid|status|accept)/;

/**
 * Alerts the user to a payment or an acceptance that the server refused after it had waited for the network. He was told
 * that it would arrive, and has acted on it: he took the money, or the kitchen has the ticket. Returns the order's id; ''
 * for any other write, of which nothing is told.
 */
export function tellRefusedOrderWrite(write: OfflineMutation, error: unknown): string {
  const [, orderId, kind] = WRITE.exec(write.url) ?? [];
  const isPayment = kind === 'mark-paid';
  if (!orderId || (kind === 'status' && parseRequestBody(write.data)?.status !== 'confirmed')) return '';
  const money = moneyOf(write);
  if (money) {
    tellLostMoney(`${write.about}:`, money, error);
    return orderId;
  }
  const t = currentTexts();
  const orders = getMergedOrdersFromQueryCache(getQueryClient());
  const order = orders.find((one) => entityId(one) === orderId);
  const reason = sanitizeUserFacingError(error, t.tablePaymentOrderClosed);
  void dialogs.alert(
    isPayment ? t.tablePaymentLostTitle : t.tableAlertAcceptFailTitle,
    [order && `${orderMessengerTitle(order)}:`, reason, t.tablePaymentCheckOrders].filter(Boolean).join(' '),
  );
  return orderId;
}

/**
 * Shows the order of a payment that had waited as the server has it now: the lists may have been read before, and would offer
 * to collect the money again. Alerts the user when the order was paid at another till, or has another amount: the server
 * keeps what it had, and the money taken here is in no books.
 */
export function tellLatePayment(write: OfflineMutation, reply: unknown): void {
  const money = moneyOf(write);
  if (!money) return;
  const order = readOrder(reply);
  if (order) putCachedOrder(order);
  tellOtherPayment(`${write.about}:`, money, order);
}

/** What was collected; null for other writes, and for payments that an earlier version of the app has kept. */
function moneyOf({ amount, data }: OfflineMutation) {
  if (amount === undefined) return null;
  const body = parseRequestBody(data);
  const clientPaymentId = textOf(body?.clientPaymentId);
  const paidAt = Number(body?.paidAt) || 0;
  return { amount, paymentMethod: textOf(body?.paymentMethod), paidAt, clientPaymentId };
}

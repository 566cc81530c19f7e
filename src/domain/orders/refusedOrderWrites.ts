import { isAxiosError } from 'axios';
import { currentTexts } from '@/i18n/currentTexts';
import { dialogs } from '@/platform/dialogs';
import { sanitizeUserFacingError } from '@/server/http/errors';
import { parseRequestBody } from '@/server/http/requestIds';
import { textOf } from '@/utils/serverValues';
import { patchCachedOrder } from './cachedOrders';

const WRITE = /^\/(?:online-)?orders\/([^/?]+)\/(mark-paid|status|accept)/;

/**
 * Alerts the user to a payment or an acceptance that the server refused after it had waited for the network. He was told
 * that it would arrive, and has acted on it: he took the money, or the kitchen has the ticket. Returns the order's id; ''
 * for any other write, of which nothing is told.
 */
export function tellRefusedOrderWrite(url: string, error: unknown): string {
  const [, orderId, kind] = WRITE.exec(url) ?? [];
  const body = isAxiosError(error) ? parseRequestBody(error.config?.data) : null;
  const isPayment = kind === 'mark-paid';
  if (!orderId || (kind === 'status' && body?.status !== 'confirmed')) return '';
  const t = currentTexts();
  let number = '';
  patchCachedOrder(orderId, (order) => {
    number = textOf(order.orderNumber);
    return order;
  });
  const reason = sanitizeUserFacingError(error, t.tablePaymentOrderClosed);
  void dialogs.alert(
    isPayment ? t.tablePaymentLostTitle : t.tableAlertAcceptFailTitle,
    [number && `#${number}:`, reason, t.tablePaymentCheckOrders].filter(Boolean).join(' '),
  );
  return orderId;
}

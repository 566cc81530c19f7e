import { orderAPI } from '@/domain/orders/api';
import { readCreatedOrder, readOrder } from '@/domain/orders/replies';
import { formatPaymentMethodLabel, isOrderPaidOnServer } from '@/domain/orders/rules/payment';
import type { CreateOrderPayload, PosOrder } from '@/domain/orders/types';
import { getHttpStatus, withPosAuthRetry } from '@/server/http';
import { isContentRefusal } from '@/server/http/errors';
import { apiPath } from '@/server/http/path';
import { getIsOnlineCached } from '@/server/offline/network';
import { enqueueMutation } from '@/server/offline/offlineMutationQueue';
import { AuthSessionManager } from '@/server/session/AuthSessionManager';
import {
  type AccountStamp,
  currentAccountStamp,
  isSameAccount,
  isSameRestaurant,
} from '@/server/session/accountStamp';
import { onServerClock } from '@/server/session/serverClock';
import { entityId } from '@/utils/ids';
import type { SalePayment } from './types';

export type SaleAnswer =
  | { outcome: 'booked'; order: PosOrder | null }
  /** The server doesn't have the sale and won't take it as it is. */
  | { outcome: 'refused'; error: unknown }
  /** Nobody knows whether the server has the sale. */
  | { outcome: 'unknown'; error?: unknown };

/** Whether staff of the restaurant that made a sale are signed in. */
export function isOwnSale(
  { account }: { account?: AccountStamp | null },
  current = currentAccountStamp(),
): boolean {
  if (!account || !current) return current !== null;
  // The same user is enough: his restaurant may not have been known yet when the sale was made.
  return isSameAccount(account, current) || isSameRestaurant(account, current);
}

export const maySendSale = (sale: { account?: AccountStamp | null }): boolean =>
  AuthSessionManager.isAuthenticated() && isOwnSale(sale) && getIsOnlineCached();

/**
 * Sends a sale once. A refusal counts only when the server also says that it doesn't have the sale: an earlier attempt may
 * have arrived, and only its reply got lost.
 */
export async function sendSale(
  payload: CreateOrderPayload & { clientOrderId: string },
  account: AccountStamp | null | undefined,
): Promise<SaleAnswer> {
  // Checked before each request: somebody of another restaurant may have signed in while the last one ran.
  const ask = <Reply>(request: () => Promise<Reply>) =>
    withPosAuthRetry(async () => {
      if (!maySendSale({ account })) throw new Error('Signed out, or without a network');
      return request();
    });
  try {
    const { data } = await ask(() => orderAPI.createOrder(payload));
    return { outcome: 'booked', order: readCreatedOrder(data) };
  } catch (error) {
    if (!isContentRefusal(error)) return { outcome: 'unknown', error };
    try {
      const { data } = await ask(() => orderAPI.resolveOrderByClientId(payload.clientOrderId));
      const order = readOrder(data);
      return order ? { outcome: 'booked', order } : { outcome: 'unknown', error };
    } catch (silence) {
      return { outcome: getHttpStatus(silence) === 404 ? 'refused' : 'unknown', error };
    }
  }
}

/**
 * Sees to it that a booked sale is paid. The server may have taken it before the guest paid, and only the reply got lost: then
 * the payment follows by itself. False when the device can't keep it, so that the sale has to wait on.
 */
export async function followWithPayment(
  order: PosOrder | null,
  { key, paymentMethod, collected, paidAtMs, account }: SalePayment,
): Promise<boolean> {
  const isSameMethod =
    formatPaymentMethodLabel(order?.paymentMethod) === formatPaymentMethodLabel(paymentMethod);
  if (isOrderPaidOnServer(order) && isSameMethod) return true;
  const orderId = entityId(order);
  if (!orderId) return false;
  const payment = {
    id: key,
    dedupeKey: key,
    url: apiPath`/orders/${orderId}/mark-paid`,
    method: 'put',
    data: {
      paymentMethod,
      clientPaymentId: key,
      ...(paidAtMs !== undefined && { paidAt: onServerClock(paidAtMs) }),
    },
    about: collected.from,
    amount: collected.amount,
    account,
  };
  return enqueueMutation(payment).then(
    ({ ok }) => ok,
    () => false,
  );
}

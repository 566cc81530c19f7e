import { showToastQueued } from '@/domain/notifications/toastStore';
import { isOrderPaidOnServer } from '@/domain/orders/rules/payment';
import type { CreateOrderPayload, PosOrder } from '@/domain/orders/types';
import { asPaid } from '@/domain/orders/writes';
import { ids } from '@/platform/ids';
import { currentAccountStamp } from '@/server/session/accountStamp';
import { onServerClock } from '@/server/session/serverClock';
import { tellRefused, useOfflineStore, useOwnOfflineOrders, willBeSent } from './offlineStore';
import { warnUnlessStored } from './saleEnd';
import { provisionalNumber } from './salePapers';
import { put } from './storedSales';
import type { OfflineOrderEntry, SalePayment } from './types';

/*
 * Sales that still wait on the device and are listed beside the server's orders: those that were made to be paid later, for
 * the guest pays when he has eaten, whether there is a network or not, and pre-orders, for staff plan their day by them.
 */

/** The order as the server will have it. */
function orderOf({ id, timestamp, account, payload, billing, payment }: OfflineOrderEntry): PosOrder {
  return {
    ...payload,
    ...billing,
    _id: id,
    clientOrderId: id,
    // The number on the bill that the guest holds.
    orderNumber: provisionalNumber({ id }),
    createdAt: new Date(onServerClock(timestamp)).toISOString(),
    createdBy: account?.userId ?? id,
    status: 'confirmed',
    ...(payment && { paymentStatus: 'paid', paymentMethod: payment.paymentMethod }),
    syncPending: true,
  };
}

const useWaitingSales = (isListed: (payload: CreateOrderPayload) => boolean): readonly PosOrder[] =>
  useOwnOfflineOrders()
    .filter((entry) => isListed(entry.payload) && willBeSent(entry))
    .map(orderOf);

/** Those that were paid meanwhile too, so that their bill can be printed again. */
export const useUnpaidSales = () => useWaitingSales(({ paymentStatus }) => paymentStatus === 'pending');

/** Those that were paid ahead, too. */
export const useWaitingPreOrders = () => useWaitingSales(({ orderType }) => orderType === 'pre-order');

/** Adds the sales that the server's list lacks. It may have one whose reply got lost. */
export function withWaitingSales(
  orders: readonly PosOrder[],
  sales: readonly PosOrder[],
): readonly PosOrder[] {
  if (sales.length === 0) return orders;
  const missing = new Map(sales.map((sale) => [sale.clientOrderId, sale]));
  const listed = orders.map((order) => {
    const sale = missing.get(order.clientOrderId);
    if (!sale) return order;
    missing.delete(order.clientOrderId);
    const isPaidSince = isOrderPaidOnServer(sale) && !isOrderPaidOnServer(order);
    return isPaidSince ? { ...order, ...asPaid(order) } : order;
  });
  return [...missing.values(), ...listed];
}

/**
 * Notes that the guest has paid a waiting sale, which then reaches the server as paid, and tells staff what becomes of it.
 * False when it doesn't wait any more.
 */
export async function payWaitingSale(
  saleId: string,
  money: Pick<SalePayment, 'paymentMethod' | 'collected'>,
): Promise<boolean> {
  const entry = useOfflineStore.getState().offlineOrders.find(({ id }) => id === saleId);
  if (!entry) return false;
  if (!entry.payment) {
    const payment = { ...money, key: ids.uuid(), paidAtMs: Date.now(), account: currentAccountStamp() };
    useOfflineStore.setState(({ offlineOrders }) => ({
      offlineOrders: put(offlineOrders, { ...entry, payment }),
    }));
  }
  await warnUnlessStored(money.collected.amount);
  // The server may have refused the sale while staff took the money.
  if (willBeSent(entry)) showToastQueued();
  else tellRefused([saleId]);
  return true;
}

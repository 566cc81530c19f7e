import { isOnlyAdditionWaiting } from '@/domain/onlineOrders/actions';
import { putCachedOrder } from '@/domain/orders/cachedOrders';
import { orderMessengerCustomerName, orderMessengerDisplayId } from '@/domain/orders/orderMessenger';
import { statusOf } from '@/domain/orders/rules/fields';
import { getOnlineOrderStage } from '@/domain/orders/rules/onlineOrders';
import { isOrderPaidOnServer } from '@/domain/orders/rules/payment';
import type { PosOrder } from '@/domain/orders/types';
import { fetchOrder } from '@/domain/tables/runningOrder';
import { currentTexts, formatMsg } from '@/i18n';
import { dialogs } from '@/platform/dialogs';
import { userConfirms } from '@/platform/userConfirms';
import { entityId } from '@/utils/ids';
import { formatRupees } from '@/utils/money';
import { pause } from '@/utils/pause';
import { formatDecimal } from '@/utils/serverValues';

/** "₹588 is paid: give it back"; '' if nothing is paid. */
export function moneyToReturn(orders: readonly PosOrder[]): string {
  const paid = orders.filter((order) => isOrderPaidOnServer(order) && !isOnlyAdditionWaiting(order));
  const amount = paid.reduce((sum, { totalAmount }) => sum + formatDecimal(totalAmount), 0);
  return amount > 0 ? formatMsg(currentTexts().orderGiveBack, { amount: formatRupees(amount) }) : '';
}

/** The orders for which staff were told: nobody gives the money back twice. */
const told = new Set<string>();

/**
 * To be called with the server's reply once an order is cancelled: another till may have taken the money a moment before, or
 * the guest has paid on his phone.
 */
export function tellMoneyToReturn(shown: PosOrder, ended: PosOrder | null): void {
  if (!ended || statusOf(ended) !== 'cancelled' || isOrderPaidOnServer(shown)) return;
  const text = moneyToReturn([ended]);
  if (!text || told.has(entityId(shown))) return;
  told.add(entityId(shown));
  void dialogs.alert(nameOf(shown), text);
}

/**
 * After a cancellation whose reply doesn't bring the order, or got lost: finds out what the server has done, which takes a
 * while on a dead line.
 */
export async function followCancellation(shown: PosOrder): Promise<void> {
  for (let tries = 0; tries < 20; tries += 1) {
    const now = await fetchOrder(entityId(shown)).catch(() => null);
    if (now) {
      putCachedOrder(now);
      tellMoneyToReturn(shown, now);
      return;
    }
    await pause(15_000);
  }
}

/** "#A003 · Kabir" */
export const nameOf = (order: PosOrder): string =>
  [orderMessengerDisplayId(order), orderMessengerCustomerName(order)].filter(Boolean).join(' · ');

function ask(order: PosOrder, title: string, what: string, cancel: string, destructive: string) {
  // Name the order in the question: a new order moves the cards, so the finger may have pressed a button of another
  // one.
  const lines = [nameOf(order), what, moneyToReturn([order])];
  return userConfirms(title, lines.filter(Boolean).join('\n'), { cancel, destructive });
}

const ENDS = 'This order will be marked as cancelled.';

export function askToReject(order: PosOrder): Promise<boolean> {
  const t = currentTexts();
  return isOnlyAdditionWaiting(order)
    ? ask(order, t.onlineRejectAdditionTitle, t.onlineRejectAdditionBody, 'Keep order', 'Reject')
    : ask(order, 'Reject order?', ENDS, 'Keep order', 'Reject');
}

export function askToCallOff(order: PosOrder): Promise<boolean> {
  const t = currentTexts();
  const isMade = getOnlineOrderStage(order) === 'packed';
  const what = isMade ? `${t.orderCallOffMade} ${ENDS}` : ENDS;
  return ask(order, t.orderCallOffTitle, what, 'Keep order', t.orderCallOff);
}

import { isOnlyAdditionWaiting } from '@/domain/onlineOrders/actions';
import { orderMessengerCustomerName, orderMessengerDisplayId } from '@/domain/orders/orderMessenger';
import { isOrderPaidOnServer } from '@/domain/orders/rules/payment';
import type { PosOrder } from '@/domain/orders/types';
import { currentTexts, formatMsg } from '@/i18n';
import { userConfirms } from '@/platform/userConfirms';
import { formatRupees } from '@/utils/money';
import { formatDecimal } from '@/utils/serverValues';

/** "₹588 is paid: give it back"; '' if nothing is paid. */
export function moneyToReturn(orders: readonly PosOrder[]): string {
  const paid = orders.filter((order) => isOrderPaidOnServer(order) && !isOnlyAdditionWaiting(order));
  const amount = paid.reduce((sum, { totalAmount }) => sum + formatDecimal(totalAmount), 0);
  return amount > 0 ? formatMsg(currentTexts().orderGiveBack, { amount: formatRupees(amount) }) : '';
}

function ask(order: PosOrder, title: string, what: string, cancel: string, destructive: string) {
  // Name the order in the question: a new order moves the cards, so the finger may have pressed a button of another
  // one.
  const which = [orderMessengerDisplayId(order), orderMessengerCustomerName(order)];
  const lines = [which.filter(Boolean).join(' · '), what, moneyToReturn([order])];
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
  return ask(order, t.orderCallOffTitle, ENDS, 'Keep order', t.orderCallOff);
}

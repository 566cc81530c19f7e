import { isOnlyAdditionWaiting } from '@/domain/onlineOrders/actions';
import { moneyToReturn } from '@/domain/onlineOrders/moneyToReturn';
import { orderMessengerTitle } from '@/domain/orders/orderMessenger';
import { getOnlineOrderStage } from '@/domain/orders/rules/onlineOrders';
import type { PosOrder } from '@/domain/orders/types';
import { currentTexts } from '@/i18n';
import { userConfirms } from '@/platform/userConfirms';

function ask(order: PosOrder, title: string, what: string, cancel: string, destructive: string) {
  // Name the order in the question: a new order moves the cards, so the finger may have pressed a button of another
  // one. The amount stands above the name, which may look like one.
  const lines = [moneyToReturn(order), orderMessengerTitle(order), what];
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

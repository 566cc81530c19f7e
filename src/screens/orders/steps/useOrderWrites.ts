import { create } from 'zustand';
import { orderOfSale } from '@/domain/checkout/offlineStore';
import type { CheckoutPaymentMethod } from '@/domain/checkout/types';
import { payWaitingSale } from '@/domain/checkout/unpaidSales';
import { showToastDone, showToastQueued } from '@/domain/notifications/toastStore';
import { followCancellation, tellMoneyToReturn } from '@/domain/onlineOrders/moneyToReturn';
import { putCachedOrder } from '@/domain/orders/cachedOrders';
import { orderMessengerTitle } from '@/domain/orders/orderMessenger';
import { readOrder } from '@/domain/orders/replies';
import { statusOf } from '@/domain/orders/rules/fields';
import { isOrderPaidOnServer } from '@/domain/orders/rules/payment';
import { changeOrderStatus } from '@/domain/orders/statusChange';
import type { PosOrder } from '@/domain/orders/types';
import { useCompletePreOrder, useMarkPaid } from '@/domain/orders/useOrderMutations';
import { patchOrdersCacheMarkPaidOptimistic } from '@/domain/orders/writes';
import { tellOtherPayment } from '@/domain/tables/paymentAlerts';
import { fetchOrder } from '@/domain/tables/runningOrder';
import { currentTexts, formatMsg, useTranslation } from '@/i18n';
import { dialogs } from '@/platform/dialogs';
import { ids } from '@/platform/ids';
import { isRefusal, sanitizeUserFacingError } from '@/server/http/errors';
import { withPatience } from '@/server/offline/patience';
import { writeOutcome } from '@/server/offline/writeOutcome';
import { entityId } from '@/utils/ids';
import { formatRupees, round2 } from '@/utils/money';
import { formatDecimal } from '@/utils/serverValues';
import { appointmentOf } from '../card/orderFace';
import { ask } from './ask';
import { askToCallOff } from './askToEnd';

/**
 * The request ids of payments that the server hasn't answered. It may have booked one whose answer was lost. So each
 * further attempt for the order, even by another method, has the same id: otherwise the guest would pay twice.
 */
const paymentKeys = new Map<string, string>();

function paymentKeyOf(orderId: string): string {
  const key = paymentKeys.get(orderId) ?? ids.uuid();
  paymentKeys.set(orderId, key);
  return key;
}

/**
 * Asks the server for the amount before it is collected. Another till may have taken the money, or the guest may have
 * added a dish. Null if nothing is to be collected. Without a network the shown amount counts.
 */
async function amountToCollect(shown: PosOrder): Promise<number | null> {
  const t = currentTexts();
  const shownAmount = round2(formatDecimal(shown.totalAmount));
  const now = await withPatience(fetchOrder(entityId(shown))).catch(() => null);
  if (!now) return shownAmount;
  putCachedOrder(now);
  if (isOrderPaidOnServer(now) || statusOf(now) === 'cancelled') {
    void dialogs.alert(t.preordersCollectPayment, t.preordersNothingToPay);
    return null;
  }
  const amount = round2(formatDecimal(now.totalAmount));
  if (amount === shownAmount) return amount;
  const question = formatMsg(t.preordersAmountChangedBody, {
    before: formatRupees(shownAmount),
    amount: formatRupees(amount),
  });
  const buttons = [{ text: t.cancel, style: 'cancel' }, { text: t.preordersConfirmPayment }] as const;
  return (await ask(t.preordersAmountChangedTitle, question, buttons)) === 1 ? amount : null;
}

type OrderWrite = 'payment' | 'completion' | 'cancellation';

/** The write that runs for each order. There is one at a time, whichever list it was started from. */
const useRunningWrites = create<Readonly<Record<string, OrderWrite | undefined>>>()(() => ({}));

export const useRunningWrite = (order: PosOrder) => useRunningWrites((running) => running[entityId(order)]);

async function run<Reply>(id: string, kind: OrderWrite, title: string, send: () => Promise<Reply>) {
  if (!id || useRunningWrites.getState()[id]) return null;
  useRunningWrites.setState({ [id]: kind });
  const result = await writeOutcome(send());
  useRunningWrites.setState({ [id]: undefined });
  if (result.outcome === 'failed') {
    void dialogs.alert(title, sanitizeUserFacingError(result.error, 'Something went wrong'));
  }
  if (result.outcome === 'queued') showToastQueued();
  return result;
}

/** Cancels the order after staff have confirmed it. */
export async function callOffOrder(order: PosOrder): Promise<void> {
  const id = entityId(order);
  const t = currentTexts();
  const result = await run(id, 'cancellation', t.orderCallOff, async () => {
    if (!(await askToCallOff(order))) return null;
    const now = await fetchOrder(id);
    if (now) putCachedOrder(now);
    // An earlier tap has done it, and its reply got lost.
    if (now && statusOf(now) === 'cancelled') return now;
    if (isOrderPaidOnServer(now)) throw new Error(t.onlineOrderMovedOn);
    // Never queued for later: hours later the food may be on its way.
    return readOrder((await changeOrderStatus({ id, status: 'cancelled', skipOfflineQueue: true })).data);
  });
  if (result?.outcome === 'saved') tellMoneyToReturn(order, result.value);
  if (result?.outcome === 'failed') void followCancellation(order);
}

/** False when the sale has reached the server meanwhile: it is paid there like any order. */
async function collectWaiting(sale: PosOrder, paymentMethod: CheckoutPaymentMethod): Promise<boolean> {
  if (paymentMethod === 'pay_later') return false;
  const collected = { from: orderMessengerTitle(sale), amount: formatDecimal(sale.totalAmount) };
  return payWaitingSale(entityId(sale), { paymentMethod, collected });
}

/** Takes the payment for orders without a table and hands them over. The screen may be left meanwhile. */
export function useOrderWrites() {
  const { t } = useTranslation();
  const { mutateAsync: markPaid } = useMarkPaid();
  const { mutateAsync: complete } = useCompletePreOrder();
  return {
    async collect(shown: PosOrder, paymentMethod: CheckoutPaymentMethod): Promise<void> {
      if (shown.syncPending && (await collectWaiting(shown, paymentMethod))) return;
      const order = orderOfSale(entityId(shown)) ?? shown;
      const id = entityId(order);
      const clientPaymentId = paymentKeyOf(id);
      let amount: number | null = null;
      const result = await run(id, 'payment', t.preordersCollectPayment, async () => {
        amount = await amountToCollect(order);
        if (amount === null) return null;
        const collected = { from: orderMessengerTitle(order), amount };
        return markPaid({ id, paymentMethod, collected, idempotencyKey: clientPaymentId });
      });
      if (result?.outcome === 'queued') patchOrdersCacheMarkPaidOptimistic(id);
      if (result?.outcome === 'saved' || (result?.outcome === 'failed' && isRefusal(result.error))) {
        paymentKeys.delete(id);
      }
      if (result?.outcome !== 'saved' || amount === null) return;
      // Another till may have booked a payment at the same moment. The server keeps the first one, so tell staff if
      // it isn't this one.
      const booked = readOrder(result.value?.data);
      const money = { amount, paymentMethod, clientPaymentId };
      if (tellOtherPayment(`${orderMessengerTitle(order)}:`, money, booked)) return;
      showToastDone({ title: t.preordersPaymentCollected, subtitle: formatRupees(amount) });
    },
    async complete(order: PosOrder): Promise<void> {
      // The button stands where "Collect payment" was, also for tomorrow's cake, which would never be cooked.
      const which = [orderMessengerTitle(order), ...appointmentOf(order)].join(' · ');
      const answer = await ask(t.preordersCompleteTitle, `${which}\n${t.preordersCompleteBody}`, [
        { text: t.cancel, style: 'cancel' },
        { text: t.preordersCompleteAction },
      ]);
      if (answer !== 1) return;
      const id = entityId(order);
      const result = await run(id, 'completion', t.preordersCompleteAction, () => complete({ id }));
      if (result?.outcome === 'saved') showToastDone({ title: t.preordersCompleteSuccess });
    },
  };
}

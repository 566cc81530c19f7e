import type { PosOrder } from '@/domain/orders/types';
import { currentTexts } from '@/i18n/currentTexts';
import { formatMsg } from '@/i18n/formatMsg';
import { dialogs } from '@/platform/dialogs';
import { getHttpStatus, getServerMessage, sanitizeUserFacingError } from '@/server/http';
import { formatRupees } from '@/utils/money';
import { cachedTableNumber } from './cachedTables';
import type { DineInWrite } from './dineIn/dineInTypes';

/* The guests have paid and left, and nobody looks at their table any more: what is wrong with a payment is told in an alert. */

type Payment = DineInWrite & { kind: 'pay' };

/** The server may round. */
const SAME_WITHIN_RUPEES = 0.5;

function tell(title: string, tableId: string, text: string, advice = currentTexts().tablePaymentCheckOrders) {
  const table = cachedTableNumber(tableId);
  const place = table && formatMsg(currentTexts().tablePaymentPlace, { table });
  void dialogs.alert(title, [place, text, advice].filter(Boolean).join(' '));
}

const methodOf = (method: string | null | undefined): string => {
  const t = currentTexts();
  const names: Record<string, string> = {
    cash: t.payMethodCash,
    upi: t.payMethodUpi,
    card: t.payMethodCard,
  };
  return names[method ?? ''] ?? method ?? '';
};

/** The server has refused the payment for good. */
export function tellLostPayment({ tableId, amount, paymentMethod }: Payment, error: unknown): void {
  const t = currentTexts();
  const reason = reasonOf(error, t.tablePaymentOrderClosed);
  const payment = { amount: formatRupees(amount), method: methodOf(paymentMethod) };
  tell(t.tablePaymentLostTitle, tableId, `${reason} ${formatMsg(t.tablePaymentLost, payment)}`);
}

/** The server has refused what was done at a table while nobody could know; it is tried again now and then. */
export function tellRefusedWrite(write: DineInWrite, error: unknown): void {
  if (write.kind === 'pay') {
    tellLostPayment(write, error);
    return;
  }
  const t = currentTexts();
  const title = write.kind === 'free' ? t.tableAlertFreeFailTitle : t.saleRefusedLaterTitle;
  tell(title, write.tableId, reasonOf(error, t.tablePaymentOrderClosed));
}

/** The words for a lost session would hide why somebody has no right to it. */
const reasonOf = (error: unknown, fallback: string): string =>
  (getHttpStatus(error) === 403 && getServerMessage(error)) || sanitizeUserFacingError(error, fallback);

/**
 * What nobody expects of a payment that the server has taken: another device has changed the order, or taken its payment,
 * since the bill was shown here; or staff were told that it is in no order.
 */
export function tellBookedPayment(payment: Payment, order: PosOrder | null, wasRefused: boolean): void {
  const { tableId, amount, paymentMethod } = payment;
  const booked = Number(order?.totalAmount ?? amount);
  const bookedMethod = order?.paymentMethod || paymentMethod;
  const t = currentTexts();
  if (Math.abs(booked - amount) <= SAME_WITHIN_RUPEES && bookedMethod === paymentMethod) {
    const values = { amount: formatRupees(amount), method: methodOf(paymentMethod) };
    if (wasRefused) tell(t.tablePaymentBookedTitle, tableId, formatMsg(t.tablePaymentBooked, values), '');
    return;
  }
  tell(
    t.tablePaymentOtherTitle,
    tableId,
    formatMsg(t.tablePaymentOther, {
      amount: formatRupees(amount),
      method: methodOf(paymentMethod),
      booked: formatRupees(booked),
      bookedMethod: methodOf(bookedMethod),
    }),
  );
}

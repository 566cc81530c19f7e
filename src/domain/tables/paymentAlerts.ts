import { formatPaymentMethodLabel } from '@/domain/orders/rules/payment';
import type { PosOrder } from '@/domain/orders/types';
import { currentTexts } from '@/i18n/currentTexts';
import { formatMsg } from '@/i18n/formatMsg';
import { dialogs } from '@/platform/dialogs';
import { explainFailure } from '@/server/http/errors';
import { onServerClock } from '@/server/session/serverClock';
import { formatRupees } from '@/utils/money';
import { tableNumberOf } from './cachedTables';
import type { DineInWrite } from './dineIn/dineInTypes';

/* The guests have paid and left, and nobody looks at their table any more: what is wrong with a payment is told in an alert. */

type Payment = DineInWrite & { kind: 'pay' };

/** The server may round. */
const SAME_WITHIN_RUPEES = 0.5;

const placeOf = (write: DineInWrite): string => {
  const table = tableNumberOf(write);
  return table && formatMsg(currentTexts().tablePaymentPlace, { table });
};

function tell(title: string, place: string, text: string, advice = currentTexts().tablePaymentCheckOrders) {
  void dialogs.alert(title, [place, text, advice].filter(Boolean).join(' '));
}

const methodOf = (method: string): string => formatPaymentMethodLabel(method, currentTexts());

/** The server has refused the payment for good. */
export const tellLostPayment = (payment: Payment, error: unknown): void =>
  tellLostMoney(placeOf(payment), payment, error);

interface Money {
  amount: number;
  paymentMethod: string;
  /** When it was taken, by the server's clock. */
  paidAt?: number;
  /** Under which the server was told of it. */
  clientPaymentId?: string;
}

/** For clocks that differ. */
const SURELY_MS = 60_000;

/**
 * Whether the server has booked another payment than this one: the guest has paid online, or at another till, and the lists
 * may have shown the order as open. Where the server doesn't tell whose payment it has, it is another one if the order hasn't
 * changed since the money was taken.
 */
function wasPaidBefore(order: PosOrder | null, { paidAt = 0, clientPaymentId }: Money): boolean {
  if (clientPaymentId && order?.clientPaymentId !== undefined) {
    return order.clientPaymentId !== clientPaymentId;
  }
  return Date.parse(order?.updatedAt ?? '') < paidAt - SURELY_MS;
}

export function tellLostMoney(place: string, { amount, paymentMethod }: Money, error: unknown): void {
  const t = currentTexts();
  const reason = explainFailure(error, t.tablePaymentOrderClosed);
  const payment = { amount: formatRupees(amount), method: methodOf(paymentMethod) };
  tell(t.tablePaymentLostTitle, place, `${reason} ${formatMsg(t.tablePaymentLost, payment)}`);
}

/**
 * The server has refused something that was done at a table, and nobody waits for its answer any more. It is tried again now
 * and then.
 */
export function tellRefusedWrite(write: DineInWrite, error: unknown): void {
  if (write.kind === 'pay') {
    tellLostPayment(write, error);
    return;
  }
  const t = currentTexts();
  const title = write.kind === 'free' ? t.tableAlertFreeFailTitle : t.saleRefusedLaterTitle;
  tell(title, placeOf(write), explainFailure(error, t.tablePaymentOrderClosed));
}

/**
 * Alerts staff to a payment that the server has taken, but not as they expect: another device has changed or paid the order
 * since the bill was shown here, or they were told that the payment had failed.
 */
export function tellBookedPayment(payment: Payment, order: PosOrder | null, wasRefused: boolean): void {
  const { amount, paymentMethod, paidAtMs, key: clientPaymentId } = payment;
  const place = placeOf(payment);
  const paidAt = paidAtMs && onServerClock(paidAtMs);
  const money = { amount, paymentMethod, paidAt, clientPaymentId };
  if (tellOtherPayment(place, money, order) || !wasRefused) return;
  const t = currentTexts();
  const values = { amount: formatRupees(amount), method: methodOf(paymentMethod) };
  tell(t.tablePaymentBookedTitle, place, formatMsg(t.tablePaymentBooked, values), '');
}

/** Tells that the books hold another payment than the one that was taken here; false when it is the same. */
export function tellOtherPayment(place: string, money: Money, order: PosOrder | null): boolean {
  const { amount, paymentMethod } = money;
  const booked = Number(order?.totalAmount ?? amount);
  const method = methodOf(paymentMethod);
  const bookedMethod = methodOf(order?.paymentMethod || paymentMethod);
  const isSame = Math.abs(booked - amount) <= SAME_WITHIN_RUPEES && bookedMethod === method;
  if (isSame && !wasPaidBefore(order, money)) return false;
  const t = currentTexts();
  const values = { amount: formatRupees(amount), method, booked: formatRupees(booked), bookedMethod };
  const text = isSame ? t.tablePaymentTwice : t.tablePaymentOther;
  tell(t.tablePaymentOtherTitle, place, formatMsg(text, values));
  return true;
}

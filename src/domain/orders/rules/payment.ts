import type { PosOrder } from '@/domain/orders/types';
import { billingReportsEn } from '@/i18n/en/billingReports';
import { round2 } from '@/utils/money';
import { formatDecimal, textOf } from '@/utils/serverValues';
import { asOrder, orderTypeOf } from './fields';

/** How staff take a payment, in the order in which every screen lists it. */
const TAKEN_BY_STAFF = { cash: 'payMethodCash', upi: 'payMethodUpi', card: 'payMethodCard' } as const;

/** Orders and reports also tell of guests who paid without staff. */
const METHOD_NAMES = { ...TAKEN_BY_STAFF, online: 'payMethodOnline', offline: 'payMethodOffline' } as const;

export type PaymentMethod = keyof typeof TAKEN_BY_STAFF;
export type AnyPaymentMethod = keyof typeof METHOD_NAMES;

export const PAYMENT_METHODS = Object.keys(TAKEN_BY_STAFF) as PaymentMethod[];

/** Without `texts` in English: the checkout and the orders list name the methods so in the Hindi app, too. */
export function formatPaymentMethodLabel(
  method: string | null | undefined,
  texts: Record<(typeof METHOD_NAMES)[AnyPaymentMethod], string> = billingReportsEn,
): string {
  // Some servers write the methods in capitals.
  const name = METHOD_NAMES[String(method).trim().toLowerCase() as AnyPaymentMethod];
  return texts[name] ?? method ?? '';
}

const PAID = new Set(['paid', 'complete', 'collected', 'success']);

export function isOrderPaidOnServer(value: unknown): boolean {
  const order = asOrder(value);
  if (!order) return false;
  if (order.isPaid === true || order.paid === true) return true;
  return PAID.has(textOf(order.paymentStatus ?? order.payment_state).toLowerCase());
}

/** What the guest pays for having the dishes brought. Some servers don't name it, but have it in the total. */
export function deliveryChargeOf(order: PosOrder): number {
  const { deliveryCharge, totalAmount, subtotal, taxAmount } = order;
  if (deliveryCharge != null) return formatDecimal(deliveryCharge);
  const isDelivered = [orderTypeOf(order), order.preOrderFulfillmentType].includes('delivery');
  if (!isDelivered || subtotal == null) return 0;
  const rest = round2(formatDecimal(totalAmount) - formatDecimal(subtotal) - formatDecimal(taxAmount));
  // Less than a rupee comes from rounding the total.
  return rest >= 1 ? rest : 0;
}

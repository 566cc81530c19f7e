import type { PosOrder } from '@/domain/orders/types';
import { round2 } from '@/utils/money';
import { formatDecimal, textOf } from '@/utils/serverValues';
import { asOrder, orderTypeOf } from './fields';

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

const METHOD_LABELS = new Map([
  ['upi', 'UPI'],
  ['cash', 'Cash'],
  ['card', 'Card'],
  ['online', 'Online'],
  ['offline', 'Offline'],
]);

export function formatPaymentMethodLabel(method: string | null | undefined): string {
  return METHOD_LABELS.get(String(method).toLowerCase()) ?? method ?? '';
}

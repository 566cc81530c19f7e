import { textOf } from '@/utils/serverValues';
import { asOrder } from './fields';

const PAID = new Set(['paid', 'complete', 'collected', 'success']);

export function isOrderPaidOnServer(value: unknown): boolean {
  const order = asOrder(value);
  if (!order) return false;
  if (order.isPaid === true || order.paid === true) return true;
  return PAID.has(textOf(order.paymentStatus ?? order.payment_state).toLowerCase());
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

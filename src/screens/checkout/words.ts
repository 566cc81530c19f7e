/*
 * Chooses the checkout's wording by order type and by payment method. The functions only look up
 * or build text, so they can be called during any render.
 */
import type { CartOrderType } from '@/domain/cart/types';
import { formatRupees } from '@/utils/money';

const ORDER_TYPES: Record<CartOrderType, { label: string; kotNote: string }> = {
  counter: { label: 'Counter', kotNote: 'KOT note (counter)' },
  takeaway: { label: 'Parcel', kotNote: 'KOT note (parcel)' },
  'pre-order': { label: 'Pre-order', kotNote: 'KOT note (pre-order)' },
  'dine-in': { label: 'Dine-in', kotNote: 'KOT note (counter)' },
};

/**
 * A type that the table lacks at run time gets the counter's words instead of undefined, which
 * callers would fail to read a label from.
 */
export const orderTypeWords = (orderType: CartOrderType) => ORDER_TYPES[orderType] ?? ORDER_TYPES.counter;

export function checkoutCtaLabel(method: string, total: number): string {
  const amount = formatRupees(total);
  if (method === 'upi') return `Request ${amount} via UPI`;
  if (method === 'card') return `Charge ${amount}`;
  // Cash has no case of its own: whatever isn't upi, card or pay_later reads as money collected
  // now.
  return method === 'pay_later' ? `Create bill · ${amount}` : `Collect ${amount}`;
}

export const checkoutCtaSubtitle = (method: string): string =>
  method === 'pay_later' ? 'Collect payment later · sync order' : 'Mark paid · sync order';

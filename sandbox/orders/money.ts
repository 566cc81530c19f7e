import { round2 } from '@/utils/money';
import type { RestaurantSettings } from '../restaurant/types';
import type { Order } from './types';

type TaxSettings = Pick<RestaurantSettings, 'gstEnabled' | 'gstMode' | 'defaultGstPercent' | 'igstPercent'>;

export type Totals = Pick<
  Order,
  | 'subtotal'
  | 'discountAmount'
  | 'taxAmount'
  | 'cgstAmount'
  | 'sgstAmount'
  | 'igstAmount'
  | 'totalAmount'
  | 'gstEnabled'
  | 'receiptType'
>;

type Priced = Pick<Order, 'orderType' | 'customerTableQrOrder' | 'gstEnabled' | 'discountAmount'> & {
  items: { price: number; quantity: number; awaitingGuestQrAddonAccept?: boolean }[];
};

/**
 * The amounts of an order. Lines that staff haven't accepted yet cost nothing. A guest who was charged more than the lines
 * cost has paid tax on top, and one who was charged just that has paid it with them, whatever the restaurant's taxes are by
 * now.
 */
export function orderTotals(order: Priced, settings: TaxSettings, charged = 0): Totals {
  const counting = order.items.filter((line) => !line.awaitingGuestQrAddonAccept);
  const itemsTotal = round2(counting.reduce((sum, line) => sum + line.price * line.quantity, 0));
  const untaxed = (totalAmount: number, discountAmount: number, gstEnabled: boolean): Totals => ({
    subtotal: totalAmount,
    discountAmount,
    taxAmount: 0,
    cgstAmount: 0,
    sgstAmount: 0,
    igstAmount: 0,
    totalAmount,
    gstEnabled,
    receiptType: 'customer_receipt',
  });

  // At a table guests pay the menu's prices, without tax on top.
  if (order.orderType === 'dine-in' || order.customerTableQrOrder) return untaxed(itemsTotal, 0, false);

  const { discountAmount } = order;
  const base = Math.max(0, round2(itemsTotal - discountAmount));
  const isTaxCharged = order.gstEnabled && charged > base;
  const gstEnabled =
    isTaxCharged || (order.gstEnabled && settings.gstEnabled && settings.gstMode !== 'no_tax');
  if (!gstEnabled || base === 0) return untaxed(base, discountAmount, gstEnabled);

  const rate = settings.defaultGstPercent / 100;
  const isInclusive = charged === base || (settings.gstMode === 'inclusive' && !isTaxCharged);
  const subtotal = isInclusive ? round2(base / (1 + rate)) : base;
  const total = isTaxCharged ? charged : isInclusive ? base : base + round2(base * rate);
  const taxAmount = round2(total - subtotal);
  const isInterstate = settings.igstPercent > 0;
  const cgstAmount = isInterstate ? 0 : round2(taxAmount / 2);
  return {
    subtotal,
    discountAmount,
    taxAmount,
    cgstAmount,
    sgstAmount: isInterstate ? 0 : round2(taxAmount - cgstAmount),
    igstAmount: isInterstate ? taxAmount : 0,
    totalAmount: round2(subtotal + taxAmount),
    gstEnabled,
    receiptType: 'tax_invoice',
  };
}

import { round2 } from '@/utils/money';
import type { DeliverySettings, RestaurantSettings } from '../restaurant/types';
import type { Order } from './types';

type TaxSettings = Pick<RestaurantSettings, 'gstEnabled' | 'gstMode' | 'defaultGstPercent' | 'igstPercent'>;

type Totals = Pick<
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

interface PricedLine {
  price: number;
  quantity: number;
  awaitingGuestQrAddonAccept?: boolean;
}

type Priced = Pick<Order, 'orderType' | 'customerTableQrOrder' | 'gstEnabled' | 'discountAmount'> & {
  deliveryCharge?: number;
  items: PricedLine[];
};

const costOf = (lines: PricedLine[]): number =>
  round2(lines.reduce((sum, line) => sum + line.price * line.quantity, 0));

/** What a guest pays for having the dishes brought. */
export function deliveryChargeOf(
  order: Pick<Order, 'orderType' | 'preOrderFulfillmentType'> & { items: PricedLine[] },
  { deliveryCharge, freeDeliveryAbove }: Pick<DeliverySettings, 'deliveryCharge' | 'freeDeliveryAbove'>,
): number {
  const isFree = freeDeliveryAbove > 0 && costOf(order.items) >= freeDeliveryAbove;
  return [order.orderType, order.preOrderFulfillmentType].includes('delivery') && !isFree
    ? round2(deliveryCharge)
    : 0;
}

/**
 * The amounts of an order. Lines that staff haven't accepted yet cost nothing. A guest who was charged more than the lines
 * cost has paid tax on top, and one who was charged just that has paid it with them, whatever the restaurant's taxes are by
 * now. The delivery comes on top, untaxed.
 */
export function orderTotals(order: Priced, settings: TaxSettings, charged = 0): Totals {
  const { deliveryCharge = 0 } = order;
  const totals = dishTotals(order, settings, round2(charged - deliveryCharge));
  return { ...totals, totalAmount: round2(totals.totalAmount + deliveryCharge) };
}

function dishTotals(order: Priced, settings: TaxSettings, charged: number): Totals {
  const counting = order.items.filter((line) => !line.awaitingGuestQrAddonAccept);
  const itemsTotal = costOf(counting);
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

import type { GstBreakdown } from '@/paper/types';
import { round2 } from '@/utils/money';
import type { BillingSettings, GstMode } from './billingSettings';

/** What an order costs, in rupees with two decimals. */
export interface OrderBilling {
  /** Before the discount. */
  itemsSubtotal: number;
  /** The taxable amount: after the discount, without the tax. */
  subtotal: number;
  discountAmount: number;
  /** Only on orders that guests have brought to them. */
  deliveryCharge?: number;
  taxAmount: number;
  cgstAmount: number;
  sgstAmount: number;
  igstAmount: number;
  /** What the customer pays. */
  grandTotal: number;
  /** Whether the order is taxed. */
  gstEnabled: boolean;
  gstMode: GstMode;
  receiptType: 'tax_invoice' | 'customer_receipt';
  /** Null without tax, and when the restaurant doesn't show it. */
  gstBreakdown: GstBreakdown | null;
}

/** Below this an IGST rate counts as 0. */
const SMALLEST_IGST_PERCENT = 0.001;

/**
 * The discount comes off before the tax, and is never more than the items cost. `gstOverride` is the choice made for this order; it can't tax the sales of a
 * restaurant that has no tax.
 */
export function computeOrderBilling(
  itemsTotal: number,
  settings: Pick<
    BillingSettings,
    'gstEnabled' | 'gstMode' | 'defaultGstPercent' | 'igstPercent' | 'showGstBreakup'
  >,
  gstOverride?: boolean | null,
  discount = 0,
): OrderBilling {
  const itemsSubtotal = round2(itemsTotal);
  const discountAmount = Math.min(Math.max(0, round2(discount)), Math.max(0, itemsSubtotal));
  const discounted = round2(Math.max(0, itemsSubtotal - discountAmount));
  const { gstMode, defaultGstPercent: gstPercent } = settings;

  if (discounted <= 0 || !(gstOverride ?? settings.gstEnabled) || gstMode === 'no_tax') {
    return {
      itemsSubtotal,
      subtotal: discounted,
      discountAmount,
      taxAmount: 0,
      cgstAmount: 0,
      sgstAmount: 0,
      igstAmount: 0,
      grandTotal: discounted,
      gstEnabled: false,
      gstMode: 'no_tax',
      receiptType: 'customer_receipt',
      gstBreakdown: null,
    };
  }

  const rate = gstPercent / 100;
  const isInclusive = gstMode === 'inclusive';
  const taxable = isInclusive ? round2(discounted / (1 + rate)) : discounted;
  const totalGst = isInclusive ? round2(discounted - taxable) : round2(discounted * rate);
  const isInterstate = settings.igstPercent > SMALLEST_IGST_PERCENT;
  const igst = isInterstate ? totalGst : 0;
  const cgst = isInterstate ? 0 : round2(totalGst / 2);
  // The rest, so that an odd paisa is neither lost nor counted twice.
  const sgst = isInterstate ? 0 : round2(totalGst - cgst);
  return {
    itemsSubtotal,
    subtotal: taxable,
    discountAmount,
    taxAmount: totalGst,
    cgstAmount: cgst,
    sgstAmount: sgst,
    igstAmount: igst,
    grandTotal: isInclusive ? discounted : round2(discounted + totalGst),
    gstEnabled: true,
    gstMode,
    receiptType: 'tax_invoice',
    gstBreakdown: settings.showGstBreakup ? { taxable, cgst, sgst, igst, totalGst, gstPercent } : null,
  };
}

import { exactNumber } from '@/domain/inventory/quantities';
import { formatIndianNumber, round2 } from '@/utils/money';
import { formatDecimal } from '@/utils/serverValues';
import type {
  EntryLineTotals,
  PaymentStatus,
  PurchaseEntrySummary,
  PurchaseOrder,
  PurchaseOrderItem,
  SavedPurchaseEntry,
} from './types';

/* What orders, their lines and bills come to. */

export const poItemIngredientId = ({ ingredient }: PurchaseOrderItem): string => ingredient._id;

export const poItemIngredientName = ({ ingredient }: PurchaseOrderItem): string =>
  ingredient.name_en || ingredient.name || 'Ingredient';

/** What is still to come of a line. `exactNumber`, for 0.3 - 0.1 is 0.19999999999999998. */
export const poItemRemaining = ({ orderedQuantity, receivedQuantity }: PurchaseOrderItem): number =>
  Math.max(0, Number(exactNumber(orderedQuantity - receivedQuantity)));

const amountOf = ({ items }: PurchaseOrder, quantity: 'orderedQuantity' | 'receivedQuantity') =>
  items.reduce((sum, item) => sum + item[quantity] * item.purchasePricePerUnit, 0);

/** What the order comes to if all of it arrives. */
export const poTotalAmount = (order: PurchaseOrder): number =>
  order.items.length > 0 ? amountOf(order, 'orderedQuantity') : order.totalAmount;

export const poHasQuotedPricing = ({ items }: PurchaseOrder): boolean =>
  items.some(({ purchasePricePerUnit }) => purchasePricePerUnit > 0);

export const poQuotedAmount = (order: PurchaseOrder): number =>
  poHasQuotedPricing(order) ? poTotalAmount(order) : 0;

export const poReceivedAmount = (order: PurchaseOrder): number => amountOf(order, 'receivedQuantity');

/** The value of what has come; before anything has, of what was ordered. */
export const poDisplayAmount = (order: PurchaseOrder): number =>
  Math.max(0, poReceivedAmount(order)) || poQuotedAmount(order);

export const purchaseEntryGrandTotal = ({ summary }: SavedPurchaseEntry): number => summary.grandTotal;

/** "1,23,456.50", without the rupee sign. */
export const formatInr = (amount: unknown): string => formatIndianNumber(formatDecimal(amount), 2, 2);

/** "₹42.00", "₹0.045": a gram of sugar costs less than a paisa. */
export const formatUnitPrice = (price: number): string => `₹${formatIndianNumber(price, 2, 6)}`;

/** CGST and SGST are rounded one by one, so together they may be a paisa more than IGST on the same line. */
export function computeEntryLineTotals(
  quantity: number,
  price: number,
  gstPct: number,
  isInterState: boolean,
): EntryLineTotals {
  const taxable = round2(quantity * price);
  const gst = round2((taxable * gstPct) / 100);
  const half = isInterState ? 0 : round2(gst / 2);
  const igst = isInterState ? gst : 0;
  return { taxable, cgst: half, sgst: half, igst, total: round2(taxable + half + half + igst) };
}

/** The sums of a bill. `partlyPaid` counts only if the status is "Partial". */
export function summarizeEntry(
  lines: readonly EntryLineTotals[],
  status: PaymentStatus,
  partlyPaid: number,
): PurchaseEntrySummary {
  const sumOf = (member: keyof EntryLineTotals) => round2(lines.reduce((sum, line) => sum + line[member], 0));
  const grandTotal = sumOf('total');
  const paidAmount = { Unpaid: 0, Partial: partlyPaid, Paid: grandTotal }[status];
  return {
    taxable: sumOf('taxable'),
    cgst: sumOf('cgst'),
    sgst: sumOf('sgst'),
    igst: sumOf('igst'),
    grandTotal,
    paidAmount,
    balanceAmount: Math.max(0, round2(grandTotal - paidAmount)),
  };
}

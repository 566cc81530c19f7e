import { exactNumber } from '@/domain/inventory/quantities';
import type { RawMaterial } from '@/domain/inventory/types';
import { round2 } from '@/utils/money';
import { poItemIngredientName, poItemRemaining } from './amounts';
import type { EntryLineTotals, PaymentStatus, PurchaseEntrySummary, PurchaseOrder } from './types';

/** A line of an order while its goods are being received. */
export interface ReceivingLine {
  ingredientId: string;
  name: string;
  unit: string;
  ordered: number;
  receivedSoFar: number;
  remaining: number;
  /** As typed, like price and GST. */
  receivedQty: string;
  price: string;
  gstPct: string;
}

/** An order with what the restaurant knows of ingredients that the server has named by their ids alone. */
export function enrichPurchaseOrderItems(
  order: PurchaseOrder,
  materials: readonly RawMaterial[],
): PurchaseOrder {
  if (order.items.every(({ ingredient }) => ingredient.unit)) return order;
  const byId = new Map(materials.map((material) => [material._id, material]));
  const items = order.items.map((item) => {
    const { _id, name, name_en, unit } = item.ingredient;
    const known = byId.get(_id);
    if (unit || !known) return item;
    const names = name || name_en ? { name, name_en } : { name: known.name, name_en: known.name_en };
    return { ...item, ingredient: { _id, ...names, unit: known.unit } };
  });
  return { ...order, items };
}

export function buildReceiveItemsFromPurchaseOrder(
  order: PurchaseOrder,
  materials: readonly RawMaterial[] = [],
): ReceivingLine[] {
  return enrichPurchaseOrderItems(order, materials)
    .items.filter(({ ingredient }) => ingredient._id)
    .map((item) => ({
      ingredientId: item.ingredient._id,
      name: poItemIngredientName(item),
      unit: item.ingredient.unit || 'kg',
      ordered: item.orderedQuantity,
      receivedSoFar: item.receivedQuantity,
      remaining: poItemRemaining(item),
      receivedQty: '0',
      price: item.purchasePricePerUnit > 0 ? exactNumber(item.purchasePricePerUnit) : '',
      gstPct: '5',
    }));
}

/** The one way to the tax of a line. Each half is rounded by itself, also where the vendor's own sum is a paisa less. */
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

/** The sums of a bill. `partlyPaid` counts where the bill is paid in part. */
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

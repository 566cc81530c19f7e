import { exactNumber, exactStockDisplay, readQuantity } from '@/domain/inventory/quantities';
import type { RawMaterial } from '@/domain/inventory/types';
import { latinDigits } from '@/utils/latinDigits';
import { poItemIngredientName, poItemRemaining } from './amounts';
import type { PurchaseOrder } from './types';

/* How much of an order arrives now, line by line. Quantities are in the ingredient's own unit. */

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

/** Adds names and units where the server has sent only the ids of ingredients. */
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

export const RECEIVE_PRESETS = [
  { key: '25', fraction: 0.25, label: '25%' },
  { key: '50', fraction: 0.5, label: '50%' },
  { key: '75', fraction: 0.75, label: '75%' },
  { key: '100', fraction: 1, label: '100%' },
] as const;

/** How much plus and minus change the quantity. `max`: what is still open. */
export function qtyStepForUnit(unit: string, max: number): number {
  const written = unit.trim().toLowerCase();
  if (written.includes('piece') || written === 'pcs' || written === 'pc') return 1;
  if (written === 'kg' || written.includes('kilogram')) return max >= 2 ? 0.5 : 0.25;
  if (written.includes('gram') || written === 'g' || written === 'ml') return max >= 500 ? 100 : 50;
  if (written.includes('liter') || written === 'l') return 0.25;
  return max >= 10 ? 1 : 0.1;
}

/** From 0 to `max`, to a thousandth. */
export function clampReceiveQty(value: number, max: number): number {
  if (!Number.isFinite(value)) return 0;
  return Math.max(0, Math.min(max, Math.round(value * 1000) / 1000));
}

export const presetReceiveQty = (remaining: number, fraction: number): number =>
  remaining > 0 ? clampReceiveQty(remaining * fraction, remaining) : 0;

/** "1.5 KG", "0.125 KG". */
export const fmtReceiveQty = (quantity: number, unit: string): string => exactStockDisplay(quantity, unit);

/** What the field shows after typing: the text itself, or the most that can be received if it says more. */
export function typedReceiveQty(text: string, max: number, unit: string): string {
  const given = latinDigits(text);
  // Keep a wrong unit: the field marks it as an error. Without it, "150 g" would become 150 kg.
  if (/\p{L}/u.test(given) && readQuantity(given, unit) === null) return given;
  const typed = given.replace(/[^\d.,]/g, '');
  const value = readQuantity(typed);
  if (value === null) return typed;
  const allowed = clampReceiveQty(value, max);
  return allowed === value ? typed : exactNumber(allowed);
}

/** What arrives now; 0 where nothing is typed, or nothing that can be read. */
export const receivedNow = ({ receivedQty, unit }: Pick<ReceivingLine, 'receivedQty' | 'unit'>): number =>
  readQuantity(receivedQty, unit) ?? 0;

/** The same, but 0 if it is more than is still open: then somebody else has received goods meanwhile. */
export const expectedNow = (line: ReceivingLine): number =>
  receivedNow(line) > line.remaining ? 0 : receivedNow(line);

/** From 0 to 1, with what arrives now. */
export function receiveLineProgress(line: ReceivingLine): number {
  if (line.ordered <= 0) return 0;
  return Math.min(1, Math.max(0, (line.receivedSoFar + expectedNow(line)) / line.ordered));
}

export const receiveLineProgressPct = (line: ReceivingLine): number =>
  Math.round(receiveLineProgress(line) * 100);

export interface ReceivingWorkspaceStats {
  totalLines: number;
  completeLines: number;
  pendingLines: number;
  /** Lines of which something arrives now. */
  receivingLines: number;
  /** From 0 to 1. */
  progressRatio: number;
}

export function computeReceivingStats(lines: readonly ReceivingLine[]): ReceivingWorkspaceStats {
  const totalLines = lines.length;
  const pendingLines = lines.filter(
    (line) => line.remaining > 0 && expectedNow(line) < line.remaining,
  ).length;
  const progress = lines.reduce((sum, line) => sum + receiveLineProgress(line), 0);
  return {
    totalLines,
    completeLines: totalLines - pendingLines,
    pendingLines,
    receivingLines: lines.filter((line) => receivedNow(line) > 0).length,
    progressRatio: progress / Math.max(1, totalLines),
  };
}

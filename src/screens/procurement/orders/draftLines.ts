import { exactNumber, readQuantity } from '@/domain/inventory/quantities';
import { materialDisplayName } from '@/domain/inventory/stockRules';
import type { RawMaterial } from '@/domain/inventory/types';
import { defaultEntryUnit, findEntryUnit, type StockEntryUnit } from '@/domain/inventory/units';

export interface PurchaseOrderDraftLine {
  materialId: string;
  name: string;
  /** In which the ingredient's stock is kept. */
  unit: string;
  /** As typed, in the entry unit. */
  orderedQuantity: string;
  entryUnitKey: string;
}

export function draftLineOf(material: RawMaterial, suggestedQuantity = 1): PurchaseOrderDraftLine {
  const { _id, unit } = material;
  return {
    materialId: _id,
    name: materialDisplayName(material),
    unit,
    orderedQuantity: exactNumber(suggestedQuantity),
    entryUnitKey: defaultEntryUnit(unit).key,
  };
}

/** The quantity in the ingredient's own unit: 0 for an empty field, null for text that is no quantity. */
export function lineBaseQuantity({ orderedQuantity, unit, entryUnitKey }: PurchaseOrderDraftLine) {
  const entryUnit = findEntryUnit(unit, entryUnitKey);
  const quantity = orderedQuantity.trim() ? readQuantity(orderedQuantity, entryUnit.key) : 0;
  if (quantity === null || quantity < 0) return null;
  return Number(exactNumber(quantity * entryUnit.toBaseFactor));
}

/** The same amount, typed in another unit. */
export function inEntryUnit(
  line: PurchaseOrderDraftLine,
  { key, toBaseFactor }: StockEntryUnit,
): PurchaseOrderDraftLine {
  const base = lineBaseQuantity(line);
  const isAmount = line.orderedQuantity.trim() !== '' && base !== null;
  const orderedQuantity = isAmount ? exactNumber(base / toBaseFactor) : line.orderedQuantity;
  return { ...line, entryUnitKey: key, orderedQuantity };
}

/*
 * Turns one ingredient, as the server sends it, into a `RawMaterial`. Recipe mappings use it too,
 * and there put their own `_id` over the result, because the server may send just an id.
 */
import { entityId } from '@/utils/ids';
import { formatDecimal, membersOf, readFlag, readText, textOf } from '@/utils/serverValues';
import type { RawMaterial } from './types';

export function readMaterial(sent: unknown): RawMaterial {
  const record = membersOf(sent);
  const { currentStock } = record;
  // A missing stock, or a text without a digit such as "" or "-", means not counted, which differs
  // from a stock of 0.
  const isCounted =
    currentStock !== undefined && !(typeof currentStock === 'string' && !/\d/.test(currentStock));
  // Without a count, `currentStock` is left out altogether; `showStock` then keeps the stock it
  // knows. `allowAutoBlock` holds unless it is clearly switched off.
  return {
    _id: entityId(record),
    name: textOf(record.name),
    name_en: textOf(record.name_en),
    name_hi: textOf(record.name_hi),
    category: readText(record.category),
    unit: readText(record.unit),
    ingredientType: readText(record.ingredientType).toLowerCase(),
    accuracyType: readText(record.accuracyType).toLowerCase(),
    allowAutoBlock: readFlag(record.allowAutoBlock) !== false,
    ...(isCounted && { currentStock: formatDecimal(currentStock) }),
    minThreshold: formatDecimal(record.minThreshold),
    dailyUsage: formatDecimal(record.dailyUsage),
    averagePurchasePrice: formatDecimal(record.averagePurchasePrice),
    lastPurchasePrice: formatDecimal(record.lastPurchasePrice),
    costPerUnit: formatDecimal(record.costPerUnit),
    libraryKey: readText(record.libraryKey),
    updatedAt: textOf(record.updatedAt),
  };
}

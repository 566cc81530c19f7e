import { usualUnit } from '@/domain/inventory/units';
import { isSameText, plainText } from '../core/texts';
import type { Material } from '../stock/types';
import type { LibraryItem } from './types';

/** The item whose name holds the text or is held by it; the longest name wins. */
export function bestMatch(items: LibraryItem[], text: string): LibraryItem | undefined {
  const wanted = plainText(text);
  if (!wanted) return undefined;
  return items
    .filter(({ name }) => plainText(name).includes(wanted) || wanted.includes(plainText(name)))
    .sort((a, b) => b.name.length - a.name.length)[0];
}

/** Whether the restaurant keeps this item already, as an import or under the same name. */
export const isKept = (materials: Material[], { libraryKey, name }: LibraryItem): boolean =>
  materials.some((material) => material.libraryKey === libraryKey || isSameText(material.name, name));

/** How materials name the library's units, and how many of the smallest unit of their kind they hold. */
export const units = {
  KG: { unit: 'kg', kind: 'weight', size: 1000 },
  GM: { unit: 'grams', kind: 'weight', size: 1 },
  LTR: { unit: 'liters', kind: 'volume', size: 1000 },
  ML: { unit: 'ml', kind: 'volume', size: 1 },
  PCS: { unit: 'pieces', kind: 'count', size: 1 },
} as const;

/** The item's reorder level in the unit of a material; 0 when the two can't be compared. */
export function reorderLevelIn(unit: string, { unitCode, reorderLevel }: LibraryItem): number {
  const own = units[unitCode];
  const target = Object.values(units).find((one) => one.unit === usualUnit(unit));
  return target?.kind === own.kind ? (reorderLevel * own.size) / target.size : 0;
}

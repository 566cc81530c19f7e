import { entityId } from '@/utils/ids';
import { isRecord, readFlag } from '@/utils/serverValues';
import { pickMenuItemImageRaw } from './images';
import type { MenuItem } from './types';

/*
 * The one way to read a dish wherever a fallback matters: records come from the server, the device's copy and parked
 * carts, and name the same thing in several ways.
 */

export const itemId = (item: MenuItem | null | undefined): string => entityId(item);

export const itemName = (item: MenuItem): string => String(item.name ?? '');

/** The price, or null when the record has none that can be read. */
export function readPrice(price: unknown): number | null {
  const value = isRecord(price) ? price.$numberDecimal : price;
  const text = String(value ?? '').trim();
  return text !== '' && Number.isFinite(Number(text)) ? Number(text) : null;
}

export const itemPrice = (item: MenuItem): number => readPrice(item.price) ?? 0;

/** The category as typed; '' for a dish without one. */
export function itemCategoryName({ category }: MenuItem): string {
  return String((isRecord(category) ? category.name : category) ?? '').trim();
}

export const itemCategoryLabel = (item: MenuItem): string => itemCategoryName(item) || 'Uncategorized';

/** Dishes that stand together in menu management, with their own order: names that differ in letter case are one. */
export const itemSection = (item: MenuItem): string => itemCategoryLabel(item).toUpperCase();

/** The place of dishes that have none of their own: behind all others. */
export const UNSET_SORT_ORDER = 999_999;

export function itemSortOrder({ sortOrder, priority, displayOrder }: MenuItem): number {
  const order = Number(sortOrder ?? priority ?? displayOrder ?? Number.NaN);
  return Number.isFinite(order) ? order : UNSET_SORT_ORDER;
}

export const itemImageRaw = (item: MenuItem): string => pickMenuItemImageRaw(item);

/** null when the record doesn't tell. */
export function itemIsVegTri({ isVeg, isPureVeg, pureVeg }: MenuItem): boolean | null {
  const flags = [isVeg === 'true' || (isVeg === 'false' ? false : isVeg), isPureVeg, pureVeg];
  if (flags.includes(true)) return true;
  return flags.includes(false) ? false : null;
}

/** False for a paused dish. */
export const itemIsAvailable = ({ isAvailable }: MenuItem): boolean => readFlag(isAvailable) !== false;

const byName = new Intl.Collator(undefined, { sensitivity: 'base' });

export const compareMenuItemsByPriority = (a: MenuItem, b: MenuItem): number =>
  itemSortOrder(a) - itemSortOrder(b) || byName.compare(itemName(a), itemName(b));

export const sortMenuItemsByPriority = (items: readonly MenuItem[]): MenuItem[] =>
  [...items].sort(compareMenuItemsByPriority);

/** The rows of a grid. */
export function chunkMenuRows<Item>(items: readonly Item[], size: number): Item[][] {
  const length = Math.max(1, size);
  const rows: Item[][] = [];
  for (let start = 0; start < items.length; start += length) rows.push(items.slice(start, start + length));
  return rows;
}

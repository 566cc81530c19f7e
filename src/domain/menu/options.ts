import { entityId } from '@/utils/ids';
import { isRecord, listOf } from '@/utils/serverValues';
import { itemPrice, readPrice } from './accessors';
import { HINDI_NAME_FIELDS } from './displayNames';
import type { MenuItem } from './types';

/** A size or an extra of a dish. */
export interface MenuItemOption {
  id: string;
  name: string;
  /** Missing: the same as the dish. */
  price?: number;
}

function normalizeOptions(source: unknown): MenuItemOption[] {
  return listOf(source).flatMap((entry, place) => {
    if (typeof entry === 'string') return entry.trim() ? [{ id: `opt-${place}`, name: entry.trim() }] : [];
    if (!isRecord(entry)) return [];
    const name = String(entry.name ?? entry.label ?? entry.title ?? '').trim();
    // An empty price is no price: a size is never sold for nothing because nobody has typed one.
    const price = readPrice(entry.price);
    return name ? [{ id: entityId(entry) || `opt-${place}`, name, ...(price !== null && { price }) }] : [];
  });
}

const firstFilled = (...sources: unknown[]) =>
  sources.map(normalizeOptions).find(({ length }) => length > 0) ?? [];

/** The sizes. */
export const getMenuItemVariants = ({ variants, sizes }: MenuItem) => firstFilled(variants, sizes);

/** A dish with sizes sells at theirs, never at its own price: the one that is offered first tells what it costs. */
export const shownPrice = (item: MenuItem): number => getMenuItemVariants(item)[0]?.price ?? itemPrice(item);

export const getMenuItemAddons = ({ addons, modifiers, modifierGroups, extras }: MenuItem) =>
  firstFilled(addons, modifiers ?? modifierGroups ?? extras);

/** Something is to be chosen, or to be read, before the dish is added. */
export function menuItemNeedsCustomization(item: MenuItem): boolean {
  return (
    [item.requiresCustomization, item.hasVariants, item.hasAddons].includes(true) ||
    getMenuItemVariants(item).length > 0 ||
    getMenuItemAddons(item).length > 0
  );
}

/** The size that a line carries beside the dish. */
interface ChosenSize {
  variantId: string;
  variantName: string;
}

/**
 * The dish as it is sold in this size: at the size's price and with the size behind its names, so that carts, tickets and
 * bills keep it apart from the others. Its id stays the dish's.
 */
export function inSize(item: MenuItem, size: MenuItemOption): { item: MenuItem; size: ChosenSize } {
  const named: Record<string, unknown> = { ...item, price: size.price ?? item.price };
  for (const field of ['name', 'nameRoman', ...HINDI_NAME_FIELDS]) {
    const name = named[field];
    if (typeof name === 'string' && name.trim()) named[field] = `${name.trim()} (${size.name})`;
  }
  return { item: named, size: { variantId: size.id, variantName: size.name } };
}

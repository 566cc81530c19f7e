import { readText } from '@/utils/serverValues';
import { itemIsAvailable } from './accessors';
import type { MenuItem } from './types';

export type MenuItemStockStatus = 'in_stock' | 'low' | 'blocked' | 'paused';

const isBlocked = ({ ingredientBlocked, blockedReason }: MenuItem) =>
  String(ingredientBlocked) === 'true' || /insufficient/i.test(readText(blockedReason));

/** The ingredient that keeps the dish off sale; '' where the server doesn't name it. Null: none does. */
export const blockingIngredient = (item: MenuItem): string | null =>
  isBlocked(item) ? readText(item.blockedReason).replace(/^insufficient\s*/i, '') : null;

/** How it stands with the dish's ingredients; null where the restaurant doesn't count them. */
export function menuItemStockStatus(item: MenuItem, isInventoryOn: boolean): MenuItemStockStatus | null {
  if (!isInventoryOn) return null;
  if (isBlocked(item)) return 'blocked';
  const reason = readText(item.blockedReason);
  if (!itemIsAvailable(item)) return reason ? 'blocked' : 'paused';
  return /low/i.test(reason) ? 'low' : 'in_stock';
}

export const menuItemOrderable = (item: MenuItem, isInventoryOn: boolean): boolean =>
  itemIsAvailable(item) && !(isInventoryOn && isBlocked(item));

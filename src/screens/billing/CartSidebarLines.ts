import { useCartStore } from '@/domain/cart/cartStore';
import { dineInLineKey, unitPriceOf } from '@/domain/orders/rules/cartLines';
import type { CartLine } from '@/domain/orders/types';
import { useDineInStore } from '@/domain/tables/dineIn/dineInStore';
import { noteUncovered } from '@/platform/secondTap';
import { entityId } from '@/utils/ids';
import type { SidebarRow } from './CartSidebarRow';

export function cartLinesFromStore(
  lines: readonly CartLine[],
  nameOf: (line: CartLine) => string,
): SidebarRow[] {
  return lines.flatMap((line) => {
    const id = dineInLineKey(line);
    if (!id) return [];
    const name = nameOf(line);
    return [
      { id, name, qty: Number(line.quantity), unit: unitPriceOf(line), notes: line.notes?.trim() ?? '' },
    ];
  });
}

const find = (lines: readonly CartLine[], id: string) => lines.find((line) => dineInLineKey(line) === id);

/** Reads the quantity from the store: after quick taps the number on the screen can be out of date. */
export function stepCartLine(id: string, by: 1 | -1): void {
  const { items, updateQty } = useCartStore.getState();
  const line = find(items, id);
  if (!line) return;
  updateQty(line, line.quantity + by);
  if (line.quantity + by <= 0) noteUncovered();
}

/** Changes only what the kitchen hasn't got yet. One more of a sent dish becomes a new line at the same price. */
export function stepTableLine(id: string, by: 1 | -1): void {
  const { getActiveTableOrder, updateItemQty, addItemToTable } = useDineInStore.getState();
  const { items = [], sentItems = [] } = getActiveTableOrder() ?? {};
  const added = find(items, id);
  const sent = find(sentItems, id);
  if (added) {
    updateItemQty(added, added.quantity + by);
    if (added.quantity + by <= 0) noteUncovered();
  } else if (sent && by > 0) {
    const { menuItem, variantId, variantName } = sent;
    addItemToTable(
      { ...menuItem, price: unitPriceOf(sent) },
      1,
      variantId ? { variantId, variantName } : undefined,
    );
  }
}

/** A line without a dish of the menu can't be ordered again. */
export const isOnMenu = ({ menuItem }: CartLine): boolean => entityId(menuItem) !== '';

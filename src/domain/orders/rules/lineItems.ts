import type { CartLine, OrderLineItem } from '@/domain/orders/types';
import { entityId } from '@/utils/ids';
import { textOf } from '@/utils/serverValues';

/** A line typed at the counter: its item is on no menu. */
export function lineUsesCustomMenuItem({ menuItem }: CartLine): boolean {
  return String(menuItem._id ?? '').startsWith('custom-');
}

/** The lines as the server takes them, one for each cart line. Dine-in orders also carry `menuItemId`. */
export function resolveOrderLineItems(
  lines: readonly CartLine[],
  { includeMenuItemId = false }: { includeMenuItemId?: boolean } = {},
): OrderLineItem[] {
  return lines.map((line) => {
    const { quantity, notes } = line;
    const menuItem = entityId(line.menuItem);
    const name = textOf(line.menuItem.name);
    const price = Number(line.price ?? line.menuItem.price);
    return {
      menuItem,
      quantity,
      notes: notes || '',
      ...(lineUsesCustomMenuItem(line)
        ? { isCustom: true, isCustomItem: true, customName: name }
        : { source: 'catalog' }),
      ...(name && { name, snapshotName: name }),
      ...(Number.isFinite(price) && price > 0 && { price, snapshotPrice: price }),
      ...(includeMenuItemId && { menuItemId: menuItem }),
    };
  });
}

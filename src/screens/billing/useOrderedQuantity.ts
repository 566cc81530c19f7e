import { useCartStore } from '@/domain/cart/cartStore';
import { useDineInStore } from '@/domain/tables/dineIn/dineInStore';
import { entityId } from '@/utils/ids';

interface Ordered {
  /** All sizes together. For a table it includes what the kitchen already has. */
  count: number;
  /** False for dishes that the kitchen already has or that are on the bill. */
  canTakeAway: boolean;
}

/** How many of a dish are ordered. Each card asks for its own number, so that a tap draws only one card again. */
export function useOrderedQuantity(itemId: string): Ordered {
  const isDineIn = useCartStore(({ orderType }) => orderType === 'dine-in');
  const inCart = useCartStore((cart) => (isDineIn ? 0 : cart.getItemQty(itemId)));
  const onTable = useDineInStore((tables) => (isDineIn ? tables.getItemQty(itemId) : 0));
  const isUnsent = useDineInStore((tables) => {
    const order = isDineIn && onTable > 0 && tables.getActiveTableOrder();
    if (!order || order.billGenerated) return false;
    return order.items.some(({ menuItem }) => entityId(menuItem) === itemId);
  });
  return isDineIn ? { count: onTable, canTakeAway: isUnsent } : { count: inCart, canTakeAway: inCart > 0 };
}

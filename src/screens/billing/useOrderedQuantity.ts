import { useCartStore } from '@/domain/cart/cartStore';
import { useDineInStore } from '@/domain/tables/dineIn/dineInStore';
import { entityId } from '@/utils/ids';

interface Ordered {
  /** In all sizes; on a table with what the kitchen has. */
  count: number;
  /** What the kitchen has stays ordered, and so does what is on the bill. */
  canTakeAway: boolean;
}

/** How many of a dish the order in hand has. Each card asks for its own, so that a tap draws one card anew. */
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

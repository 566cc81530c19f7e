/*
 * Lists the dishes still waiting in the offline queue to be created, with name and price; they
 * come from `useWaitingNew` and not from the menu query.
 */
import { WaitingRows } from '@/components/WaitingRows';
import { itemId, itemName, itemPrice } from '@/domain/menu/accessors';
import type { MenuItem } from '@/domain/menu/types';
import { useWaitingNew } from '@/server/offline/waitingWrites';
import { formatRupees } from '@/utils/money';

export function WaitingDishes() {
  const waiting: readonly MenuItem[] = useWaitingNew('/menu');
  const rows = waiting.map((dish) => ({
    id: itemId(dish),
    label: itemName(dish),
    value: formatRupees(itemPrice(dish)),
  }));
  return <WaitingRows rows={rows} />;
}

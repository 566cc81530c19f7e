import { WaitingRows } from '@/components/WaitingRows';
import { itemId, itemName, itemPrice } from '@/domain/menu/accessors';
import { refreshMenuQueries } from '@/domain/menu/cachedMenu';
import type { MenuItem } from '@/domain/menu/types';
import { useWaitingNew } from '@/server/offline/waitingWrites';
import { formatRupees } from '@/utils/money';

export function WaitingDishes({ restaurantId }: { restaurantId: string }) {
  const waiting: readonly MenuItem[] = useWaitingNew('/menu', () => void refreshMenuQueries(restaurantId));
  const rows = waiting.map((dish) => ({
    id: itemId(dish),
    label: itemName(dish),
    value: formatRupees(itemPrice(dish)),
  }));
  return <WaitingRows rows={rows} />;
}

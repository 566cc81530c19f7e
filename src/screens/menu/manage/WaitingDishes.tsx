import { Row } from '@/components/Row';
import { RowGroup } from '@/components/RowGroup';
import { itemId, itemName, itemPrice } from '@/domain/menu/accessors';
import { refreshMenuQueries } from '@/domain/menu/cachedMenu';
import type { MenuItem } from '@/domain/menu/types';
import { useTranslation } from '@/i18n';
import { useWaitingNew } from '@/server/offline/waitingWrites';
import { formatRupees } from '@/utils/money';

/** New dishes that the server doesn't have yet. Nobody sees them in the menu, and would add them once more. */
export function WaitingDishes({ restaurantId }: { restaurantId: string }) {
  const { t } = useTranslation();
  const waiting: readonly MenuItem[] = useWaitingNew('/menu', () => void refreshMenuQueries(restaurantId));
  if (waiting.length === 0) return null;
  return (
    <RowGroup title={t.menuWaiting}>
      {waiting.map((dish) => (
        <Row
          key={itemId(dish)}
          icon="cloud-upload-outline"
          label={itemName(dish)}
          value={formatRupees(itemPrice(dish))}
        />
      ))}
    </RowGroup>
  );
}

/*
 * Lists the held orders in a bottom sheet, one card each with its item count and total, and
 * reports the id of the one that is tapped. The sheet changes neither the cart nor the holds:
 * merging is left to `onMerge`, and an empty list gives a hint instead of cards.
 */
import { BottomSheet } from '@/components/BottomSheet';
import { Button } from '@/components/Button';
import { EmptyList } from '@/components/EmptyList';
import { Icon } from '@/components/Icon';
import { ListCard } from '@/components/ListCard';
import { Pill } from '@/components/Pill';
import type { HoldOrder } from '@/domain/holds/types';
import { countOfItems, countUnits } from '@/domain/orders/rules/cartLines';
import { Colors } from '@/theme';
import { formatRupees } from '@/utils/money';

interface Props {
  visible: boolean;
  holds: readonly HoldOrder[];
  onClose: () => void;
  onMerge: (id: string) => void;
}

/**
 * A tap on a card calls `onMerge` alone, so the caller also has to close the sheet. A hold whose
 * name is empty gets the title "Held order".
 */
export function MergeHoldSheet({ visible, holds, onClose, onMerge }: Props) {
  return (
    <BottomSheet
      open={visible}
      onClose={onClose}
      title="Merge held order"
      subtitle="Pull items from a hold into this cart"
      icon={<Icon name="layers-outline" color={Colors.primary} />}
      footer={<Button variant="ghost" label="Cancel" onPress={onClose} />}
    >
      {holds.length === 0 && (
        <EmptyList title="No held orders available" subtitle="Hold an order from checkout to merge later" />
      )}
      {holds.map((hold) => (
        <ListCard
          key={hold.id}
          icon="time-outline"
          title={hold.name || 'Held order'}
          badge={<Pill label="Merge" look={{ bg: Colors.primarySubtle, fg: Colors.primaryPressed }} />}
          meta={`${countOfItems(countUnits(hold.items))} · ${formatRupees(hold.totalAmount)}`}
          onPress={() => onMerge(hold.id)}
        />
      ))}
    </BottomSheet>
  );
}

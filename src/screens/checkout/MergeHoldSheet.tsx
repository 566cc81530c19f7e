import { BottomSheet, Button, EmptyState, Icon, ListCard, Pill } from '@/components';
import type { HoldOrder } from '@/domain/holds/types';
import { useThemeColors } from '@/theme';
import { formatRupees } from '@/utils/money';
import { countOfItems } from './words';

interface Props {
  visible: boolean;
  holds: readonly HoldOrder[];
  onClose: () => void;
  onMerge: (id: string) => void;
}

const countOf = ({ items }: HoldOrder) =>
  items.reduce((sum, { quantity }) => sum + (Number(quantity) || 0), 0);

/** Chooses the held order whose lines join this one. */
export function MergeHoldSheet({ visible, holds, onClose, onMerge }: Props) {
  const colors = useThemeColors();
  return (
    <BottomSheet
      open={visible}
      onClose={onClose}
      title="Merge held order"
      subtitle="Pull items from a hold into this cart"
      icon={<Icon name="layers-outline" color={colors.primary} />}
      footer={<Button variant="ghost" label="Cancel" onPress={onClose} />}
    >
      {holds.length === 0 && (
        <EmptyState
          embedded
          compact
          title="No held orders available"
          subtitle="Hold an order from checkout to merge later"
        />
      )}
      {holds.map((hold) => (
        <ListCard
          key={hold.id}
          icon="time-outline"
          title={hold.name || 'Held order'}
          badge={<Pill label="Merge" look={{ bg: colors.primarySubtle, fg: colors.primaryPressed }} />}
          meta={`${countOfItems(countOf(hold))} · ${formatRupees(hold.totalAmount)}`}
          onPress={() => onMerge(hold.id)}
        />
      ))}
    </BottomSheet>
  );
}

/*
 * Shows one stored pre-order as a list card with its item count, due time and type, as far as
 * these are known. It keeps no state and changes nothing itself: resuming and deleting are left to
 * the two callbacks.
 */
import { StyleSheet, Text } from 'react-native';
import { Button } from '@/components/Button';
import { Icon } from '@/components/Icon';
import { ListCard } from '@/components/ListCard';
import type { HoldOrder } from '@/domain/holds/types';
import { buildPreOrderHoldName } from '@/domain/preorders/drafts';
import { fulfillmentTypeLabel } from '@/domain/preorders/fulfillment';
import { formatSchedule } from '@/domain/preorders/schedule';
import { useTranslation } from '@/i18n';
import { Colors, FontWeight, IconSize, Type } from '@/theme';
import { parseTimestamp } from '@/utils/timeFormatter';

interface Props {
  draft: HoldOrder;
  onResume: () => void;
  onDelete: () => void;
}

/** A pre-order that is stored on this device and hasn't been placed yet. */
export function DraftCard({ draft, onResume, onDelete }: Props) {
  const { t } = useTranslation();
  const { name, customer, items, scheduledAtIso, preOrderFulfillmentType } = draft;
  const due = parseTimestamp(scheduledAtIso);
  // Has three outcomes. Without a stored time it is falsy and the filter below drops it from the
  // meta line, a time that can't be read shows as a dash, and a readable one is formatted.
  const time = scheduledAtIso && (due ? formatSchedule(due) : '—');
  // A draft without a name of its own gets one built from the customer and the due time, so the
  // name must not be relied on being stored.
  return (
    <ListCard
      icon="document-text-outline"
      title={name || buildPreOrderHoldName(customer?.name, scheduledAtIso)}
      meta={[t.preordersDraftBadge, `${items.length} ${t.preordersItemsLabel}`, time]
        .filter(Boolean)
        .join(' · ')}
      footer={
        <>
          <Button
            size="sm"
            variant="ghost"
            label={t.preordersDeleteDraftAction}
            leftIcon={<Icon name="trash-outline" size={IconSize.xs} color={Colors.error} />}
            onPress={onDelete}
            style={styles.button}
          />
          <Button
            size="sm"
            label={t.preordersResumeDraft}
            leftIcon={<Icon name="play" size={IconSize.xs} color={Colors.textInverse} />}
            onPress={onResume}
            style={styles.button}
          />
        </>
      }
    >
      {preOrderFulfillmentType && (
        <Text style={styles.type}>{fulfillmentTypeLabel(preOrderFulfillmentType)}</Text>
      )}
    </ListCard>
  );
}

/**
 * The two buttons share the footer, but neither grows beyond 240 on a wide card.
 */
const styles = StyleSheet.create({
  type: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textSecondary },
  button: { flexGrow: 1, maxWidth: 240, minHeight: 44 },
});

import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/components/Icon';
import type { OrderBilling } from '@/domain/billing/orderBilling';
import { BorderRadius, FontWeight, IconSize, Layout, Space, Type, useThemeColors } from '@/theme';
import { formatRupees } from '@/utils/money';
import { GstCheckoutChip } from './GstCheckoutChip';

interface Props {
  billing: OrderBilling;
  canToggleGst: boolean;
  onToggleGst: () => void;
  onApplyDiscount: () => void;
  onClearDiscount: () => void;
}

/** What the order costs, and what makes it cost that. */
export function CompactOrderSummary({
  billing,
  canToggleGst,
  onToggleGst,
  onApplyDiscount,
  onClearDiscount,
}: Props) {
  const colors = useThemeColors();
  const { grandTotal, subtotal, gstEnabled, taxAmount, discountAmount } = billing;
  const discount = discountAmount > 0 && formatRupees(discountAmount);
  const parts = [
    `Items ${formatRupees(subtotal)}`,
    gstEnabled && `GST ${formatRupees(taxAmount)}`,
    discount && `Discount ${discount}`,
  ];
  return (
    <View style={[styles.bar, { backgroundColor: colors.surface, borderColor: colors.border }]}>
      <View style={styles.top}>
        <Text style={[styles.total, { color: colors.textPrimary }]}>{formatRupees(grandTotal)}</Text>
        <GstCheckoutChip gstEnabled={gstEnabled} canToggle={canToggleGst} onToggle={onToggleGst} />
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={discount ? `Discount ${discount} applied. Tap to edit.` : 'Apply discount'}
          hitSlop={4}
          onPress={onApplyDiscount}
          style={({ pressed }) => [
            styles.tag,
            {
              borderColor: discount ? colors.primaryTintBorder : colors.border,
              backgroundColor: discount ? colors.primarySubtle : colors.surface,
            },
            pressed && styles.pressed,
          ]}
        >
          <Icon
            name={discount ? 'pricetag' : 'pricetag-outline'}
            size={IconSize.xs}
            color={discount ? colors.primary : colors.textSecondary}
          />
          {discount && <Text style={[styles.tagText, { color: colors.primaryPressed }]}>-{discount}</Text>}
        </Pressable>
      </View>
      <Text numberOfLines={2} style={[Type.label, { color: colors.textMutedStrong }]}>
        {parts.filter(Boolean).join(' · ')}
      </Text>
      {discount ? (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="Remove discount"
          hitSlop={8}
          onPress={onClearDiscount}
          style={({ pressed }) => [styles.remove, pressed && styles.pressed]}
        >
          <Text style={[styles.removeText, { color: colors.badge.error.text }]}>Remove discount</Text>
        </Pressable>
      ) : (
        <Text style={[styles.hint, { color: colors.textSecondary }]}>
          Tap the tag icon to apply a discount on this bill
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { gap: Space[1], padding: Space[3], borderWidth: Layout.divider, borderRadius: BorderRadius.lg },
  top: { flexDirection: 'row', alignItems: 'center', flexWrap: 'wrap', gap: Space[2] },
  total: { ...Type.h1, flexGrow: 1, fontVariant: ['tabular-nums'] },
  tag: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: Space[1],
    minWidth: 40,
    minHeight: 40,
    paddingHorizontal: Space[2.5],
    borderWidth: Layout.divider,
    borderRadius: BorderRadius.full,
  },
  tagText: { ...Type.label, fontWeight: FontWeight.bold },
  remove: { alignSelf: 'flex-start', paddingVertical: Space[1] },
  removeText: { ...Type.label, fontWeight: FontWeight.bold },
  hint: { ...Type.caption, fontStyle: 'italic' },
  pressed: { opacity: 0.7 },
});

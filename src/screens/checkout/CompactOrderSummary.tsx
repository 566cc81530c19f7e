/*
 * Shows what the guest has to pay, with a line below that says how the amount comes about. All
 * amounts arrive finished in `billing`; nothing is calculated here, only formatted. Tax and
 * discount are changed through the callbacks, and the new amounts come back as new props. Whether
 * there is a discount decides the look of the tag, its spoken label and whether a remove button or
 * a hint stands at the bottom.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/components/Icon';
import type { OrderBilling } from '@/domain/billing/orderBilling';
import { BorderRadius, Box, Colors, FontWeight, IconSize, Layout, Space, Type } from '@/theme';
import { formatRupees } from '@/utils/money';
import { GstCheckoutChip } from './GstCheckoutChip';

interface Props {
  /**
   * The amounts must belong together, since the total and its parts are shown side by side without
   * a check.
   */
  billing: OrderBilling;
  /**
   * Passed on to the GST chip. It governs only the switching; whether tax is on comes from
   * `billing.gstEnabled`.
   */
  canToggleGst: boolean;
  onToggleGst: () => void;
  /**
   * Serves for a first discount as well as for editing one, because the tag calls it in both
   * cases.
   */
  onApplyDiscount: () => void;
  /**
   * Can be called only while a discount is shown, as its button is missing otherwise.
   */
  onClearDiscount: () => void;
}

export function CompactOrderSummary({
  billing,
  canToggleGst,
  onToggleGst,
  onApplyDiscount,
  onClearDiscount,
}: Props) {
  // `gstEnabled`, not the size of `taxAmount`, decides whether tax is listed, so a tax of zero
  // still shows while GST is on.
  const { grandTotal, subtotal, gstEnabled, taxAmount, discountAmount } = billing;
  // Either false or the formatted amount, so it serves as both condition and text. The comparison
  // matters: a bare 0 before `&&` would be rendered as text outside a `Text`, which React Native
  // doesn't allow.
  const discount = discountAmount > 0 && formatRupees(discountAmount);
  // Parts that don't apply are false and are filtered out before joining, so no stray separator is
  // left. With GST off and no discount, only the "Items" part remains.
  const parts = [
    `Items ${formatRupees(subtotal)}`,
    gstEnabled && `GST ${formatRupees(taxAmount)}`,
    discount && `Discount ${discount}`,
  ];
  return (
    <View style={styles.bar}>
      <View style={styles.top}>
        <Text style={styles.total}>{formatRupees(grandTotal)}</Text>
        <GstCheckoutChip gstEnabled={gstEnabled} canToggle={canToggleGst} onToggle={onToggleGst} />
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={discount ? `Discount ${discount} applied. Tap to edit.` : 'Apply discount'}
          hitSlop={4}
          onPress={onApplyDiscount}
          style={({ pressed }) => [
            styles.tag,
            {
              borderColor: discount ? Colors.primaryTintBorder : Colors.border,
              backgroundColor: discount ? Colors.primarySubtle : Colors.surface,
            },
            pressed && styles.pressed,
          ]}
        >
          <Icon
            name={discount ? 'pricetag' : 'pricetag-outline'}
            size={IconSize.xs}
            color={discount ? Colors.primary : Colors.textSecondary}
          />
          {discount && <Text style={styles.tagText}>-{discount}</Text>}
        </Pressable>
      </View>
      <Text numberOfLines={2} style={[Type.label, { color: Colors.textMutedStrong }]}>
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
          <Text style={styles.removeText}>Remove discount</Text>
        </Pressable>
      ) : (
        <Text style={styles.hint}>Tap the tag icon to apply a discount on this bill</Text>
      )}
    </View>
  );
}

/**
 * `total` grows to push the chip and the tag to the right, and `top` wraps, so a long amount or
 * large text moves them to the next line instead of squeezing them.
 */
const styles = StyleSheet.create({
  bar: { ...Box.lg, gap: Space[1], padding: Space[3] },
  top: { flexDirection: 'row', alignItems: 'center', flexWrap: 'wrap', gap: Space[2] },
  total: { ...Type.h1, flexGrow: 1, fontVariant: ['tabular-nums'], color: Colors.textPrimary },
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
  tagText: { ...Type.label, fontWeight: FontWeight.bold, color: Colors.primaryPressed },
  remove: { alignSelf: 'flex-start', paddingVertical: Space[1] },
  removeText: { ...Type.label, fontWeight: FontWeight.bold, color: Colors.badge.error.text },
  hint: { ...Type.caption, fontStyle: 'italic', color: Colors.textSecondary },
  pressed: { opacity: 0.7 },
});

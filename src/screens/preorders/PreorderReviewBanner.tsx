/*
 * Draws the pressable banner that sums up the cart's pre-order, or asks for its setup while that
 * is unfinished. The flag preOrderSetupComplete decides everything that differs between the two
 * states: the lines, the icon, the colours and the label for screen readers. The details are read
 * through linesOf only when the flag is set. In both states the whole banner is one button that
 * calls onEdit.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/components/Icon';
import type { CheckoutCustomer, PreOrderContext } from '@/domain/cart/types';
import { fulfillmentTypeLabel } from '@/domain/preorders/fulfillment';
import { formatSchedule } from '@/domain/preorders/schedule';
import { Box, Colors, FontWeight, IconSize, Space, Type } from '@/theme';
import { parseTimestamp } from '@/utils/timeFormatter';

interface Props {
  preOrder: PreOrderContext;
  customer: CheckoutCustomer | null;
  onEdit: () => void;
}

/**
 * Gives up to three lines: who, how and when, and where. A blank name becomes "Customer" and a
 * missing phone goes with its separator, so a name of spaces and no phone give just "Customer".
 * The last filter drops the address line when there is no address.
 */
function linesOf({ preOrder, customer }: Pick<Props, 'preOrder' | 'customer'>): string[] {
  const { scheduledAtIso, preOrderFulfillmentType, preOrderFulfillmentDetails } = preOrder;
  // A falsy result makes the second line end in "Not set" instead of a formatted time.
  const time = parseTimestamp(scheduledAtIso);
  return [
    [customer?.name?.trim() || 'Customer', customer?.phone].filter(Boolean).join(' · '),
    `${fulfillmentTypeLabel(preOrderFulfillmentType)} · ${time ? formatSchedule(time) : 'Not set'}`,
    preOrderFulfillmentDetails.deliveryAddress ?? '',
  ].filter(Boolean);
}

/** For whom and for when the pre-order in the cart is, or that this still has to be filled in. */
export function PreorderReviewBanner({ preOrder, customer, onEdit }: Props) {
  const isComplete = preOrder.preOrderSetupComplete;
  // Each line is also its own React key below, so a line added here needs a text that differs from
  // the others.
  const lines = isComplete
    ? linesOf({ preOrder, customer })
    : ['Customer, fulfillment type, and schedule are required before checkout.'];
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={isComplete ? 'Edit pre-order details' : 'Complete pre-order setup'}
      onPress={onEdit}
      style={({ pressed }) => [
        styles.banner,
        !isComplete && { backgroundColor: Colors.warningBg, borderColor: Colors.warning },
        pressed && styles.pressed,
      ]}
    >
      <View style={styles.head}>
        <Icon
          name={isComplete ? 'calendar-outline' : 'alert-circle-outline'}
          size={IconSize.sm}
          color={isComplete ? Colors.primary : Colors.badge.warning.text}
        />
        <Text style={styles.title}>{isComplete ? 'Pre-order' : 'Pre-order setup required'}</Text>
        <Text style={styles.edit}>Edit</Text>
      </View>
      {lines.map((line) => (
        <Text
          key={line}
          numberOfLines={isComplete ? 2 : undefined}
          style={[Type.label, { color: Colors.textMutedStrong }]}
        >
          {line}
        </Text>
      ))}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  banner: { ...Box.lg, gap: Space[1], padding: Space[3] },
  head: { flexDirection: 'row', alignItems: 'center', gap: Space[2] },
  title: { ...Type.bodyMd, flex: 1, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  edit: { ...Type.label, fontWeight: FontWeight.bold, color: Colors.primaryPressed },
  pressed: { opacity: 0.8 },
});

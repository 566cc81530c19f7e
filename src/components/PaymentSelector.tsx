/*
 * Shows the ways to pay as a row of equally wide chips and reports the one that is pressed. The
 * variant brings a heading and a list of choices, and a caller may replace the list. Which chip is
 * lit follows from `selected` alone, so a press changes nothing on screen until the caller passes
 * the new value back.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';
import type { CheckoutPaymentMethod } from '@/domain/checkout/types';
import { formatPaymentMethodLabel, PAYMENT_METHODS } from '@/domain/orders/rules/payment';
import { Box, Colors, FontWeight, Layout, Space, Type } from '@/theme';
import { selectedButton } from './browserControls';

interface Props {
  /**
   * With null no chip is lit. The same happens if the method isn't among the choices shown.
   */
  selected: CheckoutPaymentMethod | null;
  /**
   * Also called when the chip that is already lit is pressed; there is no way to unselect.
   */
  onSelect: (method: CheckoutPaymentMethod) => void;
  disabled?: boolean;
  variant?: 'default' | 'preorder';
  /** Hides the heading; screen readers still read it. */
  compact?: boolean;
  /** Replaces the ways to pay that the variant brings. */
  choices?: readonly Choice[];
}

/**
 * The method and the text on its chip. The method is the chip's React key too, so a list must not
 * hold the same one twice.
 */
type Choice = readonly [CheckoutPaymentMethod, string];

/**
 * Built once, when the module loads, and shared by both variants. It keeps the order of
 * `PAYMENT_METHODS`.
 */
const atOnce = PAYMENT_METHODS.map((method): Choice => [method, formatPaymentMethodLabel(method)]);

/**
 * Both variants offer the same methods, but paying later comes last at the counter's default and
 * first for a preorder, each time with its own label.
 */
const variants: Record<'default' | 'preorder', { heading: string; choices: readonly Choice[] }> = {
  default: { heading: 'Payment method', choices: [...atOnce, ['pay_later', 'Pay later']] },
  preorder: {
    heading: 'Payment (pay on pickup is common)',
    choices: [['pay_later', 'Pay on pickup'], ...atOnce],
  },
};

/** How a guest pays. The caller keeps the choice. */
export function PaymentSelector({
  selected,
  onSelect,
  disabled = false,
  variant = 'default',
  compact = false,
  choices = variants[variant].choices,
}: Props) {
  // Taken from the variant even if the caller brings its own `choices`. With `compact` it is still
  // the name of the group.
  const { heading } = variants[variant];
  return (
    <View style={styles.block}>
      {!compact && <Text style={styles.heading}>{heading.toUpperCase()}</Text>}
      <View role="group" aria-label={heading} style={[styles.chips, disabled && styles.disabled]}>
        {choices.map(([method, label]) => {
          const active = method === selected;
          return (
            <Pressable
              key={method}
              accessibilityRole="button"
              {...selectedButton(active)}
              disabled={disabled}
              onPress={() => onSelect(method)}
              style={({ pressed }) => [styles.chip, active && styles.chosen, pressed && styles.pressed]}
            >
              <Text
                style={[styles.label, { color: active ? Colors.primaryPressed : Colors.textMutedStrong }]}
              >
                {label}
              </Text>
            </Pressable>
          );
        })}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  block: { gap: Space[2] },
  heading: { ...Type.caption, fontWeight: FontWeight.bold, letterSpacing: 0.4, color: Colors.textSecondary },
  chips: { flexDirection: 'row', gap: Space[2] },
  chip: {
    ...Box.md,
    flex: 1,
    minHeight: Layout.minTapTarget,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: Space[1],
  },
  chosen: { backgroundColor: Colors.primarySubtle, borderColor: Colors.primary },
  label: { ...Type.label, fontWeight: FontWeight.bold, textAlign: 'center' },
  pressed: { opacity: 0.8 },
  disabled: { opacity: 0.45 },
});

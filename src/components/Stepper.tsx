/*
 * Shows a value between a minus and a plus button. It keeps no state: a press calls the caller's
 * callback, and the figure changes when the caller passes a new `value`. A missing callback marks
 * a bound, since it both disables the button and greys its icon.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Box, Colors, FontWeight, IconSize, Type } from '@/theme';
import { Icon, type IconName } from './Icon';

interface Props {
  value: number | string;
  /** Leave it out at the lower bound: the button is greyed out. */
  onDecrease?: () => void;
  /**
   * Leave it out at the upper bound, in the same way.
   */
  onIncrease?: () => void;
}

/** Minus, a quantity, plus. The caller keeps the bounds and the size of a step. */
export function Stepper({ value, onDecrease, onIncrease }: Props) {
  return (
    <View style={styles.stepper}>
      <StepButton icon="remove" label="Decrease quantity" onPress={onDecrease} />
      <Text accessibilityLiveRegion="polite" style={styles.value}>
        {value}
      </Text>
      <StepButton icon="add" label="Increase quantity" onPress={onIncrease} />
    </View>
  );
}

/**
 * `label` is never drawn; it gives screen readers a name for a button that has only an icon.
 */
function StepButton({ icon, label, onPress }: { icon: IconName; label: string; onPress?: () => void }) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      disabled={!onPress}
      onPress={onPress}
      style={({ pressed }) => [styles.button, pressed && { backgroundColor: Colors.primarySubtle }]}
    >
      <Icon name={icon} size={IconSize.sm} color={onPress ? Colors.primary : Colors.disabled} />
    </Pressable>
  );
}

/**
 * Digits of equal width keep the plus button in place when 3 becomes 4.
 */
const styles = StyleSheet.create({
  stepper: {
    ...Box.md,
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'flex-start',
    overflow: 'hidden',
    borderColor: Colors.primaryTintBorder,
  },
  button: { width: 44, minHeight: 44, alignItems: 'center', justifyContent: 'center', alignSelf: 'stretch' },
  value: {
    ...Type.bodyMd,
    fontWeight: FontWeight.bold,
    minWidth: 32,
    textAlign: 'center',
    fontVariant: ['tabular-nums'],
    color: Colors.textPrimary,
  },
});

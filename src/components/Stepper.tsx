import { Pressable, StyleSheet, Text, View } from 'react-native';
import { BorderRadius, FontWeight, IconSize, Layout, Type, useThemeColors } from '@/theme';
import { Icon, type IconName } from './Icon';

interface Props {
  value: number | string;
  /** Missing: the button is greyed and does nothing. */
  onDecrease?: () => void;
  onIncrease?: () => void;
  decreaseLabel?: string;
  increaseLabel?: string;
}

/** Minus, a quantity, plus. The caller knows the bounds and the size of a step. */
export function Stepper({
  value,
  onDecrease,
  onIncrease,
  decreaseLabel = 'Decrease quantity',
  increaseLabel = 'Increase quantity',
}: Props) {
  const colors = useThemeColors();
  return (
    <View
      style={[styles.stepper, { borderColor: colors.primaryTintBorder, backgroundColor: colors.surface }]}
    >
      <StepButton icon="remove" label={decreaseLabel} onPress={onDecrease} />
      <Text accessibilityLiveRegion="polite" style={[styles.value, { color: colors.textPrimary }]}>
        {value}
      </Text>
      <StepButton icon="add" label={increaseLabel} onPress={onIncrease} />
    </View>
  );
}

function StepButton({ icon, label, onPress }: { icon: IconName; label: string; onPress?: () => void }) {
  const colors = useThemeColors();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      disabled={!onPress}
      onPress={onPress}
      style={({ pressed }) => [styles.button, pressed && { backgroundColor: colors.primarySubtle }]}
    >
      <Icon name={icon} size={IconSize.sm} color={onPress ? colors.primary : colors.disabled} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  stepper: {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'flex-start',
    borderWidth: Layout.divider,
    borderRadius: BorderRadius.md,
    overflow: 'hidden',
  },
  button: { width: 44, minHeight: 44, alignItems: 'center', justifyContent: 'center', alignSelf: 'stretch' },
  value: {
    ...Type.bodyMd,
    fontWeight: FontWeight.bold,
    minWidth: 32,
    textAlign: 'center',
    fontVariant: ['tabular-nums'],
  },
});

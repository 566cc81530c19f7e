import { Pressable, StyleSheet, Text } from 'react-native';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { FontSize, FontWeight, Layout, Space, useThemeColors } from '@/theme';
import { selectedButton } from './browserControls';

interface Props {
  label: string;
  active: boolean;
  onPress: () => void;
  disabled?: boolean;
}

export function FilterChip({ label, active, onPress, disabled = false }: Props) {
  const colors = useThemeColors();
  return (
    <Pressable
      accessibilityRole="button"
      {...selectedButton(active)}
      disabled={disabled}
      // 36 points high, 44 to the finger.
      hitSlop={{ top: 4, bottom: 4 }}
      onPress={() => {
        void triggerHaptic('light');
        onPress();
      }}
      style={({ pressed }) => [
        styles.chip,
        {
          backgroundColor: active ? colors.primarySubtle : colors.surface,
          borderColor: active ? colors.primaryTintBorder : colors.border,
        },
        pressed && styles.pressed,
        disabled && styles.disabled,
      ]}
    >
      <Text
        style={[
          styles.label,
          active
            ? { color: colors.primary, fontWeight: FontWeight.bold }
            : { color: colors.textSecondary, fontWeight: FontWeight.medium },
        ]}
      >
        {label}
      </Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  chip: {
    flexShrink: 0,
    alignSelf: 'flex-start',
    justifyContent: 'center',
    minHeight: 36,
    paddingVertical: Space[2],
    paddingHorizontal: Space[4],
    borderWidth: Layout.divider,
    borderRadius: 20,
  },
  label: { fontSize: FontSize.sm },
  pressed: { opacity: 0.92 },
  disabled: { opacity: 0.45 },
});

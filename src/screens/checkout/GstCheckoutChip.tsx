import { Pressable, StyleSheet, Text } from 'react-native';
import { Icon } from '@/components/Icon';
import { BorderRadius, FontWeight, IconSize, Layout, Space, Type, useThemeColors } from '@/theme';

interface Props {
  gstEnabled: boolean;
  canToggle: boolean;
  onToggle: () => void;
}

/** Whether this one order is taxed. */
export function GstCheckoutChip({ gstEnabled, canToggle, onToggle }: Props) {
  const colors = useThemeColors();
  const ink = gstEnabled ? colors.primaryPressed : colors.textMutedStrong;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={gstEnabled ? 'GST applied. Tap to change.' : 'GST off'}
      disabled={!canToggle}
      hitSlop={4}
      onPress={onToggle}
      style={({ pressed }) => [
        styles.chip,
        {
          backgroundColor: gstEnabled ? colors.primarySubtle : colors.surfaceMuted,
          borderColor: gstEnabled ? colors.primaryTintBorder : colors.border,
        },
        pressed && styles.pressed,
        !canToggle && styles.fixed,
      ]}
    >
      <Icon name={gstEnabled ? 'checkmark-circle' : 'close-circle-outline'} size={IconSize.xs} color={ink} />
      <Text style={[styles.label, { color: ink }]}>{gstEnabled ? 'GST ON' : 'GST OFF'}</Text>
      {canToggle && <Icon name="chevron-down" size={12} color={ink} />}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[1],
    minHeight: 40,
    paddingHorizontal: Space[2.5],
    borderWidth: Layout.divider,
    borderRadius: BorderRadius.full,
  },
  label: { ...Type.label, fontWeight: FontWeight.bold },
  pressed: { opacity: 0.7 },
  fixed: { opacity: 0.85 },
});

/*
 * Shows whether GST is applied to the order as a small pressable chip, and hands a tap to the
 * caller. It keeps no state: `gstEnabled` picks the words, icon and colours, so the chip changes
 * only when the caller passes a new value. Without `canToggle` it is a plain label that ignores
 * taps, has no chevron and is slightly faded.
 */
import { Pressable, StyleSheet, Text } from 'react-native';
import { Icon } from '@/components/Icon';
import { BorderRadius, Colors, FontWeight, IconSize, Layout, Space, Type } from '@/theme';

interface Props {
  gstEnabled: boolean;
  canToggle: boolean;
  onToggle: () => void;
}

/** Switches the tax on or off for this one order. */
export function GstCheckoutChip({ gstEnabled, canToggle, onToggle }: Props) {
  const ink = gstEnabled ? Colors.primaryPressed : Colors.textMutedStrong;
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
          backgroundColor: gstEnabled ? Colors.primarySubtle : Colors.surfaceMuted,
          borderColor: gstEnabled ? Colors.primaryTintBorder : Colors.border,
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

/**
 * The chip is at least 40 high, and the `hitSlop` of 4 on each side brings the area that takes a
 * tap to 48.
 */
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

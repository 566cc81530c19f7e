import { Pressable, StyleSheet, Text, View } from 'react-native';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { BorderRadius, Colors, FontSize, FontWeight, Layout, Space, Type } from '@/theme';
import { selectedButton } from './browserControls';

interface Props {
  label: string;
  active: boolean;
  /** How many records the filter finds. A 0 is shown as well. */
  count?: number;
  /** Marks a filter whose records need somebody's attention. */
  tone?: 'warning';
  /** For choices where a slip of the finger costs money: as high as a button. */
  tall?: boolean;
  onPress: () => void;
  disabled?: boolean;
}

export function FilterChip({ label, active, count, tone, tall = false, onPress, disabled = false }: Props) {
  const warning = !active && tone === 'warning' ? Colors.badge.warning : null;
  return (
    <Pressable
      accessibilityRole="button"
      {...selectedButton(active)}
      disabled={disabled}
      // The chip is 36 points high; with this, fingers may miss it by 4 on each side.
      hitSlop={{ top: 4, bottom: 4 }}
      onPress={() => {
        void triggerHaptic('light');
        onPress();
      }}
      style={({ pressed }) => [
        styles.chip,
        tall && styles.tall,
        {
          backgroundColor: active ? Colors.primarySubtle : (warning?.bg ?? Colors.surface),
          borderColor: active ? Colors.primaryTintBorder : warning ? Colors.warning : Colors.border,
        },
        pressed && styles.pressed,
        disabled && styles.disabled,
      ]}
    >
      <Text
        style={[
          styles.label,
          active
            ? { color: Colors.primary, fontWeight: FontWeight.bold }
            : { color: warning?.text ?? Colors.textSecondary, fontWeight: FontWeight.medium },
        ]}
      >
        {label}
      </Text>
      {count !== undefined && (
        <View
          style={[
            styles.badge,
            { backgroundColor: active ? Colors.primary : (warning?.text ?? Colors.border) },
          ]}
        >
          <Text
            style={[styles.count, { color: active || warning ? Colors.textInverse : Colors.textSecondary }]}
          >
            {count}
          </Text>
        </View>
      )}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  chip: {
    flexDirection: 'row',
    flexShrink: 0,
    alignSelf: 'flex-start',
    alignItems: 'center',
    gap: Space[1.5],
    maxWidth: '100%',
    minHeight: 36,
    paddingVertical: Space[2],
    paddingHorizontal: Space[4],
    borderWidth: Layout.divider,
    borderRadius: 20,
  },
  tall: { minHeight: Layout.minTapTarget, borderRadius: BorderRadius.full },
  label: { flexShrink: 1, fontSize: FontSize.sm },
  badge: { minWidth: 20, paddingHorizontal: Space[1.5], borderRadius: BorderRadius.full },
  count: { ...Type.caption, fontWeight: FontWeight.bold, textAlign: 'center' },
  pressed: { opacity: 0.92 },
  disabled: { opacity: 0.45 },
});

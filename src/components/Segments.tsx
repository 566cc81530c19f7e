/*
 * Draws options side by side on a grey track and raises the one whose key equals `value`. It keeps
 * no choice of its own: a tap reports the key through `onChange`, and the highlight moves when the
 * caller passes the new `value`.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { BorderRadius, Colors, FontWeight, IconSize, Space, Type } from '@/theme';
import { Icon, type IconName } from './Icon';

/**
 * `Key` ties the three together: with options 'day' and 'week', `onChange` gets one of those two
 * and not just a string.
 */
interface Props<Key extends string> {
  value: Key;
  /**
   * Keys must differ, since they serve as React keys and decide which segment is chosen.
   */
  options: readonly { key: Key; label: string; icon?: IconName }[];
  /**
   * Also called for a tap on the segment that is already chosen.
   */
  onChange: (key: Key) => void;
  disabled?: boolean;
}

/** Two to four views of a screen, or one of two values. For more, or for longer words, take `ChipRow`. */
export function Segments<Key extends string>({ value, options, onChange, disabled = false }: Props<Key>) {
  return (
    <View role="tablist" style={[styles.track, disabled && styles.disabled]}>
      {options.map(({ key, label, icon }) => {
        const chosen = key === value;
        const ink = chosen ? Colors.primary : Colors.textMutedStrong;
        return (
          <Pressable
            key={key}
            role="tab"
            aria-selected={chosen}
            accessibilityLabel={label}
            disabled={disabled}
            onPress={() => onChange(key)}
            style={({ pressed }) => [styles.segment, chosen && styles.chosen, pressed && styles.pressed]}
          >
            {icon && <Icon name={icon} size={IconSize.xs} color={ink} />}
            <Text style={[styles.label, { color: ink }]}>{label}</Text>
          </Pressable>
        );
      })}
    </View>
  );
}

/**
 * A segment's corner radius is the track's less its padding, so the two curves run parallel. With
 * 12 and 2 it would be 10.
 */
const styles = StyleSheet.create({
  track: {
    flexDirection: 'row',
    gap: Space[0.5],
    padding: Space[0.5],
    borderRadius: BorderRadius.md,
    backgroundColor: Colors.border,
  },
  // Each segment is as wide as its label, and they share the room that is left.
  segment: {
    flexGrow: 1,
    flexShrink: 1,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: Space[1.5],
    minHeight: 44,
    paddingVertical: Space[1],
    paddingHorizontal: Space[2],
    borderRadius: BorderRadius.md - Space[0.5],
  },
  chosen: { boxShadow: '0 1px 3px rgba(15, 23, 42, 0.16)', backgroundColor: Colors.surface },
  label: { ...Type.label, flexShrink: 1, fontWeight: FontWeight.bold, textAlign: 'center' },
  pressed: { opacity: 0.7 },
  disabled: { opacity: 0.5 },
});

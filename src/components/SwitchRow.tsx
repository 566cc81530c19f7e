/*
 * Draws an optional icon, the texts and a sliding switch as one pressable row. The row is
 * controlled: a press passes the opposite of `value` to `onValueChange`, and the thumb glides once
 * the caller hands the new `value` down. If the caller keeps the old value, the switch stays where
 * it is.
 */
import { useEffect, useState } from 'react';
import { Animated, Pressable, StyleSheet, Text, View } from 'react-native';
import { BorderRadius, Colors, FontWeight, IconSize, Layout, Space, Type } from '@/theme';
import { glide } from './animation';
import { pressedBySpace } from './browserControls';
import { Icon, type IconName } from './Icon';

interface Props {
  label: string;
  hint?: string;
  icon?: IconName;
  value: boolean;
  /**
   * Gets the wanted value: true when the row is off at the time of the press.
   */
  onValueChange: (value: boolean) => void;
  disabled?: boolean;
}

/** A setting that is on or off. A tap anywhere on the row switches it. */
export function SwitchRow({ label, hint, icon, value, onValueChange, disabled = false }: Props) {
  return (
    <Pressable
      {...pressedBySpace}
      accessibilityRole="switch"
      accessibilityLabel={label}
      accessibilityHint={hint}
      aria-checked={value}
      disabled={disabled}
      onPress={() => onValueChange(!value)}
      style={({ pressed }) => [styles.row, pressed && styles.pressed, disabled && styles.disabled]}
    >
      {icon && <Icon name={icon} size={IconSize.sm} color={Colors.textMutedStrong} />}
      <View style={styles.texts}>
        <Text style={[Type.bodyMd, { color: Colors.textPrimary }]}>{label}</Text>
        {hint ? <Text style={styles.hint}>{hint}</Text> : null}
      </View>
      <Track on={value} />
    </Pressable>
  );
}

/**
 * The way the thumb has to go: the track's 48, less 2 of padding on each side and the thumb's own
 * 24. Change it together with those sizes.
 */
const TRAVEL = 20;

function Track({ on }: { on: boolean }) {
  // Starts where `on` puts it, so a switch that is on from the beginning doesn't slide there.
  // Being state, the same value lasts across renders, and the effect below can move it.
  const [translateX] = useState(() => new Animated.Value(on ? TRAVEL : 0));
  useEffect(() => {
    glide(translateX, on ? TRAVEL : 0, 140).start();
  }, [on, translateX]);
  return (
    <View style={[styles.track, { backgroundColor: on ? Colors.primary : Colors.disabled }]}>
      <Animated.View style={[styles.thumb, { transform: [{ translateX }] }]} />
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[3],
    minHeight: Layout.minTapTarget,
    paddingVertical: Space[2],
  },
  texts: { flex: 1, gap: Space[0.5] },
  hint: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textSecondary },
  pressed: { opacity: 0.8 },
  disabled: { opacity: 0.5 },
  track: { width: 48, height: 28, padding: 2, borderRadius: BorderRadius.full },
  thumb: {
    width: 24,
    height: 24,
    borderRadius: BorderRadius.full,
    boxShadow: '0 1px 3px rgba(15, 23, 42, 0.3)',
    backgroundColor: Colors.surface,
  },
});

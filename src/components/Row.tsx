import type { ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Colors, FontWeight, IconSize, Layout, Space, Type } from '@/theme';
import { Icon, type IconName } from './Icon';

interface Props {
  label: string;
  hint?: string;
  icon?: IconName;
  /** Stands in the icon's place. */
  leading?: ReactNode;
  /** The present value of a setting, at the row's end. */
  value?: string;
  destructive?: boolean;
  disabled?: boolean;
  /** Leave it out for a row that only informs. */
  onPress?: () => void;
  /** After the value. */
  children?: ReactNode;
}

/** A row of a `RowGroup`. For a setting that is on or off take `SwitchRow`. */
export function Row({ destructive = false, disabled = false, onPress, ...row }: Props) {
  const { label, hint, icon, leading, value, children } = row;
  const danger = Colors.badge.error.text;
  const content = (
    <>
      {leading}
      {icon && <Icon name={icon} size={IconSize.sm} color={destructive ? danger : Colors.textMutedStrong} />}
      <View style={styles.texts}>
        <Text style={[Type.bodyMd, { color: destructive ? danger : Colors.textPrimary }]}>{label}</Text>
        {hint ? <Text style={styles.hint}>{hint}</Text> : null}
      </View>
      {value ? <Text style={styles.value}>{value}</Text> : null}
      {children}
    </>
  );
  if (!onPress) return <View style={[styles.row, disabled && styles.disabled]}>{content}</View>;
  return (
    <Pressable
      accessibilityRole="button"
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [styles.row, pressed && styles.pressed, disabled && styles.disabled]}
    >
      {content}
      {!destructive && <Icon name="chevron-forward" size={IconSize.xs} color={Colors.textHint} />}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[3],
    minHeight: Layout.minTapTarget,
    paddingVertical: Space[2.5],
  },
  texts: { flex: 1, minWidth: '35%', gap: Space[0.5] },
  hint: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textSecondary },
  value: { ...Type.body, flexShrink: 1, textAlign: 'right', color: Colors.textMutedStrong },
  pressed: { opacity: 0.6 },
  disabled: { opacity: 0.5 },
});

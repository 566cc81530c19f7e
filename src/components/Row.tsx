import { Pressable, StyleSheet, Text, View } from 'react-native';
import { FontWeight, IconSize, Layout, Space, Type, useThemeColors } from '@/theme';
import { Icon, type IconName } from './Icon';

interface Props {
  label: string;
  hint?: string;
  icon?: IconName;
  /** What is set, at the row's end. */
  value?: string;
  destructive?: boolean;
  disabled?: boolean;
  /** Without it the row only tells something. */
  onPress?: () => void;
}

/** A row of a `RowGroup`. One that is on or off is a `SwitchRow`. */
export function Row({ label, hint, icon, value, destructive = false, disabled = false, onPress }: Props) {
  const colors = useThemeColors();
  const danger = colors.badge.error.text;
  const content = (
    <>
      {icon && <Icon name={icon} size={IconSize.sm} color={destructive ? danger : colors.textMutedStrong} />}
      <View style={styles.texts}>
        <Text style={[Type.bodyMd, { color: destructive ? danger : colors.textPrimary }]}>{label}</Text>
        {hint ? <Text style={[styles.hint, { color: colors.textSecondary }]}>{hint}</Text> : null}
      </View>
      {value ? <Text style={[styles.value, { color: colors.textMutedStrong }]}>{value}</Text> : null}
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
      {!destructive && <Icon name="chevron-forward" size={IconSize.xs} color={colors.textHint} />}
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
  texts: { flex: 1, minWidth: '40%', gap: Space[0.5] },
  hint: { ...Type.label, fontWeight: FontWeight.regular },
  value: { ...Type.body, flexShrink: 1, textAlign: 'right' },
  pressed: { opacity: 0.6 },
  disabled: { opacity: 0.5 },
});

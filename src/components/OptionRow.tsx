import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';
import { BorderRadius, FontWeight, IconSize, Layout, Space, Type, useThemeColors } from '@/theme';
import { pressedBySpace } from './browserControls';
import { Icon, type IconName } from './Icon';

interface Props {
  label: string;
  description?: string;
  icon?: IconName;
  /** Marks the present choice with a border and a check mark. Give it on every row of a choice, true or false. */
  selected?: boolean;
  tone?: 'default' | 'primary' | 'destructive';
  disabled?: boolean;
  /** Shows a spinner in the icon's place. */
  loading?: boolean;
  /** The row opens and closes something below it. */
  expanded?: boolean;
  onPress: () => void;
}

/** A row that does something or chooses something. */
export function OptionRow({
  label,
  description,
  icon,
  selected,
  tone = 'default',
  disabled = false,
  loading = false,
  expanded,
  onPress,
}: Props) {
  const colors = useThemeColors();
  const accent =
    tone === 'destructive'
      ? colors.badge.error.text
      : selected || tone === 'primary'
        ? colors.primary
        : undefined;
  const isChoice = selected !== undefined;
  const arrow = expanded === undefined ? 'chevron-forward' : expanded ? 'chevron-up' : 'chevron-down';
  return (
    <Pressable
      {...(isChoice ? pressedBySpace : null)}
      accessibilityRole={isChoice ? 'radio' : 'button'}
      accessibilityLabel={label}
      accessibilityHint={description}
      aria-checked={selected}
      aria-expanded={expanded}
      aria-busy={loading}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [
        styles.row,
        {
          backgroundColor: selected ? colors.primarySubtle : colors.background,
          borderColor: selected ? colors.primary : colors.border,
        },
        pressed && styles.pressed,
        disabled && styles.disabled,
      ]}
    >
      {loading ? (
        <ActivityIndicator size="small" color={colors.primary} style={styles.spinner} />
      ) : (
        icon && <Icon name={icon} size={IconSize.md} color={accent ?? colors.textMutedStrong} />
      )}
      <View style={styles.texts}>
        <Text style={[styles.label, { color: accent ?? colors.textPrimary }]}>{label}</Text>
        {description ? (
          <Text style={[styles.description, { color: colors.textSecondary }]}>{description}</Text>
        ) : null}
      </View>
      {isChoice ? (
        <View style={styles.mark}>
          {selected && <Icon name="checkmark-circle" size={IconSize.md} color={colors.primary} />}
        </View>
      ) : (
        <Icon name={arrow} size={IconSize.xs} color={colors.textHint} />
      )}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[3],
    minHeight: 56,
    paddingVertical: Space[2.5],
    paddingHorizontal: Space[4],
    borderWidth: Layout.divider,
    borderRadius: BorderRadius.md,
  },
  texts: { flex: 1, gap: Space[0.5] },
  label: { ...Type.bodyMd, fontWeight: FontWeight.bold },
  description: { ...Type.label, fontWeight: FontWeight.regular },
  mark: { width: IconSize.md },
  spinner: { width: IconSize.md, height: IconSize.md },
  pressed: { opacity: 0.8 },
  disabled: { opacity: 0.45 },
});

/*
 * Draws one pressable row with an optional icon, a label and a description. Whether `selected` is
 * given decides what the row is: with true or false it is a radio button with room for a check
 * mark, without it a plain button with an arrow. The row keeps no state; the caller passes the new
 * values after a press.
 */
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';
import { Colors, FontWeight, Frame, IconSize, Space, Type } from '@/theme';
import { pressedBySpace } from './browserControls';
import { Icon, type IconName } from './Icon';

interface Props {
  label: string;
  description?: string;
  icon?: IconName;
  /** Marks the present choice with a border and a check mark. In a list of choices, give every row true or false. */
  selected?: boolean;
  tone?: 'default' | 'primary' | 'destructive';
  /**
   * This alone stops presses. `loading` changes the icon and what screen readers are told, so a
   * row that must not be pressed twice needs both.
   */
  disabled?: boolean;
  /** Shows a spinner in the icon's place. */
  loading?: boolean;
  /** Set it on a row that opens and closes something below it: whether that is open. */
  expanded?: boolean;
  onPress: () => void;
}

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
  // Destructive wins over selected: such a row keeps its error colour on icon and label even when
  // chosen, while border and background still show the choice. Undefined leaves icon and label to
  // their own separate default colours.
  const accent =
    tone === 'destructive'
      ? Colors.badge.error.text
      : selected || tone === 'primary'
        ? Colors.primary
        : undefined;
  // Compares with undefined, for false is also a choice: one that isn't taken.
  const isChoice = selected !== undefined;
  // Forward for a row that leads elsewhere, up or down for one that unfolds. It is drawn only on
  // rows that aren't choices.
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
          backgroundColor: selected ? Colors.primarySubtle : Colors.background,
          borderColor: selected ? Colors.primary : Colors.border,
        },
        pressed && styles.pressed,
        disabled && styles.disabled,
      ]}
    >
      {loading ? (
        <ActivityIndicator size="small" color={Colors.primary} style={styles.spinner} />
      ) : (
        icon && <Icon name={icon} size={IconSize.md} color={accent ?? Colors.textMutedStrong} />
      )}
      <View style={styles.texts}>
        <Text style={[styles.label, { color: accent ?? Colors.textPrimary }]}>{label}</Text>
        {description ? <Text style={styles.description}>{description}</Text> : null}
      </View>
      {isChoice ? (
        <View style={styles.mark}>
          {selected && <Icon name="checkmark-circle" size={IconSize.md} color={Colors.primary} />}
        </View>
      ) : (
        <Icon name={arrow} size={IconSize.xs} color={Colors.textHint} />
      )}
    </Pressable>
  );
}

/**
 * The mark's place has a fixed width and is there on unchosen rows too, so the text doesn't shift
 * when the check mark comes. The spinner has the icon's size for the same reason.
 */
const styles = StyleSheet.create({
  row: {
    ...Frame.md,
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[3],
    minHeight: 56,
    paddingVertical: Space[2.5],
    paddingHorizontal: Space[4],
  },
  texts: { flex: 1, gap: Space[0.5] },
  label: { ...Type.bodyMd, fontWeight: FontWeight.bold },
  description: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textSecondary },
  mark: { width: IconSize.md },
  spinner: { width: IconSize.md, height: IconSize.md },
  pressed: { opacity: 0.8 },
  disabled: { opacity: 0.45 },
});

/*
 * Draws a labelled text field with an error line below it, and offers that error line to other
 * fields as well. The caller owns the text and its checks; focus, error and success together pick
 * the border's colour and width. Props that the field doesn't use itself pass through to the
 * `TextInput`, so a caller can set its keyboard, autofill and submit behaviour directly.
 */
import type { ReactNode, Ref } from 'react';
import { Pressable, StyleSheet, Text, TextInput, type TextInputProps, View } from 'react-native';
import { Icon, type IconName } from '@/components/Icon';
import { useFocused } from '@/components/useFocused';
import { Brand, NoOutline } from '@/theme';
import { AuthFont, authRippleIcon, useAuthPremiumTheme } from './palette';

/**
 * `style` is left out because the field sets the input's style itself, after the caller's props.
 */
interface Props extends Omit<TextInputProps, 'style'> {
  label: string;
  /**
   * Drawn only if `showIcon` is set too.
   */
  icon?: IconName;
  showIcon?: boolean;
  error?: string | null;
  /** Marks a text that is valid. */
  success?: boolean;
  /**
   * Shows the word "Optional" beside the label; it checks nothing.
   */
  optional?: boolean;
  /** Less space below. */
  compact?: boolean;
  /** At the field's end. It is a button if it has an action. */
  rightAccessory?: ReactNode;
  /**
   * Read out for the button, so it has no effect without `onPressRightAccessory`.
   */
  rightAccessoryLabel?: string;
  onPressRightAccessory?: () => void;
  /**
   * Not picked out below: it travels in `input` to the `TextInput`, so that a parent can focus the
   * field.
   */
  ref?: Ref<TextInput>;
}

export function PremiumInputField({
  label,
  icon,
  showIcon = false,
  error,
  success = false,
  optional = false,
  compact = false,
  rightAccessory,
  rightAccessoryLabel,
  onPressRightAccessory,
  ...input
}: Props) {
  const palette = useAuthPremiumTheme();
  const { isFocused, listeners } = useFocused(input);
  // A field with an error stays flat even while it has the focus.
  const isRaised = isFocused && !error;
  // The order is the precedence: an error hides success, and success hides focus. A focused field
  // with a valid text therefore keeps the success colour.
  const border = error
    ? palette.errorBorder
    : success
      ? Brand.success
      : isFocused
        ? palette.inputBorderFocused
        : palette.inputBorder;
  const isWide = Boolean(error) || success || isFocused;

  // Order matters in the `TextInput`: the label and colours before `{...input}` are defaults that
  // a caller may replace, while the listeners and the style after it can't be replaced.
  return (
    <View style={{ marginBottom: compact ? 8 : 14 }}>
      <View style={styles.labelRow}>
        <Text style={[styles.label, { color: palette.bodyStrong }]}>{label}</Text>
        {optional && <Text style={[styles.optional, { color: palette.bodyMuted }]}>Optional</Text>}
      </View>
      <View
        style={[
          styles.field,
          { borderColor: border, backgroundColor: error ? palette.errorSurface : palette.inputSurface },
          isWide ? styles.wideBorder : styles.thinBorder,
          isRaised && styles.raised,
        ]}
      >
        {showIcon && icon && (
          <Icon name={icon} size={20} color={isFocused ? palette.inputBorderFocused : palette.bodyMuted} />
        )}
        <TextInput
          accessibilityLabel={label}
          placeholderTextColor={palette.placeholder}
          underlineColorAndroid="transparent"
          {...input}
          {...listeners}
          style={[styles.input, { color: palette.heading }]}
        />
        {rightAccessory && onPressRightAccessory ? (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={rightAccessoryLabel}
            hitSlop={12}
            android_ripple={authRippleIcon}
            onPress={onPressRightAccessory}
            style={styles.accessoryButton}
          >
            {rightAccessory}
          </Pressable>
        ) : (
          rightAccessory && <View style={styles.accessory}>{rightAccessory}</View>
        )}
      </View>
      <FieldError text={error} />
    </View>
  );
}

/**
 * Null, undefined and an empty text draw nothing, so a field without an error keeps no gap for
 * one. The alert role and the live region let screen readers announce a message that appears
 * later.
 */
export function FieldError({ text }: { text?: string | null }) {
  const { errorText } = useAuthPremiumTheme();
  if (!text) return null;
  return (
    <Text
      accessibilityRole="alert"
      accessibilityLiveRegion="polite"
      style={[styles.error, { color: errorText }]}
    >
      {text}
    </Text>
  );
}

/**
 * Border and left padding add up to 16 either way (1 + 15 or 2 + 14), on the right to 6. The
 * input's 52 plus two wide borders of 2 make just the field's 56, so focus doesn't change its
 * height either.
 */
const styles = StyleSheet.create({
  labelRow: { flexDirection: 'row', justifyContent: 'space-between', marginBottom: 6, marginLeft: 2 },
  label: { fontFamily: AuthFont.medium, fontSize: 14 },
  optional: { fontFamily: AuthFont.regular, fontSize: 13 },
  field: { minHeight: 56, flexDirection: 'row', alignItems: 'center', borderRadius: 16 },
  // The padding makes up for the thicker border, so that the text doesn't move.
  thinBorder: { borderWidth: 1, paddingLeft: 15, paddingRight: 5 },
  wideBorder: { borderWidth: 2, paddingLeft: 14, paddingRight: 4 },
  raised: { boxShadow: '0 4px 12px rgba(2, 132, 199, 0.14)' },
  input: {
    ...NoOutline,
    flex: 1,
    minWidth: 0,
    minHeight: 52,
    paddingVertical: 0,
    paddingHorizontal: 0,
    fontFamily: AuthFont.regular,
    fontSize: 16,
  },
  accessoryButton: {
    minWidth: 44,
    minHeight: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 12,
    overflow: 'hidden',
  },
  accessory: { paddingHorizontal: 10 },
  error: { marginTop: 6, marginLeft: 2, fontFamily: AuthFont.medium, fontSize: 13, lineHeight: 18 },
});

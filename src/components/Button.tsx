/*
 * Draws a pressable label in one of four looks and three sizes. `Button` picks an entry from each
 * of two tables, splits off the part meant for the text, and lays the rest over the base style.
 * While loading, a spinner covers the hidden label and presses are off.
 */
import type { ReactNode } from 'react';
import {
  ActivityIndicator,
  Pressable,
  type StyleProp,
  StyleSheet,
  Text,
  View,
  type ViewStyle,
} from 'react-native';
import { BorderRadius, Colors, Layout, Space, Type } from '@/theme';

interface Props {
  label: string;
  onPress?: () => void;
  /**
   * Defaults to `primary`, the one look without a border.
   */
  variant?: 'primary' | 'secondary' | 'ghost' | 'destructive';
  size?: 'sm' | 'md' | 'lg';
  /** Shows a spinner and takes no presses. */
  loading?: boolean;
  /**
   * Has the same effect on presses and opacity as `loading`, but shows no spinner.
   */
  disabled?: boolean;
  /**
   * Stretches across the parent's direction: the width in a column, but the height in a row.
   */
  fullWidth?: boolean;
  /**
   * Hidden together with the label while loading.
   */
  leftIcon?: ReactNode;
  /** For buttons with the same label in every row: the record's name, which screen readers add to the label. */
  'aria-valuetext'?: string;
  /**
   * Applied last, so it wins over look, size and the dimming of an inactive button.
   */
  style?: StyleProp<ViewStyle>;
}

export function Button({
  label,
  onPress,
  variant = 'primary',
  size = 'md',
  loading = false,
  disabled = false,
  fullWidth = false,
  leftIcon,
  'aria-valuetext': valueText,
  style,
}: Props) {
  // `text` is a colour for the label, not a style of the box, so it is taken out before the rest
  // is spread. A variant unknown at run time falls back to `destructive`.
  const { text, ...look } = looks[variant] ?? looks.destructive;
  // `label` is the text style; the rest measures the box. An unknown size becomes `md`.
  const { label: labelStyle, ...measures } = sizes[size] ?? sizes.md;
  const inactive = disabled || loading;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      aria-valuetext={valueText}
      aria-busy={loading}
      disabled={inactive}
      onPress={onPress}
      hitSlop={size === 'sm' ? 6 : undefined}
      style={({ pressed }) => [
        styles.button,
        measures,
        look,
        fullWidth && styles.fullWidth,
        pressed && styles.pressed,
        inactive && styles.inactive,
        style,
      ]}
    >
      {/* The label stays, invisibly, below the spinner, so that the button keeps its width. */}
      <View style={[styles.content, loading && styles.hidden]}>
        {leftIcon}
        <Text style={[styles.label, labelStyle, { color: text }]}>{label}</Text>
      </View>
      {loading && (
        <View style={styles.spinner}>
          <ActivityIndicator
            size="small"
            color={variant === 'primary' ? Colors.textInverse : Colors.primary}
          />
        </View>
      )}
    </Pressable>
  );
}

/**
 * Each entry needs `text`; every other key goes straight into the style of the box.
 */
const looks = {
  primary: { backgroundColor: Colors.primary, text: Colors.textInverse },
  secondary: {
    backgroundColor: Colors.primarySubtle,
    borderWidth: Layout.divider,
    borderColor: Colors.primary,
    text: Colors.primary,
  },
  ghost: {
    backgroundColor: 'transparent',
    borderWidth: Layout.divider,
    borderColor: Colors.border,
    text: Colors.textPrimary,
  },
  destructive: {
    backgroundColor: Colors.errorBg,
    borderWidth: Layout.divider,
    borderColor: Colors.error,
    text: Colors.error,
  },
};

/**
 * `sm` is 36 high, and its hit slop of 6 above and below makes 48 to touch.
 */
const sizes = {
  sm: { minHeight: 36, paddingHorizontal: Space[3], borderRadius: BorderRadius.sm, label: Type.label },
  md: {
    minHeight: Layout.minTapTarget,
    paddingHorizontal: Space[4],
    borderRadius: BorderRadius.md,
    label: Type.bodyMd,
  },
  lg: { minHeight: 56, paddingHorizontal: Space[4], borderRadius: BorderRadius.xl, label: Type.bodyLg },
};

/**
 * The opacity of `inactive` covers the whole button, so the spinner is dimmed as well.
 */
const styles = StyleSheet.create({
  button: { alignItems: 'center', justifyContent: 'center', paddingVertical: Space[1] },
  fullWidth: { alignSelf: 'stretch' },
  pressed: { opacity: 0.88 },
  inactive: { opacity: 0.45 },
  content: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: Space[2] },
  hidden: { opacity: 0 },
  spinner: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
  label: { flexShrink: 1, textAlign: 'center' },
});

/*
 * Renders a pressable text with an optional icon in front, fading it while it is held. It keeps no
 * state and leaves the look of the text to the caller.
 */
import type { ReactNode } from 'react';
import { Pressable, type StyleProp, StyleSheet, Text, type TextStyle, type ViewStyle } from 'react-native';
import { authRippleLink } from './palette';

interface Props {
  label: string;
  /** Stands before the label. */
  icon?: ReactNode;
  accessibilityLabel?: string;
  /**
   * Blocks presses without changing the look, so a caller that wants the link dimmed does so
   * through the styles.
   */
  disabled?: boolean;
  onPress: () => void;
  /**
   * Applied after the base style and before the pressed one, whose opacity therefore wins while a
   * finger is down.
   */
  style?: StyleProp<ViewStyle>;
  textStyle: StyleProp<TextStyle>;
}

/** A text that can be tapped, with a touch area large enough for a finger. */
export function AuthTextLink({
  label,
  accessibilityLabel = label,
  icon,
  disabled,
  onPress,
  style,
  textStyle,
}: Props) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel}
      disabled={disabled}
      android_ripple={authRippleLink}
      onPress={onPress}
      style={({ pressed }) => [styles.link, style, pressed && styles.pressed]}
    >
      {icon}
      <Text style={textStyle}>{label}</Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  link: {
    flexDirection: 'row',
    minHeight: 44,
    paddingHorizontal: 8,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 12,
    overflow: 'hidden',
  },
  pressed: { opacity: 0.7 },
});

/*
 * Draws an icon without text as a tappable circle, which turns from the muted surface colour to
 * the border colour while it is pressed.
 */
import { Pressable, StyleSheet } from 'react-native';
import { BorderRadius, Colors, IconSize } from '@/theme';
import { Icon, type IconName } from './Icon';

interface Props {
  icon: IconName;
  /**
   * Spoken by screen readers. The button shows no text, so without it they couldn't say what it
   * does.
   */
  label: string;
  disabled?: boolean;
  onPress: () => void;
}

/** An icon on grey, beside the title of a window. */
export const RoundButton = ({ icon, label, disabled = false, onPress }: Props) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={label}
    disabled={disabled}
    onPress={onPress}
    style={({ pressed }) => [
      styles.button,
      { backgroundColor: pressed ? Colors.border : Colors.surfaceMuted },
      disabled && styles.disabled,
    ]}
  >
    <Icon name={icon} size={IconSize.sm} color={Colors.textMutedStrong} />
  </Pressable>
);

/**
 * A fixed square of 44 with full rounding gives a circle, whatever the size of the icon in it.
 */
const styles = StyleSheet.create({
  button: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: BorderRadius.full,
  },
  disabled: { opacity: 0.45 },
});

/*
 * A square, icon-only button for a card's document action. As no text is drawn, `label` exists
 * only for screen readers, with `of` as its value.
 */
import { Pressable, StyleSheet } from 'react-native';
import { Icon, type IconName } from '@/components/Icon';
import { Colors, Frame, IconSize, Layout } from '@/theme';

interface Props {
  icon: IconName;
  label: string;
  /** Tells screen readers which order or bill it belongs to: each card has the same label. */
  of: string;
  /**
   * Blocks presses and keeps the button at half opacity, the same look as while it is pressed.
   */
  disabled: boolean;
  onPress: () => void;
}

export const PaperButton = ({ icon, label, of, disabled, onPress }: Props) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={label}
    aria-valuetext={of}
    disabled={disabled}
    onPress={onPress}
    style={({ pressed }) => [styles.button, (pressed || disabled) && styles.faint]}
  >
    <Icon name={icon} size={IconSize.sm} color={Colors.primary} />
  </Pressable>
);

const styles = StyleSheet.create({
  button: {
    ...Frame.md,
    width: Layout.minTapTarget,
    height: Layout.minTapTarget,
    alignItems: 'center',
    justifyContent: 'center',
  },
  faint: { opacity: 0.5 },
});

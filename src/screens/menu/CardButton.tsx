import { Pressable, StyleSheet, Text } from 'react-native';
import { Icon, type IconName } from '@/components/Icon';
import { BorderRadius, Colors, FontWeight, IconSize, Space, Type } from '@/theme';

interface Props {
  icon: IconName;
  /** Read by screen readers. To show words on the button, give `text` too. */
  label: string;
  /** The dish's name, for screen readers: the buttons of all cards have the same labels. */
  of?: string;
  text?: string;
  isDestructive?: boolean;
  disabled?: boolean;
  onPress: () => void;
}

/** As few views as possible: a menu of a thousand dishes has five thousand of these. */
export const CardButton = ({ icon, label, of, text, isDestructive, disabled = false, onPress }: Props) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={label}
    aria-valuetext={of}
    disabled={disabled}
    onPress={onPress}
    style={disabled ? styles.disabled : styles.button}
  >
    <Icon name={icon} size={IconSize.sm} color={isDestructive ? Colors.error : Colors.primary} />
    {text && <Text style={styles.text}>{text}</Text>}
  </Pressable>
);

const button = {
  flexDirection: 'row',
  flexShrink: 1,
  alignItems: 'center',
  justifyContent: 'center',
  gap: Space[1],
  minWidth: 44,
  minHeight: 44,
  paddingHorizontal: Space[2],
  borderRadius: BorderRadius.sm,
} as const;

const styles = StyleSheet.create({
  button,
  disabled: { ...button, opacity: 0.4 },
  text: { ...Type.label, flexShrink: 1, fontWeight: FontWeight.bold, color: Colors.primary },
});

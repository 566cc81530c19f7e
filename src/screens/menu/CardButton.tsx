import { Pressable, StyleSheet, Text } from 'react-native';
import { Icon, type IconName } from '@/components/Icon';
import { BorderRadius, Colors, FontWeight, IconSize, Space, Type } from '@/theme';

interface Props {
  icon: IconName;
  /** For screen readers; `text` is also shown. */
  label: string;
  /** The name of the card's record: each card has the same labels. */
  of?: string;
  text?: string;
  isDestructive?: boolean;
  disabled?: boolean;
  onPress: () => void;
}

/** A thousand dishes have five of them each: a frame and its sign, no more. */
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

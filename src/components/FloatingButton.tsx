import { Pressable, StyleSheet, Text } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { BorderRadius, FontWeight, IconSize, Layout, Space, Type, useThemeColors } from '@/theme';
import { Icon, type IconName } from './Icon';

interface Props {
  label: string;
  /** Shows the icon only. */
  round?: boolean;
  icon?: IconName;
  onPress: () => void;
}

/** Floats over the end of a list, which gets `roomBelow={88}` for it. */
export function FloatingButton({ label, round = false, icon = 'add', onPress }: Props) {
  const colors = useThemeColors();
  const { bottom, right } = useSafeAreaInsets();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={onPress}
      style={({ pressed }) => [
        styles.button,
        round ? styles.round : styles.wide,
        { bottom: Space[4] + bottom, right: Layout.screenPaddingH + right },
        { backgroundColor: pressed ? colors.primaryPressed : colors.primary },
      ]}
    >
      <Icon name={icon} size={IconSize.md} color={colors.textInverse} />
      {!round && <Text style={[styles.label, { color: colors.textInverse }]}>{label}</Text>}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  button: {
    position: 'absolute',
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: Space[2],
    minHeight: 56,
    borderRadius: BorderRadius.full,
    boxShadow: '0 6px 16px rgba(12, 74, 110, 0.32)',
  },
  round: { width: 56 },
  wide: { maxWidth: '80%', paddingLeft: Space[4], paddingRight: Space[5], paddingVertical: Space[2] },
  label: { ...Type.bodyMd, flexShrink: 1, fontWeight: FontWeight.bold },
});

/*
 * A framed button with an icon and a label that passes a press on to its parent and holds no data
 * of its own; screen readers get their own text instead of the visible label.
 */
import { Pressable, StyleSheet, Text } from 'react-native';
import { Icon } from '@/components/Icon';
import { useTranslation } from '@/i18n';
import { Colors, FontWeight, Frame, IconSize, Space, Type } from '@/theme';

export function DownloadButton({ onPress }: { onPress: () => void }) {
  const { t } = useTranslation();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t.reportDownloadA11y}
      onPress={onPress}
      hitSlop={{ top: 4, bottom: 4 }}
      style={({ pressed }) => [styles.button, pressed && styles.pressed]}
    >
      <Icon name="download-outline" size={IconSize.sm} color={Colors.primary} />
      <Text style={styles.label}>{t.reportDownloadBtn}</Text>
    </Pressable>
  );
}

/**
 * The minHeight of 40 and the hitSlop of 4 above and below make a touch height of at least 48.
 */
const styles = StyleSheet.create({
  button: {
    ...Frame.md,
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[1.5],
    minHeight: 40,
    paddingHorizontal: Space[3],
    borderColor: Colors.primaryTintBorder,
  },
  label: { ...Type.label, fontWeight: FontWeight.bold, color: Colors.primary },
  pressed: { backgroundColor: Colors.primarySubtle },
});

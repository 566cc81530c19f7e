import { Pressable, StyleSheet } from 'react-native';
import { useTranslation } from '@/i18n';
import { BorderRadius, IconSize, useThemeColors } from '@/theme';
import { Icon } from './Icon';

/** The round cross in the corner of a window. */
export function CloseButton({ label, onPress }: { label?: string; onPress: () => void }) {
  const { t } = useTranslation();
  const colors = useThemeColors();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label ?? t.close}
      onPress={onPress}
      style={({ pressed }) => [
        styles.button,
        { backgroundColor: pressed ? colors.border : colors.surfaceMuted },
      ]}
    >
      <Icon name="close" size={IconSize.sm} color={colors.textMutedStrong} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  button: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: BorderRadius.full,
  },
});

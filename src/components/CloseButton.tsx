import { Pressable, StyleSheet } from 'react-native';
import { useTranslation } from '@/i18n';
import { BorderRadius, Colors, IconSize } from '@/theme';
import { Icon } from './Icon';

/** The round cross in the corner of a window. */
export function CloseButton({ label, onPress }: { label?: string; onPress: () => void }) {
  const { t } = useTranslation();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label ?? t.close}
      onPress={onPress}
      style={({ pressed }) => [
        styles.button,
        { backgroundColor: pressed ? Colors.border : Colors.surfaceMuted },
      ]}
    >
      <Icon name="close" size={IconSize.sm} color={Colors.textMutedStrong} />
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

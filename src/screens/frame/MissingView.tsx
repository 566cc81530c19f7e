/*
 * Shows a centred title and, if the caller passes a handler, a button for going back.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { useTranslation } from '@/i18n';
import { Space, Type, useThemeColors } from '@/theme';

/** Stands in for a screen that isn't there yet. */
export function MissingView({ title, onBack }: { title: string; onBack?: () => void }) {
  const colors = useThemeColors();
  const { t } = useTranslation();
  return (
    <View style={styles.screen}>
      <Text style={[styles.title, { color: colors.textPrimary }]}>{title}</Text>
      {onBack && <Button label={t.navBack} variant="secondary" onPress={onBack} />}
    </View>
  );
}

/**
 * The flex value makes the view fill its parent; without it, the content would be centred only
 * within its own height.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: Space[5], padding: Space[6] },
  title: { ...Type.h2, textAlign: 'center' },
});

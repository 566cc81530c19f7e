import { StyleSheet, Text } from 'react-native';
import { useTranslation } from '@/i18n';
import { BorderRadius, Colors, FontWeight, Space, Type } from '@/theme';

export function AddMark() {
  const { t } = useTranslation();
  return <Text style={styles.mark}>{t.recipeAddShort}</Text>;
}

const styles = StyleSheet.create({
  mark: {
    ...Type.label,
    flexShrink: 0,
    paddingHorizontal: Space[3],
    paddingVertical: Space[1],
    borderRadius: BorderRadius.full,
    fontWeight: FontWeight.bold,
    color: Colors.primary,
    backgroundColor: Colors.primarySubtle,
  },
});

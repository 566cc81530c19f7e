import { StyleSheet, Text } from 'react-native';
import { FontWeight, Type, useThemeColors } from '@/theme';

/** The heading of a part of a page. `RowGroup` has its own. */
export function SectionTitle({ children }: { children: string }) {
  const { textPrimary } = useThemeColors();
  return (
    <Text accessibilityRole="header" style={[styles.title, { color: textPrimary }]}>
      {children}
    </Text>
  );
}

const styles = StyleSheet.create({ title: { ...Type.bodyLg, fontWeight: FontWeight.bold } });

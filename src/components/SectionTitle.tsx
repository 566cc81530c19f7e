import { StyleSheet, Text } from 'react-native';
import { Colors, FontWeight, Type } from '@/theme';

/** The heading of a part of a page. `RowGroup` has its own. */
export function SectionTitle({ children }: { children: string }) {
  return (
    <Text accessibilityRole="header" style={styles.title}>
      {children}
    </Text>
  );
}

const styles = StyleSheet.create({
  title: { ...Type.bodyLg, fontWeight: FontWeight.bold, color: Colors.textPrimary },
});

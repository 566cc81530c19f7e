/*
 * Draws a bordered box around its children, with an optional line at the top for a title and an
 * action. The children follow below at an even gap.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { SectionTitle } from '@/components/SectionTitle';
import { BorderRadius, Colors, Layout, Space } from '@/theme';

interface Props {
  /**
   * Without a title the whole top line is missing, and an `action` given alone isn't drawn.
   */
  title?: string;
  /** At the end of the title's line. */
  action?: ReactNode;
  children: ReactNode;
}

export const Card = ({ title, action, children }: Props) => (
  <View style={styles.card}>
    {title && (
      <View style={styles.head}>
        <SectionTitle>{title}</SectionTitle>
        {action}
      </View>
    )}
    {children}
  </View>
);

const styles = StyleSheet.create({
  card: {
    gap: Space[3],
    padding: Layout.cardPadding,
    borderWidth: Layout.divider,
    borderRadius: BorderRadius.lg,
    borderColor: Colors.border,
    backgroundColor: Colors.surface,
  },
  head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: Space[2] },
});

import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { BorderRadius, FontWeight, Layout, Space, Type, useThemeColors } from '@/theme';
import { SectionTitle } from './SectionTitle';

interface Props {
  title?: string;
  /** Below the title. */
  subtitle?: string;
  /** At the end of the title's line. */
  action?: ReactNode;
  children: ReactNode;
}

/** A part of a page that is no list: anything, on one card. */
export function Card({ title, subtitle, action, children }: Props) {
  const { surface, border, textSecondary } = useThemeColors();
  return (
    <View style={[styles.card, { backgroundColor: surface, borderColor: border }]}>
      {title && (
        <View style={styles.head}>
          <View style={styles.texts}>
            <SectionTitle>{title}</SectionTitle>
            {subtitle && <Text style={[styles.subtitle, { color: textSecondary }]}>{subtitle}</Text>}
          </View>
          {action}
        </View>
      )}
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  card: {
    gap: Space[3],
    padding: Layout.cardPadding,
    borderWidth: Layout.divider,
    borderRadius: BorderRadius.lg,
  },
  head: { flexDirection: 'row', alignItems: 'center', gap: Space[2] },
  texts: { flex: 1, gap: Space[0.5] },
  subtitle: { ...Type.label, fontWeight: FontWeight.regular },
});

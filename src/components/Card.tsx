/*
 * Frames its children in a padded box, under an optional head that holds title, subtitle and
 * action.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Box, Colors, FontWeight, Layout, Space, Type } from '@/theme';
import { SectionTitle } from './SectionTitle';

interface Props {
  /**
   * Without it the whole head is left out, and `subtitle` and `action` with it.
   */
  title?: string;
  subtitle?: string;
  /** At the end of the title's line. */
  action?: ReactNode;
  /**
   * Laid straight into the card, whose gap separates them from the head and from each other.
   */
  children: ReactNode;
}

/** A titled part of a page with any content. For rows take `RowGroup`. */
export function Card({ title, subtitle, action, children }: Props) {
  return (
    <View style={styles.card}>
      {title && (
        <View style={styles.head}>
          <View style={styles.texts}>
            <SectionTitle>{title}</SectionTitle>
            {subtitle && <Text style={styles.subtitle}>{subtitle}</Text>}
          </View>
          {action}
        </View>
      )}
      {children}
    </View>
  );
}

/**
 * `texts` takes the free width of the head, which pushes the action to the end and lets long
 * titles wrap.
 */
const styles = StyleSheet.create({
  card: { ...Box.lg, gap: Space[3], padding: Layout.cardPadding },
  head: { flexDirection: 'row', alignItems: 'center', gap: Space[2] },
  texts: { flex: 1, gap: Space[0.5] },
  subtitle: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textSecondary },
});

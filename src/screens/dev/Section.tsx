/*
 * Frames a part of the gallery with a heading above its pieces and exports the styles for it.
 * Section itself uses two of them; wrap and line are for the sections' own content, so a change to
 * either shows in those sections.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Box, Colors, Layout, Space, Type } from '@/theme';

/** A part of the gallery: one kind of pieces in all their looks. */
export function Section({ title, children }: { title: string; children: ReactNode }) {
  return (
    <View style={sectionStyles.section}>
      <Text accessibilityRole="header" style={sectionStyles.title}>
        {title}
      </Text>
      {children}
    </View>
  );
}

export const sectionStyles = StyleSheet.create({
  section: { ...Box.md, gap: Space[4], padding: Layout.cardPadding },
  title: { ...Type.amountSm, color: Colors.textPrimary },
  wrap: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: Space[3] },
  line: { borderBottomWidth: Layout.divider, borderColor: Colors.border },
});

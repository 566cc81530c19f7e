/*
 * Styles for a card that is split into a body and a footer, with text styles for the figures and
 * links in it.
 */
import { StyleSheet } from 'react-native';
import { Box, Colors, FontWeight, Layout, Space, Type } from '@/theme';

/**
 * The body brings its own bottom padding and the footer has none at its top, so the gap between
 * them is the body's `paddingBottom`.
 */
export const hubCard = StyleSheet.create({
  card: { ...Box.lg, overflow: 'hidden' },
  body: { gap: Space[2], padding: Layout.cardPadding, paddingBottom: Space[3] },
  pressed: { backgroundColor: Colors.surfaceMuted },
  meta: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textSecondary },
  amount: { ...Type.h3, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  noAmount: { ...Type.bodyMd, color: Colors.textSecondary },
  link: { ...Type.label, fontWeight: FontWeight.bold, color: Colors.primary },
  footer: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'flex-end',
    gap: Space[2],
    paddingHorizontal: Layout.cardPadding,
    paddingBottom: Space[3],
  },
});

/*
 * Supplies the styles that several cards of the kit share. The sheet is built once, so each call
 * returns the same object.
 */
import { StyleSheet } from 'react-native';
import { Box, Colors, FontWeight, Layout, Space, Type } from '@/theme';

const styles = StyleSheet.create({
  heroAmount: { ...Type.h1, fontWeight: FontWeight.bold, color: Colors.primary },
  lineCard: {
    ...Box.md,
    gap: Space[1],
    paddingVertical: Space[3],
    paddingHorizontal: Layout.cardPadding,
  },
});

export const useInventoryUiStyles = () => styles;

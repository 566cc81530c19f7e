import { StyleSheet } from 'react-native';
import { BorderRadius, Colors, FontWeight, Layout, Space, Type } from '@/theme';

const styles = StyleSheet.create({
  heroAmount: { ...Type.h1, fontWeight: FontWeight.bold, color: Colors.primary },
  lineCard: {
    gap: Space[1],
    padding: Space[3],
    borderWidth: Layout.divider,
    borderRadius: BorderRadius.md,
    borderColor: Colors.border,
    backgroundColor: Colors.surface,
  },
});

export const useInventoryUiStyles = () => styles;

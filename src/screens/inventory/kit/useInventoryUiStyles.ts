import { StyleSheet } from 'react-native';
import { Box, Colors, FontWeight, Space, Type } from '@/theme';

const styles = StyleSheet.create({
  heroAmount: { ...Type.h1, fontWeight: FontWeight.bold, color: Colors.primary },
  lineCard: { ...Box.md, gap: Space[1], padding: Space[3] },
});

export const useInventoryUiStyles = () => styles;

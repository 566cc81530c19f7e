/*
 * Draws the title of a kitchen tab, marked as a heading for screen readers, in the board's text
 * colour.
 */
import { StyleSheet, Text } from 'react-native';
import { FontWeight, Type } from '@/theme';
import { KitchenColors } from './colors';

export const TabTitle = ({ title }: { title: string }) => (
  <Text role="heading" style={styles.title}>
    {title}
  </Text>
);

const styles = StyleSheet.create({
  title: { ...Type.h2, fontWeight: FontWeight.bold, color: KitchenColors.text },
});

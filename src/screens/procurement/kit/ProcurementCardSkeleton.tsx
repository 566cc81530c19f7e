/*
 * Draws the grey outline of a procurement card while the real one loads: an icon with two lines of
 * text and a badge, then figures, a bar and a button. It takes no props and is hidden from screen
 * readers.
 */
import { StyleSheet, View } from 'react-native';
import { Bone, usePulse } from '@/components/Bone';
import { BorderRadius, Box, Layout, Space } from '@/theme';

export function ProcurementCardSkeleton() {
  // One pulse goes to all the bones, so they fade in step; a pulse for each would let them drift
  // apart.
  const pulse = usePulse({ from: 0.45, ms: 900 });
  return (
    <View aria-hidden style={styles.card}>
      <View style={styles.row}>
        <Bone pulse={pulse} width={40} height={40} radius={BorderRadius.md} />
        <View style={styles.texts}>
          <Bone pulse={pulse} width="70%" height={14} />
          <Bone pulse={pulse} width="45%" height={12} />
        </View>
        <Bone pulse={pulse} width={72} height={22} radius={BorderRadius.full} />
      </View>
      <Bone pulse={pulse} width="40%" height={24} />
      <Bone pulse={pulse} width="30%" height={12} />
      <View style={[styles.row, styles.apart]}>
        <Bone pulse={pulse} width="25%" height={12} />
        <Bone pulse={pulse} width="25%" height={12} />
      </View>
      <Bone pulse={pulse} width="100%" height={4} />
      <Bone pulse={pulse} width="100%" height={44} radius={BorderRadius.md} />
    </View>
  );
}

/**
 * `texts` takes the width that the icon and the badge leave, and its bones are percentages of
 * that.
 */
const styles = StyleSheet.create({
  card: { ...Box.lg, gap: Space[2.5], padding: Layout.cardPadding },
  row: { flexDirection: 'row', gap: Space[3] },
  apart: { justifyContent: 'space-between' },
  texts: { flex: 1, gap: Space[2] },
});

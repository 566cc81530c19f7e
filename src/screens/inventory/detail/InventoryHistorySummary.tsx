/*
 * Prints today's added, used and net stock as tiles. The caller computes the totals and says
 * through isComplete whether they cover the whole day; this code just decides how to word them.
 */
import { StyleSheet, Text, View } from 'react-native';
import { StatTiles } from '@/components/StatTiles';
import type { TodayTotals } from '@/domain/inventory/movementDays';
import { Colors, FontWeight, Space, Type } from '@/theme';
import { soFar } from '../kit/soFar';

interface Props {
  stats: TodayTotals;
  /** Whether all of today's movements are in it. */
  isComplete: boolean;
}

/**
 * A partial net could still move either way, so it shows a dash until the day is complete. Then 5
 * prints as "+5", 0 as "+0" and -3 as it is.
 */
export const InventoryHistorySummary = ({ stats: { added, consumed, net }, isComplete }: Props) => (
  <View style={styles.card}>
    <Text style={styles.title}>Today — Stock movement</Text>
    <StatTiles
      stats={[
        { label: 'Added', value: `↑ ${soFar(added, isComplete)}`, color: Colors.badge.success.text },
        { label: 'Used', value: `↓ ${soFar(consumed, isComplete)}`, color: Colors.badge.error.text },
        { label: 'Net', value: !isComplete ? '–' : net < 0 ? net : `+${net}`, color: Colors.primary },
      ]}
    />
  </View>
);

const styles = StyleSheet.create({
  card: { gap: Space[2] },
  title: {
    ...Type.caption,
    fontWeight: FontWeight.bold,
    textTransform: 'uppercase',
    color: Colors.textSecondary,
  },
});

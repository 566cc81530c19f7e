import { StyleSheet, Text, View } from 'react-native';
import { StatTiles } from '@/components/StatTiles';
import type { TodayTotals } from '@/domain/inventory/movementDays';
import { Colors, FontWeight, Space, Type } from '@/theme';

export const InventoryHistorySummary = ({ stats: { added, consumed, net } }: { stats: TodayTotals }) => (
  <View style={styles.card}>
    <Text style={styles.title}>Today — Stock movement</Text>
    <StatTiles
      stats={[
        { label: 'Added', value: `↑ ${added}`, color: Colors.badge.success.text },
        { label: 'Used', value: `↓ ${consumed}`, color: Colors.badge.error.text },
        { label: 'Net', value: net < 0 ? net : `+${net}`, color: Colors.primary },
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

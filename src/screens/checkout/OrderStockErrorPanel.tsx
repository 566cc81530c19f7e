/*
 * Shows a stock error as a red panel with a title and a message. Both texts come ready-made in
 * `error`, and nothing is worked out or kept here, so the caller decides when the panel appears
 * and goes.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/components/Icon';
import type { OrderStockError } from '@/domain/orders/stockErrors';
import { Colors, FontWeight, Frame, IconSize, Space, Type } from '@/theme';

/** What the kitchen lacks for the order that the server has just refused. */
export function OrderStockErrorPanel({ error }: { error: OrderStockError }) {
  // The alert role lets a screen reader announce the panel, which appears without the user having
  // moved to it.
  return (
    <View accessibilityRole="alert" style={styles.panel}>
      <View style={styles.head}>
        <Icon name="close-circle" size={IconSize.sm} color="#b91c1c" />
        <Text style={styles.title}>{error.title}</Text>
      </View>
      <Text style={styles.lines}>{error.message}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  panel: {
    ...Frame.lg,
    gap: Space[1],
    padding: Space[3],
    borderColor: '#FECACA',
    backgroundColor: '#FEE2E2',
  },
  head: { flexDirection: 'row', alignItems: 'center', gap: Space[2] },
  title: { ...Type.bodyMd, fontWeight: FontWeight.bold, color: Colors.badge.error.text },
  lines: { ...Type.body, color: '#7f1d1d' },
});

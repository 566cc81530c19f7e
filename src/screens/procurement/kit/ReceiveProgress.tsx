/*
 * Shows how many items of an order have come, as a caption over a thin bar, and draws nothing for
 * an order where that says little.
 */
import { StyleSheet, Text, View } from 'react-native';
import { poItemReceiveProgress } from '@/domain/procurement/orderLabels';
import type { PurchaseOrder } from '@/domain/procurement/types';
import { LevelBar } from '@/screens/inventory/kit/LevelBar';
import { Colors, FontWeight, Space, Type } from '@/theme';

interface Props {
  order: PurchaseOrder;
  /** "Received 2/5 items". */
  caption: (received: number, total: number) => string;
}

export function ReceiveProgress({ order, caption }: Props) {
  const { receivedItems, totalItems, ratio } = poItemReceiveProgress(order);
  const isReceived = order.status === 'received';
  // An order without items has no share to show. Other statuses than these two get no bar, even if
  // some items count as received.
  if (totalItems === 0 || !(isReceived || order.status === 'partially_received')) return null;
  return (
    <View style={styles.progress}>
      <Text style={styles.caption}>{caption(receivedItems, totalItems)}</Text>
      <LevelBar
        height={4}
        percent={Math.round(ratio * 100)}
        color={isReceived ? Colors.success : Colors.primary}
      />
    </View>
  );
}

/**
 * The caption's weight is set after `Type.label` is spread, so it wins over the weight in there.
 */
const styles = StyleSheet.create({
  progress: { gap: Space[1] },
  caption: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textSecondary },
});

/*
 * Sums up an order at the top of the receiving screen: progress ring, supplier, order number,
 * status and value. It works nothing out about the lines itself; the counts and the ratio come
 * ready in stats, and the parent decides whether there is a value to show.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Card } from '@/components/Card';
import { formatCompactInr } from '@/domain/inventory/stockHealth';
import type { ReceivingWorkspaceStats } from '@/domain/procurement/arrivingGoods';
import { purchaseOrderShortId } from '@/domain/procurement/orderLabels';
import type { PurchaseOrder } from '@/domain/procurement/types';
import { vendorDisplayName } from '@/domain/procurement/vendorNames';
import { Colors, FontWeight, Space, Type } from '@/theme';
import { PurchaseStatusBadge } from '../kit/PurchaseStatusBadge';
import { ReceivingProgressRing } from './ReceivingProgressRing';

interface Props {
  order: PurchaseOrder;
  stats: ReceivingWorkspaceStats;
  /** Rupees; null where no price is known. */
  value: number | null;
}

/**
 * The tests compare with null on purpose, for a plain truth test would treat an amount of 0 as a
 * missing price.
 */
export function ReceivingWorkspaceHeader({ order, stats, value }: Props) {
  // Above zero, pendingLines adds a line in the warning colour: 1 gives "1 item awaiting receipt",
  // 3 gives "3 items awaiting receipt". At zero that line is left out, though the count stays in
  // the text beside the ring.
  const { completeLines, totalLines, pendingLines, progressRatio } = stats;
  return (
    <Card>
      <View style={styles.top}>
        <ReceivingProgressRing ratio={progressRatio} label="Done" />
        <View style={styles.texts}>
          <Text numberOfLines={2} style={styles.vendor}>
            {vendorDisplayName(order.vendor)}
          </Text>
          <Text style={styles.meta}>PO #{purchaseOrderShortId(order._id)}</Text>
          <Text style={styles.meta}>
            {completeLines} / {totalLines} items received · {pendingLines} pending
          </Text>
        </View>
        <PurchaseStatusBadge status={order.status} />
      </View>
      <View>
        <Text style={styles.value}>{value === null ? '—' : formatCompactInr(value)}</Text>
        <Text style={styles.meta}>{value === null ? 'Price not set on PO' : 'Purchase value'}</Text>
        {pendingLines > 0 && (
          <Text style={styles.pending}>
            {pendingLines} item{pendingLines === 1 ? '' : 's'} awaiting receipt
          </Text>
        )}
      </View>
    </Card>
  );
}

const styles = StyleSheet.create({
  top: { flexDirection: 'row', gap: Space[3] },
  texts: { flex: 1, gap: Space[0.5] },
  vendor: { ...Type.bodyMd, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  meta: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textSecondary },
  value: { ...Type.h1, color: Colors.textPrimary },
  pending: { ...Type.label, color: Colors.badge.warning.text },
});

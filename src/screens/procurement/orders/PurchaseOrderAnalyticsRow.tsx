/*
 * Shows four figures about the purchase orders as a row of tiles. `isComplete` goes to `soFar`
 * with each of them, because figures over a partly loaded list are not final.
 */
import { StatTiles } from '@/components/StatTiles';
import { useTabletLayout } from '@/components/useTabletLayout';
import { formatCompactInr } from '@/domain/inventory/stockHealth';
import type { PurchaseOrderStats } from '@/domain/procurement/orderList';
import { soFar } from '@/screens/inventory/kit/soFar';
import { Colors } from '@/theme';

/**
 * The counts by status are left out of the type, as the tiles don't use them.
 */
interface Props extends Omit<PurchaseOrderStats, 'byStatus'> {
  /** Whether all orders are loaded. */
  isComplete: boolean;
}

/**
 * Tiles are 116 wide on a phone, and a tablet leaves the width to `StatTiles`. The purchase value
 * is passed twice, as a number and as the compact text to show for it.
 */
export function PurchaseOrderAnalyticsRow({ total, pending, received, value, isComplete }: Props) {
  const { isTablet } = useTabletLayout();
  return (
    <StatTiles
      tileWidth={isTablet ? undefined : 116}
      stats={[
        { label: 'Total orders', value: soFar(total, isComplete), icon: 'document-text-outline' },
        {
          label: 'Pending',
          value: soFar(pending, isComplete),
          icon: 'time-outline',
          color: Colors.badge.warning.text,
        },
        {
          label: 'Received',
          value: soFar(received, isComplete),
          icon: 'checkmark-circle-outline',
          color: Colors.badge.success.text,
        },
        {
          label: 'Purchase value',
          value: soFar(value, isComplete, formatCompactInr(value)),
          icon: 'wallet-outline',
          color: Colors.textMutedStrong,
        },
      ]}
    />
  );
}

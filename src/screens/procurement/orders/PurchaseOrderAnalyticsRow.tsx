import { StatTiles } from '@/components/StatTiles';
import { useTabletLayout } from '@/components/useTabletLayout';
import { formatCompactInr } from '@/domain/inventory/stockHealth';
import type { PurchaseOrderStats } from '@/domain/procurement/orderLabels';
import { Colors } from '@/theme';

/** Over the orders that are loaded so far. */
export function PurchaseOrderAnalyticsRow({
  total,
  pending,
  received,
  value,
}: Omit<PurchaseOrderStats, 'byStatus'>) {
  const { isTablet } = useTabletLayout();
  return (
    <StatTiles
      tileWidth={isTablet ? undefined : 116}
      stats={[
        { label: 'Total orders', value: total, icon: 'document-text-outline' },
        { label: 'Pending', value: pending, icon: 'time-outline', color: Colors.badge.warning.text },
        {
          label: 'Received',
          value: received,
          icon: 'checkmark-circle-outline',
          color: Colors.badge.success.text,
        },
        {
          label: 'Purchase value',
          value: formatCompactInr(value),
          icon: 'wallet-outline',
          color: Colors.textMutedStrong,
        },
      ]}
    />
  );
}

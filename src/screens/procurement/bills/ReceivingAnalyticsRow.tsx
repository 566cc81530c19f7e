import { StatTiles } from '@/components/StatTiles';
import { exactNumber } from '@/domain/inventory/quantities';
import { formatCompactInr } from '@/domain/inventory/stockHealth';
import type { ReceivingStats } from '@/domain/procurement/receivingRules';
import { Colors } from '@/theme';

/** Over the orders that are loaded so far. */
export const ReceivingAnalyticsRow = ({
  pending,
  receivedToday,
  incomingValue,
  awaitingItems,
}: Omit<ReceivingStats, 'filterCounts'>) => (
  <StatTiles
    tileWidth={132}
    stats={[
      {
        label: 'Pending',
        value: pending,
        hint: pending > 0 ? 'Needs action' : 'All clear',
        icon: 'time-outline',
        color: Colors.badge.warning.text,
      },
      {
        label: 'Received today',
        value: receivedToday,
        hint: receivedToday > 0 ? 'Updated today' : 'No receipts yet',
        icon: 'checkmark-done',
        color: Colors.badge.success.text,
      },
      {
        label: 'Incoming value',
        value: formatCompactInr(incomingValue),
        hint: incomingValue > 0 ? 'On open orders' : 'No pending value',
        icon: 'wallet-outline',
        color: Colors.primary,
      },
      {
        label: 'Awaiting check',
        value: exactNumber(awaitingItems),
        hint: awaitingItems > 0 ? 'Verify on receipt' : 'Nothing to verify',
        icon: 'cube-outline',
        color: Colors.textMutedStrong,
      },
    ]}
  />
);

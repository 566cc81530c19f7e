import { useOfflineStore } from '@/domain/checkout/offlineStore';
import { useHasInternet } from '@/server/offline/internet';
import { changes, deliveries, sales, tables } from './outboxes';

/** Everything on this device that the server doesn't have yet, and whether it could go there now, as far as anybody knows. */
export function usePendingSyncSummary() {
  const online = useHasInternet();
  const isSyncing = useOfflineStore((store) => store.isSyncing);
  const recoveryPhase = useOfflineStore((store) => store.recoveryPhase);
  const owed = {
    sales: sales.useOwed(),
    deliveries: deliveries.useOwed(),
    changes: changes.useOwed(),
    tables: tables.useOwed(),
  };
  const totalCount = Object.values(owed).reduce((sum, { count }) => sum + count, 0);
  return {
    online,
    isSyncing,
    recoveryPhase,
    owed,
    pendingOrderCount: owed.sales.waiting.length,
    failedOrderCount: owed.sales.refused.length,
    apiQueueCount: owed.changes.waiting.length,
    dineInLocalCount: owed.tables.count,
    totalCount,
    hasFailed: Object.values(owed).some(({ refused }) => refused.length > 0),
    hasPending: totalCount > 0,
  };
}

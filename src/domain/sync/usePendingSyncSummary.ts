import { useEffect, useState } from 'react';
import { useOfflineStore, useOwnOfflineOrders } from '@/domain/checkout/offlineStore';
import { useOwnDeliveries } from '@/domain/procurement/useDeliveries';
import { countPendingLocalDineInSync } from '@/domain/tables/dineIn/dineInBackgroundSync';
import { useDineInStore } from '@/domain/tables/dineIn/dineInStore';
import { network } from '@/platform/network';
import { isNetStateOnline } from '@/server/offline/network';
import { getPendingMutationCount } from '@/server/offline/offlineMutationQueue';
import { useQueueValue } from '@/server/offline/useQueueValue';
import { useRefusedChanges } from './refusals';

/** Everything on this device that the server doesn't have yet, and whether it can go there now. */
export function usePendingSyncSummary() {
  const online = useIsOnline();
  const apiQueueCount = useQueueValue(getPendingMutationCount, 0);
  const isSyncing = useOfflineStore((store) => store.isSyncing);
  const recoveryPhase = useOfflineStore((store) => store.recoveryPhase);
  const offlineOrders = useOwnOfflineOrders();
  const dineInLocalCount = useDineInStore(countPendingLocalDineInSync);
  // Those at tables are among the tables already.
  const refusedRequestCount = useRefusedChanges().filter(({ kind }) => kind !== 'table').length;
  const deliveryCount = useOwnDeliveries().filter(({ refused }) => refused === null).length;

  const failedOrderCount = offlineOrders.filter(({ status }) => status === 'failed').length;
  const pendingOrderCount = offlineOrders.filter(({ status }) => status === 'pending').length;
  const totalCount =
    pendingOrderCount +
    failedOrderCount +
    apiQueueCount +
    dineInLocalCount +
    deliveryCount +
    refusedRequestCount;
  return {
    online,
    isSyncing,
    recoveryPhase,
    pendingOrderCount,
    failedOrderCount,
    apiQueueCount,
    dineInLocalCount,
    refusedRequestCount,
    totalCount,
    hasFailed: failedOrderCount + refusedRequestCount > 0,
    hasPending: totalCount > 0,
  };
}

export type PendingSyncSummary = ReturnType<typeof usePendingSyncSummary>;

function useIsOnline(): boolean {
  const [isOnline, setIsOnline] = useState(true);
  useEffect(() => network.subscribe((state) => setIsOnline(isNetStateOnline(state))), []);
  return isOnline;
}

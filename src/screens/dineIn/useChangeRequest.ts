import { useQuery } from '@tanstack/react-query';
import { useEffect, useEffectEvent } from 'react';
import { putCachedOrder } from '@/domain/orders/cachedOrders';
import { pendingCustomerOrderRequest } from '@/domain/orders/rules/changeRequests';
import { ordersTabQuery } from '@/domain/orders/useOrderLists';
import { entityId, isServerId } from '@/utils/ids';
import { answerCustomerRequest, readTableOrder } from './changeRequests';

/** A guest's request for a change: read when the sheet opens, and kept up to date by live events. */
export function useChangeRequest(tableId: string, orderId: string | null) {
  const read = async () => {
    const order = await readTableOrder(tableId);
    if (order) putCachedOrder(order);
  };
  const readAtFirst = useEffectEvent(read);
  useEffect(() => {
    if (isServerId(orderId)) void readAtFirst();
  }, [orderId]);

  const { data: order } = useQuery({
    ...ordersTabQuery(24),
    // The billing screen behind the sheet refreshes this query already.
    refetchInterval: false,
    select: ({ allOrders }) => allOrders.find((one) => entityId(one) === orderId),
  });
  const request = pendingCustomerOrderRequest(order);
  return {
    request,
    async answer(action: 'accept' | 'reject') {
      if (!orderId || !request) return;
      const isDone = await answerCustomerRequest({ tableId, orderId, request }, action);
      // Another device may have answered the request already: show the order as it is now.
      if (!isDone) await read();
    },
  };
}

import { useEffect, useState } from 'react';
import { pendingCustomerOrderRequest } from '@/domain/orders/rules/changeRequests';
import type { CustomerOrderRequest } from '@/domain/orders/types';
import { isServerId } from '@/utils/ids';
import { answerCustomerRequest, readTableOrder } from './changeRequests';

/** What the guest asks to change, read with the order when the sheet opens. */
export function useChangeRequest(tableId: string, orderId: string | null) {
  const [found, setFound] = useState<{ orderId: string; request: CustomerOrderRequest | null } | null>(null);
  useEffect(() => {
    if (!isServerId(orderId)) return;
    let isWanted = true;
    void readTableOrder(tableId).then((order) => {
      if (isWanted && order) setFound({ orderId, request: pendingCustomerOrderRequest(order) });
    });
    return () => {
      isWanted = false;
    };
  }, [tableId, orderId]);

  const request = found?.orderId === orderId ? found?.request : null;
  return {
    request: request ?? null,
    async answer(action: 'accept' | 'reject') {
      if (!orderId || !request?.requestId) return;
      const isDone = await answerCustomerRequest({ tableId, orderId, requestId: request.requestId }, action);
      if (isDone) setFound(null);
    },
  };
}

import { useEffect, useEffectEvent, useState } from 'react';
import { pendingCustomerOrderRequest } from '@/domain/orders/rules/changeRequests';
import type { CustomerOrderRequest } from '@/domain/orders/types';
import { isServerId } from '@/utils/ids';
import { answerCustomerRequest, readTableOrder } from './changeRequests';

/** What the guest asks to change, read with the order when the sheet opens. */
export function useChangeRequest(tableId: string, orderId: string | null) {
  const [found, setFound] = useState<{ orderId: string; request: CustomerOrderRequest | null } | null>(null);
  const read = async (id: string, isWanted = () => true) => {
    const order = await readTableOrder(tableId);
    if (order && isWanted()) setFound({ orderId: id, request: pendingCustomerOrderRequest(order) });
  };
  const readAtFirst = useEffectEvent(read);
  useEffect(() => {
    if (!isServerId(orderId)) return;
    let isWanted = true;
    void readAtFirst(orderId, () => isWanted);
    return () => {
      isWanted = false;
    };
  }, [orderId]);

  const request = found?.orderId === orderId ? found?.request : null;
  return {
    request: request ?? null,
    async answer(action: 'accept' | 'reject') {
      if (!orderId || !request?.requestId) return;
      const isDone = await answerCustomerRequest({ tableId, orderId, requestId: request.requestId }, action);
      if (isDone) setFound(null);
      // Somebody else may have answered it a moment ago.
      else await read(orderId);
    },
  };
}

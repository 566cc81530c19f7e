import { useEffect, useRef } from 'react';
import { isCustomerQrPendingAccept } from '@/domain/orders/rules/acceptance';
import type { PosOrder } from '@/domain/orders/types';
import { refetchLists } from '@/server/cache/refetchLists';
import { entityId } from '@/utils/ids';
import { autoAcceptAllPendingGuestQrOrders } from './guestQrAcceptance';
import { shouldAutoAcceptGuestQrOnArrival } from './qrSettings';

/**
 * Where the restaurant accepts guests' orders by itself, a screen that shows them does it too. Each is tried once while the
 * screen is there: one that the server refuses stays with staff.
 */
export function useAutoAcceptance(orders: readonly PosOrder[]): void {
  const tried = useRef(new Set<string>());
  useEffect(() => {
    if (!shouldAutoAcceptGuestQrOnArrival()) return;
    // Each addition to an order gives it a new version.
    const keyOf = (order: PosOrder) => `${entityId(order)}:${order.version ?? ''}`;
    const waiting = orders.filter(
      (order) => isCustomerQrPendingAccept(order) && !tried.current.has(keyOf(order)),
    );
    if (waiting.length === 0) return;
    for (const order of waiting) tried.current.add(keyOf(order));
    void autoAcceptAllPendingGuestQrOrders(waiting).then(() => {
      refetchLists('tables', 'orders');
    });
  }, [orders]);
}

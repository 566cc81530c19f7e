import { isPaidAndWaiting } from '@/domain/orders/rules/acceptance';
import { isClosedHere, orderRef, releaseOrder } from './dineIn/dineInRows';
import { useDineInStore } from './dineIn/dineInStore';
import type { DineInState } from './dineIn/dineInTypes';
import type { TableRow } from './types';

/** The order was closed on this device: its table shows free of it, whatever the server's lists say for a while. */
export function recordTableOrderReleased(orderId: string): void {
  if (orderId) useDineInStore.setState((state) => releaseOrder(state, orderId, Date.now()));
}

/** The tables as this device knows them: without the orders that it has closed. */
export function applyTableOccupancyDisplayMerge(
  rows: unknown,
  state: Pick<DineInState, 'writes' | 'releasedOrders'> = useDineInStore.getState(),
): TableRow[] {
  if (!Array.isArray(rows)) return [];
  const nowMs = Date.now();
  const closedId = (order: TableRow['currentOrder']): string | null => {
    const ref = typeof order === 'string' ? { id: order } : orderRef(order ?? {});
    return ref.id && isClosedHere(state, ref, nowMs) ? ref.id : null;
  };
  return rows.map((row: TableRow) => {
    const { currentOrder, pendingCustomerQrOrder } = row;
    const [current, pending] = [closedId(currentOrder), closedId(pendingCustomerQrOrder)];
    if (!current && !pending) return row;
    const closedCount = current && pending && current !== pending ? 2 : 1;
    const activeOrderCount = Math.max(0, (Number(row.activeOrderCount) || 0) - closedCount);
    const isFree = activeOrderCount === 0 && !isPaidAndWaiting(pendingCustomerQrOrder);
    return {
      ...row,
      activeOrderCount,
      currentOrder: current ? null : currentOrder,
      pendingCustomerQrOrder: pending || isFree ? null : pendingCustomerQrOrder,
    };
  });
}

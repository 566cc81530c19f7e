import { useQuery } from '@tanstack/react-query';
import { useBusinessDay } from '@/domain/businessDay/useBusinessDay';
import { orderAPI } from '@/domain/orders/api';
import { readOrderList } from '@/domain/orders/replies';
import type { PosOrder } from '@/domain/orders/types';
import { keptByEvents, useOrders } from '@/domain/orders/useOrderLists';
import { entityId } from '@/utils/ids';
import { shareById } from '@/utils/shareById';
import type { OrderLists } from './tableRows';

const NONE: PosOrder[] = [];

/** The orders that the tiles tell more about than the tables list does; asked for while `enabled`. */
export function useOrdersAtTables(enabled: boolean): OrderLists {
  const { businessDayId, businessDate, isReady } = useBusinessDay();
  const { data: orders = NONE } = useOrders({}, { enabled });
  const { data: guestOrders = null } = useQuery({
    ...keptByEvents,
    queryKey: ['orders', 'guest-qr', businessDayId, businessDate],
    queryFn: async () => {
      const day = {
        ...(businessDayId && { businessDayId: String(businessDayId) }),
        ...(businessDate && { businessDate: String(businessDate) }),
      };
      const { data } = await orderAPI.getOrders({
        source: 'qr',
        // Without the ended orders: there are hundreds of them in an evening, and the tiles don't show them.
        status: 'pending,assigned,confirmed,preparing,ready,served',
        limit: 200,
        includeTotal: '0',
        ...(isReady ? day : { scope: 'all' }),
      });
      return readOrderList(data);
    },
    enabled,
    structuralSharing: shareById,
  });
  return { orders: mergeOrderLists(orders, guestOrders ?? NONE), guestOrders };
}

/** One list of both. Of an order that both have, the guests' list knows more. */
function mergeOrderLists(orders: readonly PosOrder[], guestOrders: readonly PosOrder[]): PosOrder[] {
  const merged = new Map<string, PosOrder>();
  for (const order of [...orders, ...guestOrders]) {
    const id = entityId(order);
    const known = merged.get(id);
    if (id) merged.set(id, known ? { ...known, ...order } : order);
  }
  return [...merged.values()];
}

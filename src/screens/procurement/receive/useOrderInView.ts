import { useState } from 'react';
import type { PurchaseOrder } from '@/domain/procurement/types';
import { useDeliveryOf } from '@/domain/procurement/useDeliveries';

export type OrderInView = ReturnType<typeof useOrderInView>;

/**
 * The order whose goods are received. `goodsIn` is an earlier delivery of which only the bill is missing. Both stay as they
 * are once the user saves: the order, read anew, counts the goods that are still on the screen.
 */
export function useOrderInView(newest: PurchaseOrder) {
  const delivery = useDeliveryOf(newest._id);
  const now = { order: newest, goodsIn: delivery?.goodsInAt == null ? undefined : delivery };
  const [saved, setSaved] = useState<typeof now>();
  const shown = saved ?? now;
  return {
    ...shown,
    delivery,
    isSaved: saved !== undefined,
    /** False after a save that has failed. */
    setSaved: (isSaved: boolean) => setSaved(isSaved ? shown : undefined),
  };
}

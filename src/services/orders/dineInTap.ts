import { useDineInStore } from '@/stores/dineInStore';
import { rowOf } from '@/utils/orders/dineInRows';
import { noteRestaurant } from './dineInStorage';

/**
 * Notes that the user has asked for a table. The result tells whether the answer is still what he wants: one that comes
 * late must not take him away from where he has gone on working, nor replace the order that he has begun meanwhile.
 */
export function beginTap(tableId: string): () => boolean {
  useDineInStore.setState(({ taps }) => ({ taps: taps + 1 }));
  const { taps } = useDineInStore.getState();
  const isSameRestaurant = noteRestaurant();
  const shownOrderId = () => rowOf(useDineInStore.getState(), tableId).orderId;
  const before = shownOrderId();
  return () => {
    // The server's id takes the place of a local one by itself.
    const isOrderSame = shownOrderId() === before || before?.startsWith('local:') === true;
    return useDineInStore.getState().taps === taps && isSameRestaurant() && isOrderSame;
  };
}

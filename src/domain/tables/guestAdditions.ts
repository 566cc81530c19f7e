import { cartLinesFromOrderPayload, mergeDineInCartLines } from '@/domain/orders/rules/cartLines';
import type { PosOrder, PosOrderItem } from '@/domain/orders/types';

/** "2 × Masala Chai, 1 × Soup" */
export const countedDishes = (items: PosOrderItem[] | undefined): string =>
  mergeDineInCartLines(cartLinesFromOrderPayload({ items }))
    .map(({ quantity, menuItem }) => `${quantity} × ${menuItem.name}`)
    .join(', ');

/** What guests want to add to a running order and nobody has accepted yet; '' for nothing. */
export const addedByGuests = ({ qrOrderSegments = [] }: Pick<PosOrder, 'qrOrderSegments'>): string =>
  countedDishes(
    qrOrderSegments.filter(({ pendingAccept }) => pendingAccept).flatMap(({ items }) => items ?? []),
  );

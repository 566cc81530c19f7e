import type { PosOrder } from '@/domain/orders/types';
import type { PaperDetail } from '@/paper/types';
import { textOf } from '@/utils/serverValues';

type Destination = Pick<
  PosOrder,
  | 'preOrderFulfillmentType'
  | 'deliveryAddress'
  | 'deliveryLandmark'
  | 'deliveryPincode'
  | 'guestCount'
  | 'vehicleNumber'
>;

/**
 * The detail that belongs to each type of pre-order. What was typed before staff chose another type is still in the order,
 * and isn't printed.
 */
const ASKED: Record<string, string> = {
  pickup: 'Vehicle',
  walk_in_advance: 'Vehicle',
  dine_in_reservation: 'Guests',
  delivery: 'Deliver to',
  phone_order: 'Deliver to',
};

/** Where an order goes to, for how many, and to which car. */
export function destinationOf(order: Destination): PaperDetail[] {
  const address = [order.deliveryAddress, order.deliveryLandmark, order.deliveryPincode].map(textOf);
  const asked = ASKED[order.preOrderFulfillmentType ?? ''];
  return [
    { title: 'Deliver to', text: address.filter(Boolean).join(', ') },
    { title: 'Guests', text: order.guestCount ? String(order.guestCount) : '' },
    { title: 'Vehicle', text: textOf(order.vehicleNumber) },
  ].filter(({ title, text }) => text && (!asked || title === asked));
}

import { newId } from '../core/store';
import { isoTime } from '../core/time';
import type { World } from '../core/world';
import type { Order, OrderMessage } from './types';

/** Messages are no part of the order record, so the time of its last change stays. */
export function addMessage(
  world: World,
  order: Order,
  sender: OrderMessage['sender'],
  text: string,
): OrderMessage {
  const message = { _id: newId(), sender, message: text, createdAt: isoTime(world.now()) };
  order.messages = [...order.messages, message];
  world.events.toRestaurant(order.restaurantId, 'orderMessage', { orderId: order._id, message });
  return message;
}

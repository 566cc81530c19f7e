import type { PersonRef, User } from '../accounts/types';
import { localDate } from '../core/time';
import type { World } from '../core/world';
import type { Order, OrderStatus } from '../orders/types';

/** Keeps who brought an order to its new status; without a person it was a guest or the server. */
export function noteStatusChange(
  world: World,
  before: Pick<Order, 'status'>,
  { restaurantId, _id: orderId, status }: Order,
  by: PersonRef | null,
): void {
  if (!by || status === before.status) return;
  world.statusChanges.insert({ restaurantId, userId: by._id, orderId, status });
}

/** How many orders an account has worked on today. A kitchen takes an order over when it begins to cook it. */
export function workToday(world: World, { _id, restaurantId }: User) {
  const today = localDate(world.now());
  const changes = world.statusChanges
    .all(restaurantId)
    .filter(({ userId, createdAt }) => userId === _id && localDate(createdAt) === today);
  const countOrders = (statuses?: OrderStatus[]) =>
    new Set(changes.filter(({ status }) => !statuses || statuses.includes(status)).map((one) => one.orderId))
      .size;
  return {
    orders: countOrders(),
    accepted: countOrders(['confirmed', 'preparing']),
    prepared: countOrders(['ready', 'served', 'completed']),
  };
}

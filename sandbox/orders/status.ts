import { personRef } from '../accounts/people';
import { isCook } from '../accounts/rights';
import type { User } from '../accounts/types';
import type { Call } from '../core/route';
import type { World } from '../core/world';
import { changeOrder } from './changes';
import { stationsWithCook } from './kitchen';
import { orderView } from './record';
import { awaitsAcceptance, kitchenLines, linesBeyond, waitsForStaff } from './rules';
import { accept, advance, cancel, cook, refuse } from './transitions';
import type { Order, OrderStatus } from './types';

export interface StatusRequest {
  status: OrderStatus;
  /** Also accepts the lines that a guest wants to add. */
  withAddOn?: boolean;
  /** The guest is told this reason. With a reason only what waits for staff is refused, and a running order goes on. */
  reason?: string;
}

/**
 * Brings an order to a status. When a cook asks, this concerns only the lines of his station. An order that waits for staff
 * is accepted by each of these steps except "pending".
 */
export function requestStatus(world: World, order: Order, request: StatusRequest, user: User) {
  const by = personRef(user);
  const { status, withAddOn, reason } = request;
  if (status === 'cancelled') {
    return orderView(changeOrder(world, order, reason ? refuse(order, reason) : cancel(order), { by }));
  }
  const { settings } = world.restaurants.get(order.restaurantId, order.restaurantId);
  const before = kitchenLines(order);
  const isAddOn = !awaitsAcceptance(order);
  const taken = status === 'pending' ? order : accept(order, settings, { withAddOn });
  if (isCook(user) && (status === 'preparing' || status === 'ready')) {
    const station = user.kitchenStation;
    const next = cook(taken, status, station, stationsWithCook(world, order.restaurantId));
    changeOrder(world, order, next, { by, newLines: 'guest', station });
  } else {
    changeOrder(world, order, advance(taken, status), { by, newLines: 'guest' });
  }
  const accepted = linesBeyond(kitchenLines(order), before);
  if (accepted.length === 0) return orderView(order);
  return {
    ...orderView(order),
    guestQrKotLines: kitchenLines(order),
    guestQrAddOnKotLines: isAddOn ? accepted : [],
  };
}

/**
 * Some devices use one fixed key for each order. When the same order waits for staff again, their request is a new one, and
 * must not get the earlier reply.
 */
export function answerStillCounts({ world, restaurant, params }: Call): boolean {
  const order = world.orders.find(restaurant._id, params.id);
  return !order || !waitsForStaff(order);
}

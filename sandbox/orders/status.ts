import type { PersonRef } from '../accounts/types';
import type { Call } from '../core/route';
import type { World } from '../core/world';
import { changeOrder } from './changes';
import { orderView } from './record';
import { awaitsAcceptance, kitchenLines, linesBeyond, waitsForStaff } from './rules';
import { accept, advance, cancel, refuse } from './transitions';
import type { Order, OrderStatus } from './types';

export interface StatusRequest {
  status: OrderStatus;
  /** Accepts the lines, too, that a guest wants to add. */
  withAddOn?: boolean;
  /** Told to the guest. With a reason only what waits for staff is refused, not a running order. */
  reason?: string;
}

/** Brings an order to a status. Whatever goes on with an order that waits for staff accepts it; "pending" doesn't. */
export function requestStatus(world: World, order: Order, request: StatusRequest, by: PersonRef) {
  const { status, withAddOn, reason } = request;
  if (status === 'cancelled') {
    return orderView(changeOrder(world, order, reason ? refuse(order, reason) : cancel(order), { by }));
  }
  const { settings } = world.restaurants.get(order.restaurantId, order.restaurantId);
  const before = kitchenLines(order);
  const isAddOn = !awaitsAcceptance(order);
  const taken = status === 'pending' ? order : accept(order, settings, { withAddOn });
  const next = advance(taken, status);
  changeOrder(world, order, next, { by, newLines: 'guest' });
  const accepted = linesBeyond(kitchenLines(order), before);
  if (accepted.length === 0) return orderView(order);
  return {
    ...orderView(order),
    guestQrKotLines: kitchenLines(order),
    guestQrAddOnKotLines: isAddOn ? accepted : [],
  };
}

/**
 * Some keys are fixed for each order and come again when the same order waits anew: then the request is meant anew.
 */
export function answerStillCounts({ world, restaurant, params }: Call): boolean {
  const order = world.orders.find(restaurant._id, params.id);
  return !order || !waitsForStaff(order);
}

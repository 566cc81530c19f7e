import { Type } from '@sinclair/typebox';
import { type RouteDefinition, route } from '../core/route';
import { FilledText, OneOf } from '../core/schemas';
import { dayMs } from '../core/time';
import type { World } from '../core/world';
import type { HeldCart, Hold } from './types';

/** The carts of the devices: only what the server itself reads has a type here. */
const Cart = Type.Object(
  {
    id: FilledText,
    items: Type.Array(Type.Unknown(), { maxItems: 1000 }),
    updatedAt: Type.Number({ minimum: 0 }),
    status: Type.Optional(OneOf('active', 'discarded')),
  },
  { additionalProperties: true },
);

/** The hold with the device's id. Records live a day after their last change, deleted ones a day after that. */
function findHold(world: World, restaurantId: string, id: string): Hold | undefined {
  for (const hold of world.holds.all(restaurantId)) {
    if (world.now() - (hold.deletedAtMs ?? hold.cart.updatedAt) > dayMs) world.holds.remove(hold);
  }
  return world.holds.all(restaurantId).find(({ cart }) => cart.id === id);
}

export const holdsRoutes: RouteDefinition[] = [
  route({
    method: 'POST',
    path: '/hold-orders',
    right: 'staff',
    body: Cart,
    handle({ world, restaurant, body }) {
      const cart: HeldCart = { ...body, status: body.status ?? 'active' };
      const known = findHold(world, restaurant._id, cart.id);
      const hold = known ?? world.holds.insert({ restaurantId: restaurant._id, cart, deletedAtMs: null });
      if (hold.deletedAtMs === null && cart.updatedAt >= hold.cart.updatedAt)
        world.holds.patch(hold, { cart });
      return { ...hold.cart, createdAt: Date.parse(hold.createdAt) };
    },
  }),
  route({
    method: 'DELETE',
    path: '/hold-orders/:id',
    right: 'staff',
    handle({ world, restaurant, params }) {
      const id = params.id!;
      const deletedAtMs = world.now();
      const known = findHold(world, restaurant._id, id);
      if (known) world.holds.patch(known, { deletedAtMs });
      // The device's copy of the hold may still be on its way: remember that it was deleted.
      else {
        const cart: HeldCart = { id, status: 'discarded', updatedAt: deletedAtMs };
        world.holds.insert({ restaurantId: restaurant._id, cart, deletedAtMs });
      }
    },
  }),
];

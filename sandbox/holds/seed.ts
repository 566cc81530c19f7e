/*
 * Puts two parked carts into the main restaurant, both active and last changed 20 minutes ago,
 * well within the day that a hold lives. Their items are copies of seeded dishes, so the dishes
 * have to be in the world first.
 */
import { mainRestaurantId, seedId } from '../core/seeding';
import { addDays, isoTime, localDate, localMoment, minuteMs } from '../core/time';
import type { World } from '../core/world';

export function seedHolds(world: World): void {
  const now = world.now();
  const line = (dish: number, quantity: number) => {
    const menuItem = world.dishes.get(mainRestaurantId, seedId('dishes', dish));
    return { ...menuItem, id: menuItem._id, quantity };
  };
  const atMs = now - 20 * minuteMs;
  // The cart's own `id` replaces the empty one, while status and time come last, so a cart can't
  // override them.
  const park = (number: number, cart: Record<string, unknown>) => {
    world.holds.insert({
      _id: seedId('holds', number),
      restaurantId: mainRestaurantId,
      createdAt: isoTime(atMs),
      cart: { id: '', ...cart, status: 'active', updatedAt: atMs },
      deletedAtMs: null,
    });
  };
  park(1, {
    id: '6f1d2a51-0c6e-4a55-9d5e-5b1c7f3a0001',
    name: 'Order 1',
    items: [line(18, 2), line(22, 1)],
    totalAmount: 275.5,
    orderType: 'counter',
  });
  park(2, {
    id: '6f1d2a51-0c6e-4a55-9d5e-5b1c7f3a0002',
    name: 'Kelkar',
    items: [line(16, 4)],
    totalAmount: 840,
    orderType: 'pre-order',
    scheduledAtIso: isoTime(localMoment(addDays(localDate(now), 1), '19:00')),
    preOrderFulfillmentType: 'pickup',
    preOrderSetupComplete: false,
  });
}

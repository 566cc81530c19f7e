import { randomBytes } from 'node:crypto';
import type { World } from '../core/world';
import type { Order } from '../orders/types';
import type { Restaurant } from '../restaurant/types';

const reviewUrl = (world: World, token: string) => `${world.publicSite}/review/${token}`;

/** Makes a new code for the restaurant. Links with the old one no longer work. */
export function renewReviewCode(world: World, restaurant: Restaurant): void {
  world.restaurants.patch(restaurant, { reviewToken: randomBytes(12).toString('base64url') });
}

/** The code that stands on the counter; a restaurant gets its first one when somebody asks. */
export function restaurantReviewCode(world: World, restaurant: Restaurant) {
  if (!restaurant.reviewToken) renewReviewCode(world, restaurant);
  const { _id, name, reviewToken: token } = restaurant;
  return { token, url: reviewUrl(world, token), restaurant: { _id, name } };
}

/** The link on a bill. An order's id can't be guessed, so it serves as the token. */
export const billReviewUrl = (world: World, order: Order): string => reviewUrl(world, order._id);

/** What a guest's link leads to; undefined when it is dead. */
export function followReviewLink(
  world: World,
  token: string,
): { restaurantId: string; order: Order | null } | undefined {
  const order = world.orders.everything().find(({ _id }) => _id === token);
  if (order) return { restaurantId: order.restaurantId, order };
  const restaurant = world.restaurants.everything().find((one) => one.reviewToken === token);
  return token && restaurant ? { restaurantId: restaurant._id, order: null } : undefined;
}

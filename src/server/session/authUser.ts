import { entityId } from '@/utils/ids';
import { isRecord, readText } from '@/utils/serverValues';
import type { AuthRestaurant, AuthUser } from './user';

/** The restaurant's record; null when the server sent none or only its id. */
export function restaurantOf(user: AuthUser | null | undefined): AuthRestaurant | null {
  return isRecord(user?.restaurant) ? user.restaurant : null;
}

/** The id of the user's restaurant, wherever the server put it; null when unknown. */
export function getRestaurantId(user: AuthUser | null | undefined): string | null {
  if (!user) return null;
  const { restaurant_id, restaurantId, restaurant } = user;
  const id = typeof restaurant === 'string' ? restaurant : entityId(restaurant);
  return [restaurant_id, restaurantId, id].map(readText).find((text) => text !== '') ?? null;
}

/** The same, '' when unknown. */
export const restaurantIdOf = (user: AuthUser | null | undefined) => getRestaurantId(user) ?? '';

/** Whether an event tells this user what he has done himself. */
export function isOwnDoing(
  { actorUserId, createdBy }: { actorUserId?: unknown; createdBy?: unknown },
  user: AuthUser | null | undefined,
): boolean {
  const userId = entityId(user).trim();
  return userId !== '' && [actorUserId, createdBy].some((id) => readText(id) === userId);
}

import type { AuthRestaurant } from '@/server/session/user';
import { parseLatLngFromRecord } from '@/utils/coordinates';

/** The key under which the cache keeps the restaurant's record. */
export const RESTAURANT = 'restaurant';

/** The record with its position as it is sent: two texts, both empty without one. */
export function readRestaurant({ location, ...record }: AuthRestaurant): AuthRestaurant {
  const place = parseLatLngFromRecord({ ...record, location });
  return { ...record, latitude: String(place?.lat ?? ''), longitude: String(place?.lng ?? '') };
}

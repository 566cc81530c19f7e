import { invalid } from '../core/errors';
import type { Restaurant } from './types';

type Position = Pick<Restaurant, 'latitude' | 'longitude'>;

/** A position as clients send it: two texts, both empty to clear it. Nothing sent leaves it as it is. */
export function readPosition({
  latitude,
  longitude,
}: {
  latitude?: string;
  longitude?: string;
}): Partial<Position> {
  if (latitude === undefined && longitude === undefined) return {};
  const [north, east] = [latitude?.trim() ?? '', longitude?.trim() ?? ''];
  if (north === '' && east === '') return { latitude: null, longitude: null };
  const isValid =
    north !== '' && east !== '' && Math.abs(Number(north)) <= 90 && Math.abs(Number(east)) <= 180;
  if (!isValid) throw invalid('Latitude and longitude are not a valid position.');
  return { latitude: Number(north), longitude: Number(east) };
}

import { isRecord } from './serverValues';

/** Decimal degrees. */
export interface LatLng {
  lat: number;
  lng: number;
}

const DEFAULT_CENTER: LatLng = { lat: 28.6139, lng: 77.209 };

/** The whole text as one decimal number: "28.6", "-1e2"; not "28,6", "0x10" or "12 km". */
const decimal = /^[+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d+)?$/i;

export function parseCoordInput(text: string): number | null {
  const trimmed = text.trim();
  const value = decimal.test(trimmed) ? Number(trimmed) : Number.NaN;
  return Number.isFinite(value) ? value : null;
}

export const isValidLatLngPair = (lat: number | null, lng: number | null) =>
  lat !== null && lng !== null && Math.abs(lat) <= 90 && Math.abs(lng) <= 180;

function readPoint(latitude: unknown, longitude: unknown): LatLng | null {
  const [lat, lng] = [latitude, longitude].map((value) => {
    if (typeof value === 'number') return Number.isFinite(value) ? value : null;
    return typeof value === 'string' ? parseCoordInput(value) : null;
  });
  return lat != null && lng != null && isValidLatLngPair(lat, lng) ? { lat, lng } : null;
}

/** Reads the server's location object, which gives the longitude first. */
export function parseRestaurantLocation(location: unknown): LatLng | null {
  if (!isRecord(location) || !Array.isArray(location.coordinates)) return null;
  const [longitude, latitude] = location.coordinates;
  return readPoint(latitude, longitude);
}

/** The position of a restaurant or settings record, in whichever of its three forms the server sent it. */
export function parseLatLngFromRecord(record: unknown): LatLng | null {
  if (!isRecord(record)) return null;
  return (
    parseRestaurantLocation(record.location) ??
    readPoint(record.latitude ?? record.lat, record.longitude ?? record.lng)
  );
}

export const formatCoord = (value: number, decimals = 6) => value.toFixed(decimals);

/**
 * Two typed texts as the fields that are sent: both empty clear the stored position, null means that they are no
 * position.
 */
export function coordsToPayload(
  latitudeText: string,
  longitudeText: string,
): { latitude: string; longitude: string } | null {
  if (!latitudeText.trim() && !longitudeText.trim()) return { latitude: '', longitude: '' };
  const lat = parseCoordInput(latitudeText);
  const lng = parseCoordInput(longitudeText);
  return isValidLatLngPair(lat, lng) ? { latitude: String(lat), longitude: String(lng) } : null;
}

export const googleMapsSearchUrl = (latitude: number, longitude: number) =>
  `https://www.google.com/maps/search/?api=1&query=${encodeURIComponent(`${latitude},${longitude}`)}`;

export const defaultMapCenter = (point: LatLng | null | undefined): LatLng => point ?? DEFAULT_CENTER;

import type { AuthRestaurant } from '@/server/session/user';
import { coordsToPayload, formatCoord, parseLatLngFromRecord } from '@/utils/coordinates';
import { textOf } from '@/utils/serverValues';

interface RestaurantForm {
  name: string;
  ownerName: string;
  businessAddress: string;
  latitude: string;
  longitude: string;
  address: string;
  phone: string;
  email: string;
  upiId: string;
  googleReviewLink: string;
  defaultPrepTime: string;
  gstNumber: string;
  fssaiNumber: string;
}

/** In minutes. */
const PREP_TIME = 15;
const prepTimeOf = (value: unknown): number => Number(value) || PREP_TIME;

/** Two empty texts if the record has no position. */
export function positionTexts(record: unknown): Pick<RestaurantForm, 'latitude' | 'longitude'> {
  const place = parseLatLngFromRecord(record);
  return place
    ? { latitude: formatCoord(place.lat), longitude: formatCoord(place.lng) }
    : { latitude: '', longitude: '' };
}

export const restaurantFormOf = (record: AuthRestaurant): RestaurantForm => ({
  name: textOf(record.name),
  ownerName: textOf(record.ownerName),
  businessAddress: textOf(record.businessAddress) || textOf(record.address),
  ...positionTexts(record),
  address: textOf(record.address),
  phone: textOf(record.phone),
  email: textOf(record.email),
  upiId: textOf(record.upiId),
  googleReviewLink: textOf(record.googleReviewLink),
  defaultPrepTime: String(prepTimeOf(record.defaultPrepTime)),
  gstNumber: textOf(record.gstNumber),
  fssaiNumber: textOf(record.fssaiNumber),
});

/** The members that the record lacks, so that the form shows the usual value (see `useForm`). */
export const assumedOf = (record: AuthRestaurant) =>
  (['businessAddress', 'defaultPrepTime'] as const).filter((name) => !record[name]);

export const normalizeGstInput = (text: string): string => text.replace(/\s/g, '').toUpperCase().slice(0, 15);

/** An empty text is valid too. The check digit at the end isn't verified. */
export function isValidGstNumber(text: string): boolean {
  const number = normalizeGstInput(text);
  return !number || /^\d{2}[A-Z]{5}\d{4}[A-Z][1-9A-Z]Z[\dA-Z]$/.test(number);
}

/** Returns the title and text of an alert. */
export function faultOfRestaurant({
  gstNumber,
  latitude,
  longitude,
}: RestaurantForm): [string, string] | null {
  if (!isValidGstNumber(gstNumber)) {
    return ['GST number', 'Enter a valid 15-character GSTIN (e.g. 27ABCDE1234F1Z5).'];
  }
  if (coordsToPayload(latitude, longitude)) return null;
  const rule = 'Enter valid latitude (-90 to 90) and longitude (-180 to 180), or leave both empty.';
  return ['Location', rule];
}

/** The changes in the server's format. Latitude and longitude are always sent together. */
export function restaurantChange(
  form: RestaurantForm,
  changed: Partial<RestaurantForm>,
): Partial<AuthRestaurant> {
  const { latitude, longitude, defaultPrepTime, ...texts } = changed;
  const isMoved = latitude !== undefined || longitude !== undefined;
  return {
    ...Object.fromEntries(Object.entries(texts).map(([name, text]) => [name, text.trim()])),
    ...(defaultPrepTime !== undefined && { defaultPrepTime: prepTimeOf(defaultPrepTime) }),
    ...(isMoved && coordsToPayload(form.latitude, form.longitude)),
  };
}

/*
 * Turns a user record of the server into the app's own shape and reads the restaurant's name and
 * logo back out of it. The key lists name the places where a picture may be, in order of
 * preference. Both exported functions search them through `pick` and `absoluteUrl`, so a raw
 * record and a normalized one lead to the same logo.
 */
import { resolveRemoteMediaUri } from '@/server/http/mediaUrl';
import { pickFirstMediaUrl } from '@/utils/mediaUrl';
import { isRecord, readText, type UnknownRecord } from '@/utils/serverValues';
import { restaurantOf } from './authUser';
import type { AuthRestaurant, AuthUser } from './user';

const PICTURE_KEYS = [
  'profilePicture',
  'profile_picture',
  'profileImage',
  'profile_image',
  'avatar',
  'avatarUrl',
  'avatar_url',
  'photo',
  'picture',
  'imageUrl',
  'image_url',
];
const USER_LOGO_KEYS = ['restaurantLogo', 'restaurant_logo', 'tenantLogo', 'tenant_logo'];
const RESTAURANT_LOGO_KEYS = [
  'logo',
  'logoUrl',
  'logo_url',
  'imageUrl',
  'image_url',
  'brandLogo',
  'brand_logo',
  'image',
  'photo',
];

const pick = (record: UnknownRecord, keys: string[]) => keys.map((key) => record[key]);

function absoluteUrl(...candidates: unknown[]): string | null {
  const url = pickFirstMediaUrl(...candidates);
  // An address that can't be resolved is kept as it came.
  return url && (resolveRemoteMediaUri(url) ?? url);
}

/** The one shape in which the app keeps a user record of the server: pictures absolute, the staff role under one key. */
export function normalizeAuthUser(record: UnknownRecord): AuthUser {
  // The copy leaves the server's record unchanged and keeps its other keys.
  const user: AuthUser = { ...record, restaurant: normalizeRestaurant(record) };
  const profilePicture = absoluteUrl(...pick(record, PICTURE_KEYS));
  // A blank text counts as missing, hence `||`: ' ' and ' COOK ' give 'COOK'.
  const staffRole = readText(record.staffRole) || readText(record.staff_role);
  if (profilePicture) user.profilePicture = profilePicture;
  if (staffRole) user.staffRole = staffRole;
  return user;
}

function normalizeRestaurant(record: UnknownRecord): AuthUser['restaurant'] {
  const { restaurant } = record;
  const userLogos = pick(record, USER_LOGO_KEYS);
  if (isRecord(restaurant)) {
    // The user's logos come last, as a fallback for a restaurant without one.
    const logo = absoluteUrl(...pick(restaurant, RESTAURANT_LOGO_KEYS), ...userLogos);
    return (logo ? { ...restaurant, logo } : { ...restaurant }) as AuthRestaurant;
  }
  const id = readText(restaurant);
  // With 'l.png' on the user, ' r1 ' becomes a record with `_id` 'r1'. Without an id or a logo the
  // value stays as it was.
  const logo = id && absoluteUrl(...userLogos);
  return logo ? { _id: id, logo } : (restaurant as AuthUser['restaurant']);
}

/** The restaurant's name ('' when unknown) and logo for a header. */
export function restaurantDisplayFromUser(user: AuthUser | null | undefined): {
  name: string;
  logoUri: string | null;
} {
  const restaurant = restaurantOf(user);
  return {
    name: readText(restaurant?.name),
    logoUri: absoluteUrl(
      ...pick(restaurant ?? {}, RESTAURANT_LOGO_KEYS),
      ...pick(user ?? {}, USER_LOGO_KEYS),
    ),
  };
}

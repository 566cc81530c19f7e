import { getApiBaseURL, isMultitenantModeEnabled } from '@/server/http/baseUrl';
import { entityId } from '@/utils/ids';
import { restaurantIdOf } from './authUser';
import { getCachedUser } from './cachedUser';
import { cookStation, type KitchenStation } from './cookStation';
import { isKitchenStaffUser } from './roles';

/**
 * Whose data it is. Everything that waits on the device for the server, or is kept for one restaurant, carries the stamp
 * of the account that made it and is used only while that account is signed in.
 */
export interface AccountStamp {
  userId: string;
  /** '' when the server had not told the restaurant yet. */
  restaurantId: string;
  apiBase: string;
  /** Where a cook works; nobody else has one. */
  station?: KitchenStation;
}

/** The signed-in account; null while it isn't known. It is known before the session's LOGIN event is sent. */
export function currentAccountStamp(): AccountStamp | null {
  const user = getCachedUser();
  const userId = entityId(user);
  if (!userId) return null;
  const account = { userId, restaurantId: restaurantIdOf(user), apiBase: getApiBaseURL() };
  return isKitchenStaffUser(user) ? { ...account, station: cookStation(user) } : account;
}

/**
 * Where all restaurants share one server, an update of the app may bring another address for it. What waits here still
 * belongs to the same restaurant, so only the ids are compared.
 */
const isSameServer = (a: RestaurantStamp, b: RestaurantStamp): boolean =>
  !isMultitenantModeEnabled() || a.apiBase === b.apiBase;

/** For what one user made: writes that wait for the network. */
export function isSameAccount(
  a: AccountStamp | null | undefined,
  b: AccountStamp | null | undefined,
): boolean {
  return !!a && !!b && a.userId === b.userId && isSameServer(a, b) && isCompatible(a, b);
}

/** The account without its user. */
export type RestaurantStamp = Omit<AccountStamp, 'userId' | 'station'>;

/** For what the whole restaurant shares: menus, carts, the business day. */
export function isSameRestaurant(
  a: RestaurantStamp | null | undefined,
  b: RestaurantStamp | null | undefined,
): boolean {
  return !!a?.restaurantId && a.restaurantId === b?.restaurantId && isSameServer(a, b);
}

/** A user belongs to one restaurant: a stamp made before the restaurant was known is still that user's. */
function isCompatible(a: AccountStamp, b: AccountStamp): boolean {
  return !a.restaurantId || !b.restaurantId || a.restaurantId === b.restaurantId;
}

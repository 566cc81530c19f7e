import { getApiBaseURL } from '@/server/http/baseUrl';
import { entityId } from '@/utils/ids';
import { isSameRestaurant, type RestaurantStamp } from './accountStamp';
import { notify } from './authEvents';
import { useAuthStore } from './authStore';
import { restaurantIdOf } from './authUser';

/*
 * Nobody may find in the app what somebody else has left there. So whatever is held in memory says at its definition how
 * long it lives. What the device keeps carries a stamp instead (`accountStamp.ts`), and the server's answers go while a
 * session ends (`sessionEnd.ts`).
 */

/** "session": until the user has left. "restaurant": until somebody of another one signs in. */
type Lifetime = 'session' | 'restaurant';

const forgets: Record<Lifetime, (() => unknown)[]> = { session: [], restaurant: [] };

export function forgetAfter(lifetime: Lifetime, forget: () => unknown): void {
  forgets[lifetime].push(forget);
}

/** One that fails keeps neither the others nor the screens from following. */
function end(lifetime: Lifetime): void {
  for (const forget of forgets[lifetime]) notify(forget);
}

let lastRestaurant: RestaurantStamp | null = null;

// Not in an effect: a screen would show the former user's things for a moment.
useAuthStore.subscribe(({ isAuthenticated, user }, before) => {
  const isSignedOut = before.isAuthenticated && !isAuthenticated;
  const isReplaced = before.user !== null && entityId(before.user) !== entityId(user);
  if (isSignedOut || isReplaced) end('session');

  const restaurant = { restaurantId: restaurantIdOf(user), apiBase: getApiBaseURL() };
  if (!restaurant.restaurantId || isSameRestaurant(lastRestaurant, restaurant)) return;
  if (lastRestaurant) end('restaurant');
  lastRestaurant = restaurant;
});

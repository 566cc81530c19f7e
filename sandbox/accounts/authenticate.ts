import { ApiError } from '../core/errors';
import type { World } from '../core/world';
import type { Restaurant } from '../restaurant/types';
import type { Session } from './sessions';
import type { User } from './types';

export interface Identity {
  user: User;
  restaurant: Restaurant;
  session: Session;
}

/** Who an access token stands for, with the account as it is now; a 401 when it stands for nobody. */
export function authenticate(world: World, accessToken: string | undefined): Identity {
  const session = world.sessions.ofAccessToken(accessToken);
  const user = world.users.find(session.restaurantId, session.userId);
  const restaurant = world.restaurants.find(session.restaurantId, session.restaurantId);
  if (!user?.isActive || !restaurant) {
    world.sessions.end(session);
    throw new ApiError(401, 'SESSION_INVALIDATED', 'You were signed out. Please sign in again.');
  }
  return { user, restaurant, session };
}

export const bearerToken = (authorization: string | undefined): string | undefined =>
  /^Bearer\s+(\S+)\s*$/i.exec(authorization ?? '')?.[1];

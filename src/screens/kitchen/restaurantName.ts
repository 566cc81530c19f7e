/*
 * Gives the restaurant's name to show for a user, with a fixed one if it is missing or empty.
 */
import { restaurantOf } from '@/server/session/authUser';
import type { AuthUser } from '@/server/session/user';

export const restaurantNameOf = (user: AuthUser | null): string => restaurantOf(user)?.name || 'Tavolex';

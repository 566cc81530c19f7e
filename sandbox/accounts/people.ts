import { ApiError } from '../core/errors';
import type { World } from '../core/world';
import { restaurantView } from '../restaurant/view';
import type { PersonRef, User } from './types';

/** Numbers are the same when their last 10 digits are. */
export const phoneDigits = (phone: string | undefined): string => (phone ?? '').replace(/\D/g, '').slice(-10);

export const personRef = ({ _id, name }: User): PersonRef => ({ _id, name });

const normalEmail = (email: string) => email.trim().toLowerCase();

/** Accounts are unique over all restaurants: signing in names no restaurant. */
export const findByEmail = (world: World, email: string): User | undefined =>
  world.users
    .everything()
    .find((user) => user.email !== '' && normalEmail(user.email) === normalEmail(email));

export function findByPhone(world: World, phone: string): User | undefined {
  const digits = phoneDigits(phone);
  return digits.length === 10
    ? world.users.everything().find((user) => phoneDigits(user.phone) === digits)
    : undefined;
}

/** Refuses an e-mail address or number that another account signs in with. */
export function refuseTaken(world: World, { email = '', phone = '' }, own?: User): void {
  const byEmail = findByEmail(world, email);
  if (byEmail && byEmail !== own) {
    throw new ApiError(409, 'DUPLICATE', 'This e-mail address already has an account.');
  }
  const byPhone = findByPhone(world, phone);
  if (byPhone && byPhone !== own) {
    throw new ApiError(409, 'DUPLICATE', 'This mobile number already has an account.');
  }
}

/** The account as clients see it, with its restaurant. */
export function userView(world: World, user: User) {
  const restaurant = world.restaurants.get(user.restaurantId, user.restaurantId);
  return {
    _id: user._id,
    name: user.name,
    email: user.email,
    phone: user.phone,
    role: user.role,
    staffRole: user.staffRole,
    kitchenStation: user.kitchenStation,
    assignedKitchenName: user.assignedKitchenName,
    ...(user.crew && {
      assignedKitchenId: user.kitchenStation,
      printerAutoPrint: user.crew.settings.autoPrint !== false,
      voiceNotification: user.crew.settings.voiceNotification !== false,
    }),
    permissions: user.permissions,
    profilePicture: user.profilePicture,
    restaurant_id: user.restaurantId,
    restaurant: restaurantView(world, restaurant),
  };
}

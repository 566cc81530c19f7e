import { ApiError } from '../core/errors';
import type { Right } from '../core/route';
import type { Restaurant } from '../restaurant/types';
import type { User } from './types';

/** Roles may be stored in any letter case. */
const hasRole = (user: User, ...roles: string[]) => roles.includes(user.role.toLowerCase());

export const isOwner = (user: User) => hasRole(user, 'owner');
export const isManager = (user: User) => hasRole(user, 'owner', 'superadmin', 'subadmin');
export const isAdmin = (user: User) => isManager(user) || user.staffRole.toUpperCase() === 'ADMIN';
export const isCook = (user: User) => hasRole(user, 'crew') && user.staffRole.toUpperCase() === 'COOK';

export function checkRight(right: Right, user: User, restaurant: Restaurant): void {
  const isAllowed = {
    public: true,
    staff: true,
    admin: isAdmin(user),
    manager: isManager(user),
    owner: isOwner(user),
    inventory: isAdmin(user),
  }[right];
  if (!isAllowed) throw new ApiError(403, 'FORBIDDEN', 'Your account may not do this.');
  if (right === 'inventory' && !restaurant.settings.rawMaterialManagement.enabled) {
    throw new ApiError(403, 'INVENTORY_OFF', 'Raw material management is switched off.');
  }
}

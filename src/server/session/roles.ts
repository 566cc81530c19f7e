import { readText } from '@/utils/serverValues';
import type { AuthUser } from './user';

/*
 * Who may do what. Cashiers, waiters and whoever else has no rule here run the till: nothing tells them apart.
 */

type User = AuthUser | null | undefined;

const OWNER_ROLES = ['owner', 'superadmin', 'subadmin'];

const staffRoleOf = (user: User) => readText(user?.staffRole).toUpperCase();

/** The owner alone, without deputies. */
export const isRestaurantOwner = (user: User): boolean => readText(user?.role).toLowerCase() === 'owner';

/** Owners and their deputies: they get the inbox. */
export const isOwnerRole = (role: string | null | undefined): boolean =>
  OWNER_ROLES.includes(readText(role).toLowerCase());

/** Who may save taxes, invoice numbers, bill messages and the quick texts of tickets. */
export const canManageBillingSettings = isOwnerRole;

/** Owners, their deputies and staff with the role "ADMIN". */
export const isAdminUser = (user: User): boolean => isOwnerRole(user?.role) || staffRoleOf(user) === 'ADMIN';

export const canManageOnlineOrdering = isAdminUser;

/** Cooks see their kitchen's orders in place of the till. */
export const isKitchenStaffUser = (user: User): boolean =>
  readText(user?.role).toLowerCase() === 'crew' && staffRoleOf(user) === 'COOK';

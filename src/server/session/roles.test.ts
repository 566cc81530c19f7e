/*
 * Runs each user through all four role rules and compares the rights that hold as one text, so a
 * right too many fails like a missing one.
 */
import { isAdminUser, isKitchenStaffUser, isOwnerRole, isRestaurantOwner } from './roles';
import type { AuthUser } from './user';

// The superadmin is no cook despite the staff role: that right needs the role "crew" too.
test.each<[AuthUser | null, string]>([
  [{ role: 'OWNER' }, 'owner, deputy, admin'],
  [{ role: 'subadmin' }, 'deputy, admin'],
  [{ role: 'Superadmin', staffRole: 'COOK' }, 'deputy, admin'],
  [{ role: 'crew', staffRole: 'admin' }, 'admin'],
  [{ role: 'Crew', staffRole: 'cook' }, 'cook'],
  [{ role: 'crew', staffRole: 'CASHIER' }, ''],
  [{ staffRole: 'COOK' }, ''],
  [null, ''],
])('the rights of %j: %s', (user, rights) => {
  const held = [
    isRestaurantOwner(user) && 'owner',
    isOwnerRole(user?.role) && 'deputy',
    isAdminUser(user) && 'admin',
    isKitchenStaffUser(user) && 'cook',
  ];
  expect(held.filter(Boolean).join(', ')).toBe(rights);
});

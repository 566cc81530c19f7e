import type { Right } from '../core/route';
import { newRestaurant } from '../restaurant/defaults';
import { checkRight } from './rights';
import type { Role, StaffRole, User } from './types';

const rights: Right[] = ['staff', 'admin', 'manager', 'owner', 'inventory'];

test.each([
  ['owner', '', rights],
  ['superadmin', '', ['staff', 'admin', 'manager', 'inventory']],
  ['SubAdmin', '', ['staff', 'admin', 'manager', 'inventory']],
  ['crew', 'Admin', ['staff', 'admin', 'inventory']],
  ['crew', 'CASHIER', ['staff']],
  // A role that nobody knows has no rights of its own.
  ['ownership', '', ['staff']],
])('what a %s %s may do', (role, staffRole, allowed) => {
  const user = { role: role as Role, staffRole: staffRole as StaffRole } as User;
  const restaurant = { ...newRestaurant('Any', 'r1'), createdAt: '', updatedAt: '' };
  const mayDo = (right: Right) => {
    try {
      checkRight(right, user, restaurant);
      return true;
    } catch {
      return false;
    }
  };
  restaurant.settings.rawMaterialManagement.enabled = true;
  expect(rights.filter(mayDo)).toEqual(allowed);
  restaurant.settings.rawMaterialManagement.enabled = false;
  expect(mayDo('inventory')).toBe(false);
});

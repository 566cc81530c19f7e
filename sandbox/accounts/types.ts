import type { StoredRecord } from '../core/store';
import type { CrewProfile } from '../crew/types';

export type Role = 'owner' | 'superadmin' | 'subadmin' | 'crew';
export type StaffRole = 'ADMIN' | 'COOK' | 'CASHIER' | 'WAITER' | '';
export const kitchenStations = ['kitchen', 'bar', 'dessert'] as const;
export type KitchenStation = (typeof kitchenStations)[number];

/** Who did something, as other records keep it. */
export interface PersonRef {
  _id: string;
  name: string;
}

/** An account as it is stored. `userView` makes the record that clients see. */
export interface User extends StoredRecord {
  name: string;
  email: string;
  phone: string;
  role: Role;
  staffRole: StaffRole;
  kitchenStation: KitchenStation;
  assignedKitchenName: string;
  permissions: string[];
  profilePicture: string;
  passwordHash: string;
  /** false: switched off or removed; it can't sign in. */
  isActive: boolean;
  /** A new account confirms its number first, where that is asked, and then waits until it is approved. */
  registration: 'confirming' | 'waiting' | 'approved';
  /** Set for kitchen staff accounts, which the owner keeps under "crew". */
  crew: CrewProfile | null;
}

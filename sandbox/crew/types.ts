import type { StoredRecord } from '../core/store';
import type { OrderStatus } from '../orders/types';

export type CrewRole =
  'crew_member' | 'kitchen_supervisor' | 'packing_staff' | 'beverage_staff' | 'dessert_staff';

/** What a kitchen staff account has beside its user record. */
export interface CrewProfile {
  role: CrewRole;
  employeeId: string;
  /** Stations "kitchen", "bar" and "dessert"; free texts are allowed. */
  kitchenIds: string[];
  settings: Record<string, boolean>;
}

/** Somebody of the staff brought an order to another status. */
export interface StatusChange extends StoredRecord {
  userId: string;
  orderId: string;
  status: OrderStatus;
}

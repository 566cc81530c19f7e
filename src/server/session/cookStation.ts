import { textOf } from '@/utils/serverValues';
import type { AuthUser } from './user';

/** What a cook works at. He sees the dishes of his station only. */
export type KitchenStation = 'kitchen' | 'bar' | 'dessert';

/** What is neither the bar's nor for the sweets is the kitchen's. */
export function kitchenStationOf(value: unknown): KitchenStation {
  const station = textOf(value).toLowerCase();
  return station === 'bar' || station === 'dessert' ? station : 'kitchen';
}

export const cookStation = (user: AuthUser | null | undefined): KitchenStation =>
  kitchenStationOf(user?.kitchenStation || user?.assignedKitchenId);

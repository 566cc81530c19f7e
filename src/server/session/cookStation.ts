import { textOf } from '@/utils/serverValues';
import type { AuthUser } from './user';

/** What a cook works at. He sees the dishes of his station only. */
const STATIONS = ['kitchen', 'bar', 'dessert'] as const;
export type KitchenStation = (typeof STATIONS)[number];

/** What no other station cooks comes to the kitchen. */
export const kitchenStationOf = (value: unknown): KitchenStation =>
  STATIONS.find((station) => station === textOf(value).toLowerCase()) ?? 'kitchen';

export const cookStation = (user: AuthUser | null | undefined): KitchenStation =>
  kitchenStationOf(user?.kitchenStation || user?.assignedKitchenId);

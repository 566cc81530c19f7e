/*
 * Gives the shared list card a default icon and a second way to fill its badge slot.
 */
import type { ComponentProps, ReactNode } from 'react';
import { ListCard } from '@/components/ListCard';

interface Props extends ComponentProps<typeof ListCard> {
  /** In place of the badge. */
  rightAccessory?: ReactNode;
}

/**
 * A `badge` of `false` still wins over the accessory, since `??` passes over only null and
 * undefined.
 */
export const InventoryListCard = ({ icon = 'cube-outline', badge, rightAccessory, ...card }: Props) => (
  <ListCard {...card} icon={icon} badge={badge ?? rightAccessory} />
);

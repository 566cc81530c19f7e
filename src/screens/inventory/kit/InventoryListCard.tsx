import type { ComponentProps, ReactNode } from 'react';
import { ListCard } from '@/components/ListCard';

interface Props extends ComponentProps<typeof ListCard> {
  /** Stands where the badge would be. */
  rightAccessory?: ReactNode;
}

export const InventoryListCard = ({ icon = 'cube-outline', badge, rightAccessory, ...card }: Props) => (
  <ListCard {...card} icon={icon} badge={badge ?? rightAccessory} />
);

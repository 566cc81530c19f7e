import { useEffect } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { currentAccountStamp, isSameAccount } from '@/server/session/accountStamp';
import { type Delivery, loadDeliveries, useDeliveryStore } from './deliveries';

/** The signed-in user's deliveries that the server doesn't have yet, or has refused. */
export function useOwnDeliveries(): readonly Delivery[] {
  useEffect(() => void loadDeliveries().catch(() => undefined), []);
  return useDeliveryStore(
    useShallow(({ deliveries }) =>
      deliveries.filter(({ account }) => isSameAccount(account, currentAccountStamp())),
    ),
  );
}

/** The delivery of this order: while it waits (`refused` is null) nothing more can be received. */
export const useDeliveryOf = (orderId: string): Delivery | undefined =>
  useOwnDeliveries().find((delivery) => delivery.orderId === orderId);

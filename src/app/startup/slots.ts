import type { QueryClient } from '@tanstack/react-query';
import type { ComponentType, ReactNode } from 'react';

/** What the root runs and shows on behalf of subjects that stand above it in the order of building. */
export interface RootSlots {
  // Menu and tables
  /** Fills the cache with the menu that the device keeps. */
  hydrateMenuBillingCache(cache: QueryClient, restaurantId: string): Promise<unknown>;
  prefetchPosBillingCaches(cache: QueryClient, restaurantId: string): Promise<unknown>;
  prefetchPosTablesCache(cache: QueryClient): Promise<unknown>;

  // Realtime and notifications
  /** Draws nothing; while mounted it runs `useOrderSocket` and `useNotificationSocket`. */
  OrderSocketBridge: ComponentType;
  registerDeviceFcmToken(): Promise<unknown>;
  /** Returns its teardown. */
  installQrNotificationActionHandlers(): () => void;

  // The device and its app
  AppUpdateProvider: ComponentType<{ children: ReactNode }>;
  startDeviceHeartbeat(): void;
  stopDeviceHeartbeat(): void;
}

/** A slot that is empty is passed over. Fill it here, with the function or component of its name. */
export const rootSlots: Partial<RootSlots> = {};

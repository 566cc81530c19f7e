import type { ComponentType, ReactNode } from 'react';

/** What the root runs and shows on behalf of subjects that stand above it in the order of building. */
interface RootSlots {
  AppUpdateProvider: ComponentType<{ children: ReactNode }>;
  startDeviceHeartbeat(): void;
  stopDeviceHeartbeat(): void;
}

/** A slot that is empty is passed over. Fill it here, with the function or component of its name. */
export const rootSlots: Partial<RootSlots> = {};

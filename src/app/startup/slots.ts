import type { ComponentType, ReactNode } from 'react';
import { registerDeviceFcmToken } from '@/domain/notifications/pushRegistration';
import { installQrNotificationActionHandlers } from '@/domain/sync/notificationActions';
import { OrderSocketBridge } from './OrderSocketBridge';

/** What the root runs and shows on behalf of subjects that stand above it in the order of building. */
interface RootSlots {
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
export const rootSlots: Partial<RootSlots> = {
  OrderSocketBridge,
  registerDeviceFcmToken,
  installQrNotificationActionHandlers,
};

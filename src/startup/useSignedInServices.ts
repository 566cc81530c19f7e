import { useEffect } from 'react';
import { appState } from '@/platform/appState';
import { setNativeAppForeground, syncNativeQrKotConfig } from '@/services/orders/nativeQrKotConfig';
import { startPrintQueueManager, stopPrintQueueManager } from '@/services/printing/tickets';
import { useNotificationPreferencesStore } from '@/stores/notificationPreferencesStore';
import { rootSlots } from './slots';

/** What runs while somebody is signed in, whatever screen they look at. */
export function useSignedInServices(isReady: boolean, isSignedIn: boolean): void {
  useEffect(() => {
    if (!isReady || !isSignedIn) return stopServices();
    registerDevice();
    void setNativeAppForeground(appState.current() === 'active');
    startPrintQueueManager();
    rootSlots.startDeviceHeartbeat?.();

    const unsubscribe = appState.subscribe((state) => {
      void setNativeAppForeground(state === 'active');
      if (state !== 'active') return;
      useNotificationPreferencesStore.getState().clearExpiredTimedMute();
      registerDevice();
    });
    return () => {
      unsubscribe();
      stopServices();
    };
  }, [isReady, isSignedIn]);
}

/** Push messages and the background worker both need to know this device of today. */
function registerDevice(): void {
  void rootSlots.registerDeviceFcmToken?.();
  void syncNativeQrKotConfig();
}

function stopServices(): void {
  stopPrintQueueManager();
  rootSlots.stopDeviceHeartbeat?.();
}

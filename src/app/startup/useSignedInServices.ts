/*
 * Ties the print queue, the device heartbeat and the push registration to the signed-in state. One
 * effect starts them when the app is ready and somebody is signed in, and its clean-up stops the
 * queue and the heartbeat again. In between, a listener on the app's state repeats the
 * registration.
 */
import { useEffect } from 'react';
import { askAboutLeftSales } from '@/domain/checkout/saleEnd';
import { startDeviceHeartbeat, stopDeviceHeartbeat } from '@/domain/devices/heartbeat';
import { useNotificationPreferencesStore } from '@/domain/notifications/notificationPreferencesStore';
import { registerDeviceFcmToken } from '@/domain/notifications/pushRegistration';
import { setNativeAppForeground, syncNativeQrKotConfig } from '@/domain/printing/nativeQrKotConfig';
import { startPrintQueueManager, stopPrintQueueManager } from '@/domain/printing/tickets';
import { appState } from '@/platform/appState';
import { askAboutLeftTickets } from '@/screens/dineIn/tableTickets';

/** What runs while somebody is signed in, whatever screen they look at. */
export function useSignedInServices(isReady: boolean, isSignedIn: boolean): void {
  useEffect(() => {
    // Stops the services even if none was started, so both stop functions must bear a call without
    // a start before it.
    if (!isReady || !isSignedIn) return stopServices();
    registerDevice();
    void setNativeAppForeground(appState.current() === 'active');
    startPrintQueueManager();
    // One after the other, so that the questions about tickets wait until those about sales are
    // through.
    void askAboutLeftSales().then(askAboutLeftTickets);
    startDeviceHeartbeat();

    const unsubscribe = appState.subscribe((state) => {
      void setNativeAppForeground(state === 'active');
      // Leaving the app is only reported to the native side; the rest is for the return.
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

/** Repeated at each return to the app: the push token and the background worker's settings may have changed. */
function registerDevice(): void {
  void registerDeviceFcmToken();
  void syncNativeQrKotConfig();
}

function stopServices(): void {
  stopPrintQueueManager();
  stopDeviceHeartbeat();
}

import { useEffect } from 'react';
import { useOfflineStore } from '@/domain/checkout/offlineStore';
import { installConnectivityAndRecovery } from '@/domain/sync/connectivityRecovery';
import { installDineInBackgroundSync } from '@/domain/tables/dineIn/dineInBackgroundSync';
import { schedule } from '@/platform/schedule';

/**
 * Starts sending what waits on the device, once the first screen is drawn. It starts anew at each sign-in and
 * sign-out. It runs without a user too, because it first reads what is stored.
 */
export function useDeviceWork(isReady: boolean, isSignedIn: boolean): void {
  // biome-ignore lint/correctness/useExhaustiveDependencies: `isSignedIn` isn't read, but another user needs another start.
  useEffect(() => {
    if (!isReady) return;
    const teardowns: (() => void)[] = [];
    const start = schedule.afterInteractions(() => {
      void useOfflineStore.getState().init();
      teardowns.push(installConnectivityAndRecovery(), installDineInBackgroundSync());
    });
    return () => {
      start.cancel();
      for (const tearDown of teardowns) tearDown();
    };
  }, [isReady, isSignedIn]);
}

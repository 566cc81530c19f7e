import { useEffect } from 'react';
import { useOfflineStore } from '@/domain/checkout/offlineStore';
import { installConnectivityAndRecovery } from '@/domain/sync/connectivityRecovery';
import { installDineInBackgroundSync } from '@/domain/tables/dineIn/dineInBackgroundSync';
import { schedule } from '@/platform/schedule';

/**
 * Brings to the server what waits on the device. Signed in or not, for it begins by reading what there is; anew at each
 * sign-in and sign-out; and only when the first screen has been drawn.
 */
export function useDeviceWork(isReady: boolean, isSignedIn: boolean): void {
  // biome-ignore lint/correctness/useExhaustiveDependencies: another user is another start.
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

import { useEffect } from 'react';
import { appState } from '@/platform/appState';
import { useAppLockStore } from '@/stores/appLockStore';

/** The lock belongs to the device: it follows the app also while nobody is signed in. */
export function useAppLock(): void {
  useEffect(() => {
    const { hydrate, handleAppStateChange } = useAppLockStore.getState();
    void hydrate();
    return appState.subscribe(handleAppStateChange);
  }, []);
}

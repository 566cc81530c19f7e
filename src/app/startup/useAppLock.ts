import { useEffect } from 'react';
import { useAppLockStore } from '@/domain/appLock/appLockStore';
import { appState } from '@/platform/appState';

/** The lock belongs to the device: it follows the app also while nobody is signed in. */
export function useAppLock(): void {
  useEffect(() => {
    const { hydrate, handleAppStateChange } = useAppLockStore.getState();
    void hydrate();
    return appState.subscribe(handleAppStateChange);
  }, []);
}

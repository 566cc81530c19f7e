import { useEffect } from 'react';
import { useAppLockStore } from '@/domain/appLock/appLockStore';
import { appState } from '@/platform/appState';

/** Also runs while nobody is signed in: the lock belongs to the device, not to a user. */
export function useAppLock(): void {
  useEffect(() => {
    const { hydrate, handleAppStateChange } = useAppLockStore.getState();
    void hydrate();
    return appState.subscribe(handleAppStateChange);
  }, []);
}

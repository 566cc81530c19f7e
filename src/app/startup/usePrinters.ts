/*
 * Refreshes the kitchen printers and opens the connection in two separate effects. The refresh
 * needs a signed-in user, while the connection needs only a ready app and native printing, so
 * signing in or out doesn't restart it.
 */
import { useEffect } from 'react';
import { isNativeAvailable } from '@/domain/printers/bridge';
import { resolveKitchenAddress } from '@/domain/printers/choice';
import { printerConnection } from '@/domain/printers/connection';
import { refreshKitchenPrinters } from '@/domain/printers/kitchenPrinters';
import { promptOnLaunchIfNeeded } from '@/domain/printers/permission';
import { appState } from '@/platform/appState';

/** Connects to the kitchen's printer early, so that the first ticket doesn't wait for it. */
export function usePrinters(isReady: boolean, isSignedIn: boolean): void {
  useEffect(() => {
    if (isReady && isSignedIn) void refreshKitchenPrinters();
  }, [isReady, isSignedIn]);

  useEffect(() => {
    if (!isReady || !isNativeAvailable()) return;
    void promptOnLaunchIfNeeded();
    connectKitchenPrinter();
    // Tries again at each return to the app. The returned unsubscribe function is the effect's
    // clean-up.
    return appState.subscribe((state) => {
      if (state === 'active') connectKitchenPrinter();
    });
  }, [isReady]);
}

/**
 * Does nothing while no kitchen address can be resolved.
 */
function connectKitchenPrinter(): void {
  const address = resolveKitchenAddress();
  if (address) void printerConnection.ensureConnected(address);
}

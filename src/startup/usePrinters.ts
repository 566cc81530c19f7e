import { useEffect } from 'react';
import { appState } from '@/platform/appState';
import { refreshKitchenPrinters } from '@/services/printing/kitchenPrinters';
import { isNativeAvailable } from '@/services/printing/printerBridge';
import { resolveKitchenAddress } from '@/services/printing/printerChoice';
import { printerConnection } from '@/services/printing/printerConnection';
import { promptOnLaunchIfNeeded } from '@/services/printing/printerPermission';

/** Keeps the kitchen's printer within reach, so that the first ticket doesn't wait for a connection. */
export function usePrinters(isReady: boolean, isSignedIn: boolean): void {
  useEffect(() => {
    if (isReady && isSignedIn) void refreshKitchenPrinters();
  }, [isReady, isSignedIn]);

  useEffect(() => {
    if (!isReady || !isNativeAvailable()) return;
    void promptOnLaunchIfNeeded();
    connectKitchenPrinter();
    return appState.subscribe((state) => {
      if (state === 'active') connectKitchenPrinter();
    });
  }, [isReady]);
}

function connectKitchenPrinter(): void {
  const address = resolveKitchenAddress();
  if (address) void printerConnection.ensureConnected(address);
}

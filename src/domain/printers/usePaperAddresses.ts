/*
 * Gives a component the current addresses for bills and tickets and renders it again when one
 * changes. Both follow from the saved preferences and the connection, so one subscription listens
 * to the two.
 */
import { useSyncExternalStore } from 'react';
import { resolveBillingAddress, resolveKitchenAddress } from './choice';
import { printerConnection } from './connection';
import { usePrinterPrefsStore } from './printerPrefsStore';

/**
 * Kept outside the hook so that React sees the same function on each render and doesn't subscribe
 * anew.
 */
function subscribe(listener: () => void): () => void {
  const stops = [usePrinterPrefsStore.subscribe(listener), printerConnection.subscribe(listener)];
  return () => {
    for (const stop of stops) stop();
  };
}

const billing = () => resolveBillingAddress();
const kitchen = () => resolveKitchenAddress();

/** Where this device's bills and tickets come out; null where there is no printer. */
export const usePaperAddresses = () => ({
  billing: useSyncExternalStore(subscribe, billing),
  kitchen: useSyncExternalStore(subscribe, kitchen),
});

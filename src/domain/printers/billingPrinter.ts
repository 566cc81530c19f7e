/*
 * Carries the billing printer through its life on this device: a scan lists candidates, a chosen
 * one is connected and then saved, and later calls reconnect or release the saved one. The saved
 * choice lives in the preferences store and the live link in `printerConnection`, so the functions
 * here keep the two in step. Permission is asked for before Bluetooth is used to scan or connect.
 */
import { showToastDone, showToastFailure } from '@/domain/notifications/toastStore';
import { dialogs } from '@/platform/dialogs';
import { userConfirms } from '@/platform/userConfirms';
import { describeError } from '@/server/http/errors';
import { PrinterBridge } from './bridge';
import { printerConnection } from './connection';
import { ensurePermission } from './permission';
import { addressOfPrinter, resolvePrinterConnectionType, usePrinterPrefsStore } from './printerPrefsStore';
import { connectFoundPrinter, findPrinters } from './setUp';
import type { PrinterDevice } from './types';

/* The printer for bills: found, paired, reached again and let go of. What goes wrong is told in alerts. */

export interface ScanResult {
  paired: PrinterDevice[];
  nearby: PrinterDevice[];
  /** Shown below the list. */
  error: string;
}

const LACKS_PERMISSION = 'Nearby devices permission required to discover printers.';

const textOfError = (error: unknown) => (error ? describeError(error) : '');

/** The result has no lists when the search could not begin: those of the last one stay. */
export async function scanForPrinters(): Promise<Partial<ScanResult>> {
  if (!(await ensurePermission())) return { error: LACKS_PERMISSION };
  // A failed read becomes null, which keeps "could not read" apart from "is off" below.
  const bluetooth = await PrinterBridge.isBluetoothEnabled().catch(() => null);
  if (!bluetooth) {
    await dialogs.alert('Bluetooth', 'Could not read Bluetooth state.');
    return { error: '' };
  }
  if (!bluetooth.enabled) {
    await dialogs.alert('Bluetooth is off', 'Turn on Bluetooth, then try again.', [
      { text: 'OK', style: 'cancel' },
      { text: 'Open settings', onPress: () => void PrinterBridge.openBluetoothSettings() },
    ]);
    return { error: '' };
  }
  // The two searches report their errors separately, so what one found is still listed when the
  // other failed.
  const { paired, nearby, ...errors } = await findPrinters();
  const [pairedError, nearbyError] = [textOfError(errors.pairedError), textOfError(errors.nearbyError)];
  // A missing permission can also show up only during the search. It is recognized by the error's
  // text, and either search is enough to replace both messages with the one about permission.
  if (/permission|e_bt_perm|not granted/i.test(`${pairedError} ${nearbyError}`)) {
    return { paired, nearby, error: LACKS_PERMISSION };
  }
  // With a failed paired search an empty list proves nothing, so the error is shown without this
  // advice.
  if (paired.length + nearby.length === 0 && !pairedError) {
    showToastFailure({
      title: 'No printers found',
      subtitle: 'Pair the thermal printer in phone Bluetooth settings, then scan again.',
    });
  }
  return { paired, nearby, error: pairedError || nearbyError };
}

/** Makes a found printer the one for bills once it has answered. */
export async function connectBillingPrinter(device: PrinterDevice): Promise<void> {
  if (!(await ensurePermission())) return;
  // Without a printer in return nothing is saved, and the previous billing printer stays.
  const printer = await connectFoundPrinter(device, 'Connect failed');
  if (!printer) return;
  usePrinterPrefsStore.getState().setBillingPrinter(printer);
  showToastDone({ title: 'Printer connected', subtitle: printer.name });
}

export async function reconnectBillingPrinter(): Promise<void> {
  const { billingPrinter } = usePrinterPrefsStore.getState();
  if (!billingPrinter) return;
  // Only a Bluetooth printer needs the permission; other connection types go straight on.
  if (resolvePrinterConnectionType(billingPrinter) === 'bluetooth' && !(await ensurePermission())) return;
  try {
    // The id serves as a second address: `connect` tries it when the first fails and differs from
    // it, and rejects only if no attempt succeeds.
    await printerConnection.connect(addressOfPrinter(billingPrinter), billingPrinter.id);
    showToastDone({ title: 'Reconnected', subtitle: 'Printer is ready.' });
  } catch (error) {
    await dialogs.alert('Reconnect failed', describeError(error));
  }
}

/** The device then has no printer for bills. The kitchen keeps its own, also where it is the same. */
export async function disconnectBillingPrinter(): Promise<void> {
  const { billingPrinter, kitchenPrinter, setBillingPrinter } = usePrinterPrefsStore.getState();
  const address = addressOfPrinter(billingPrinter);
  // The check matters beyond saving a call: without an address, `disconnect` would let go of the
  // current printer or of all.
  if (!address) return;
  try {
    // Where the kitchen uses the same address, only the saved choice goes and the link stays. The
    // release comes before the clearing, so a printer that fails to disconnect remains saved and
    // can be tried again.
    if (address !== addressOfPrinter(kitchenPrinter)) await printerConnection.disconnect(address);
    setBillingPrinter(null);
  } catch (error) {
    await dialogs.alert('Disconnect', describeError(error));
  }
}

/** Resolves with whether the user wanted it. */
export async function forgetSavedPrinters(): Promise<boolean> {
  const isMeant = await userConfirms(
    'Forget saved printer?',
    'This removes the previous billing and kitchen printer from this device. You can scan and connect again anytime.',
    { cancel: 'Cancel', destructive: 'Forget printer' },
  );
  if (!isMeant) return false;
  // Both printers are read before the store is cleared, because their addresses are still needed
  // for disconnecting.
  const { billingPrinter, kitchenPrinter, setBillingPrinter, setKitchenPrinter } =
    usePrinterPrefsStore.getState();
  setBillingPrinter(null);
  setKitchenPrinter(null);
  // The set releases a shared address once. A failed release is ignored and doesn't hold up the
  // next, since the saved printers are already gone.
  for (const address of new Set([billingPrinter, kitchenPrinter].map(addressOfPrinter))) {
    if (address) await printerConnection.disconnect(address).catch(() => undefined);
  }
  showToastDone({ title: 'Printer forgotten', subtitle: 'Scan again to connect a new printer.' });
  return true;
}

import { showToastDone, showToastFailure } from '@/domain/notifications/toastStore';
import { isNativeAvailable, PrinterBridge } from '@/domain/printers/bridge';
import { paperWidthChars } from '@/domain/printers/choice';
import { printerConnection } from '@/domain/printers/connection';
import { ensurePermission, needsPermission } from '@/domain/printers/permission';
import { addressOfPrinter, usePrinterPrefsStore } from '@/domain/printers/printerPrefsStore';
import { connectFoundPrinter, findPrinters } from '@/domain/printers/setUp';
import type { PrinterDevice } from '@/domain/printers/types';
import { dialogs } from '@/platform/dialogs';
import { describeError } from '@/server/http/errors';

/* The kitchen's Bluetooth printer: found, paired, tested and let go of. What goes wrong is told in alerts. */

/** The paired printers first, each once; null when nobody could look. */
export async function scanForPrinters(): Promise<PrinterDevice[] | null> {
  try {
    const { enabled } = await PrinterBridge.isBluetoothEnabled();
    if (!enabled) {
      await dialogs.alert('Bluetooth is off', 'Turn on Bluetooth, then scan again.', [
        { text: 'OK', style: 'cancel' },
        { text: 'Open Bluetooth settings', onPress: () => void PrinterBridge.openBluetoothSettings() },
      ]);
      return null;
    }
    const { paired, nearby, pairedError, nearbyError } = await findPrinters();
    // Both searches have failed: "No printers found" would be a guess.
    if (pairedError && nearbyError) throw pairedError;
    const found = [...paired, ...nearby].filter(({ id }) => id);
    if (found.length === 0) {
      const subtitle = 'Pair printer in phone Bluetooth settings.';
      showToastFailure({ title: 'No printers found', subtitle });
    }
    return found;
  } catch (error) {
    await dialogs.alert('Printer scan failed', describeError(error));
    return null;
  }
}

/** Makes it the device's kitchen printer once it has answered. */
export async function connectKitchenPrinter(device: PrinterDevice): Promise<void> {
  const printer = await connectFoundPrinter(device, 'Connection failed');
  if (!printer) return;
  usePrinterPrefsStore.getState().setKitchenPrinter(printer);
  showToastDone({ title: 'Kitchen printer connected', subtitle: device.name });
}

export async function disconnectKitchenPrinter(): Promise<void> {
  const { kitchenPrinter, setKitchenPrinter } = usePrinterPrefsStore.getState();
  setKitchenPrinter(null);
  await printerConnection.disconnect(addressOfPrinter(kitchenPrinter)).catch(() => undefined);
}

export async function testKitchenPrinter(): Promise<void> {
  const address = addressOfPrinter(usePrinterPrefsStore.getState().kitchenPrinter);
  if (!address) {
    await dialogs.alert('Kitchen printer', 'Connect a kitchen printer first.');
    return;
  }
  if (needsPermission(address) && !(await ensurePermission())) return;
  const { success } = await PrinterBridge.printSimpleTest({ address, paperWidth: paperWidthChars() });
  if (success) showToastDone({ title: 'Test print sent', subtitle: 'Kitchen printer is ready.' });
  else await dialogs.alert('Test print failed', 'Check printer power, paper, and connection.');
}

/** Whether there can be Bluetooth printers at all; says so when not. */
export async function hasPrinterModule(): Promise<boolean> {
  if (isNativeAvailable()) return true;
  await dialogs.alert('Printer unavailable', 'Bluetooth printing works only in the Android APK.');
  return false;
}

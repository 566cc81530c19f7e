import { showToastDone, showToastFailure } from '@/domain/notifications/toastStore';
import { isNativeAvailable, PrinterBridge } from '@/domain/printers/bridge';
import { paperWidthChars } from '@/domain/printers/choice';
import { printerConnection } from '@/domain/printers/connection';
import { ensurePermission } from '@/domain/printers/permission';
import { addressOfPrinter, usePrinterPrefsStore } from '@/domain/printers/printerPrefsStore';
import type { PrinterDevice } from '@/domain/printers/types';
import { syncNativeQrKotConfig } from '@/domain/printing/nativeQrKotConfig';
import { appInfo } from '@/platform/appInfo';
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
    const answers = await Promise.allSettled([
      PrinterBridge.getPairedDevices(),
      PrinterBridge.discoverDevices(),
    ]);
    const failed = answers.flatMap((answer) => (answer.status === 'rejected' ? [answer.reason] : []));
    // "No printers found" would be a guess.
    if (failed.length === answers.length) throw failed[0];
    const found = mergePrinters(
      answers.flatMap((answer) => (answer.status === 'fulfilled' ? answer.value.devices : [])),
    );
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

/** A printer that says that it is paired stands for the same one that doesn't. */
function mergePrinters(devices: readonly PrinterDevice[]): PrinterDevice[] {
  const printers = new Map<string, PrinterDevice>();
  for (const device of devices) {
    const id = (device.id || device.address).trim();
    const known = printers.get(id);
    if (id && (!known || (device.bonded && !known.bonded))) printers.set(id, { ...device, id });
  }
  return [...printers.values()];
}

/** Makes it the device's kitchen printer once it has answered. */
export async function connectKitchenPrinter({ id, address, name, bonded }: PrinterDevice): Promise<void> {
  const target = (address || id).trim();
  const fallback = (id || address).trim();
  if (!target) {
    await dialogs.alert(
      'Connection failed',
      'This printer did not provide a Bluetooth address. Pair it in phone Bluetooth settings, then scan again.',
    );
    return;
  }
  if (bonded === false) {
    const subtitle = `Accept the Bluetooth pairing request. PIN is usually ${appInfo.printerPins.join(' or ')}.`;
    showToastDone({ title: 'Pairing printer', subtitle });
  }
  try {
    await printerConnection.connect(target, fallback);
    usePrinterPrefsStore.getState().setKitchenPrinter({ id: fallback, address: target, name });
    await syncNativeQrKotConfig();
    showToastDone({ title: 'Kitchen printer connected', subtitle: name });
  } catch (error) {
    await dialogs.alert('Connection failed', describeError(error));
  }
}

export async function disconnectKitchenPrinter(): Promise<void> {
  usePrinterPrefsStore.getState().setKitchenPrinter(null);
  await printerConnection.disconnect().catch(() => undefined);
  await syncNativeQrKotConfig().catch(() => undefined);
}

export async function testKitchenPrinter(): Promise<void> {
  const address = addressOfPrinter(usePrinterPrefsStore.getState().kitchenPrinter);
  if (!address) {
    await dialogs.alert('Kitchen printer', 'Connect a kitchen printer first.');
    return;
  }
  if (!(await ensurePermission())) return;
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

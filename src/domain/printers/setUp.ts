import { showToastDone } from '@/domain/notifications/toastStore';
import { appInfo } from '@/platform/appInfo';
import { dialogs } from '@/platform/dialogs';
import { describeError } from '@/server/http/errors';
import { PrinterBridge } from './bridge';
import { printerConnection } from './connection';
import type { PrinterConfig, PrinterDevice } from './types';

/* Bluetooth printers are found and paired in one way, whoever they are for. */

export interface FoundPrinters {
  paired: PrinterDevice[];
  /** Without those that are paired. */
  nearby: PrinterDevice[];
  /** Why nobody could look; null when it went well. */
  pairedError: unknown;
  nearbyError: unknown;
}

/** Takes about 12 s. Bluetooth has to be on. */
export async function findPrinters(): Promise<FoundPrinters> {
  const [paired, nearby] = await Promise.allSettled([
    PrinterBridge.getPairedDevices(),
    PrinterBridge.discoverDevices(),
  ]);
  const pairedDevices = devicesOf(paired);
  const known = new Set(pairedDevices.map(({ id }) => id));
  const nearbyDevices = devicesOf(nearby).filter(({ id }) => id && !known.has(id));
  return {
    paired: pairedDevices,
    nearby: nearbyDevices,
    pairedError: paired.status === 'rejected' ? paired.reason : null,
    nearbyError: nearby.status === 'rejected' ? nearby.reason : null,
  };
}

type DeviceAnswer = PromiseSettledResult<{ devices: PrinterDevice[] }>;

/** Each once: a search reports a device whenever it hears of it. */
function devicesOf(answer: DeviceAnswer): PrinterDevice[] {
  const devices = answer.status === 'fulfilled' ? answer.value.devices : [];
  return [...new Map(devices.map((device) => [device.id, device])).values()];
}

/**
 * Reaches a found printer, which Android pairs with the device if need be, and gives what is to be saved of it. Null when it
 * can't be reached: an alert with the title `failed` has said so.
 */
export async function connectFoundPrinter(
  { id, address, name, bonded }: PrinterDevice,
  failed: string,
): Promise<PrinterConfig | null> {
  if (!address) {
    await dialogs.alert(
      failed,
      'This printer did not provide a Bluetooth address. Pair it in phone Bluetooth settings, then scan again.',
    );
    return null;
  }
  if (bonded === false) {
    const subtitle = `Accept the Bluetooth pairing request. PIN is usually ${appInfo.printerPins.join(' or ')}.`;
    showToastDone({ title: 'Pairing printer', subtitle });
  }
  try {
    const reached = await printerConnection.connect(address, id);
    return { id, name, address: reached, connectionType: 'bluetooth' };
  } catch (error) {
    await dialogs.alert(failed, describeError(error));
    return null;
  }
}

import { events } from '@/platform/events';
import { TavolexPrinter } from '@/platform/printer';
import { PrinterError } from '@/platform/printer/printerError';
import type {
  NotificationKotRequest,
  PoolStatus,
  PrinterModule,
  PrintResult,
} from '@/platform/printer/types';
import { devWarn } from '@/platform/telemetry';
import type { QrNotificationAction } from '@/platform/types';
import { isRecord, textOf } from '@/utils/serverValues';
import { notePrinterAnswer } from './answers';
import type {
  BillPrintParams,
  KotPrintParams,
  MultiKotResult,
  PrinterDevice,
  QrKotNativeConfig,
} from './types';

export interface PrinterQueueStatus {
  busy: boolean;
  /** Jobs that wait. */
  outstanding?: number;
}

export interface Subscription {
  remove(): void;
}

/** A build can lack the module, and an older module the operations of the background worker. */
const presentModule = (): Partial<PrinterModule> | null =>
  typeof TavolexPrinter?.printBill === 'function' ? TavolexPrinter : null;

/** Whether this device can print at all. */
export const isNativeAvailable = (): boolean => presentModule() !== null;

const FAILED: PrintResult = { success: false };
const NO_SUBSCRIPTION: Subscription = { remove: () => undefined };

/** A print that fails is an answer, not an exception. */
async function tryTo<Result>(
  call: (printer: Partial<PrinterModule>) => Promise<Result> | undefined,
): Promise<Result | undefined> {
  const printer = presentModule();
  try {
    return printer ? await call(printer) : undefined;
  } catch (error) {
    devWarn('The printer module failed', error);
    return undefined;
  }
}

async function succeeds(call: Parameters<typeof tryTo<PrintResult>>[0]): Promise<PrintResult> {
  let isTorn = false;
  const result = await tryTo((printer) =>
    call(printer)?.catch((error) => {
      isTorn = error instanceof PrinterError && !error.nothingSent;
      throw error;
    }),
  );
  if (isTorn) return { success: false, isTorn };
  return result?.success === true ? { success: true } : FAILED;
}

/** A job that didn't come out says as much about its printer as one that did. */
async function prints(address: string, call: Parameters<typeof succeeds>[0]): Promise<PrintResult> {
  if (!isNativeAvailable()) return FAILED;
  const result = await succeeds(call);
  notePrinterAnswer(address, result.success);
  return result;
}

function normalizeDeviceList(answer: unknown): { devices: PrinterDevice[] } {
  const devices = isRecord(answer) && Array.isArray(answer.devices) ? answer.devices : [];
  return {
    devices: devices.map((device) => {
      const { name, address, id, bonded } = isRecord(device) ? device : {};
      return {
        name: textOf(name) || 'Unknown device',
        address: textOf(address || id),
        id: textOf(id || address),
        ...(typeof bonded === 'boolean' && { bonded }),
      };
    }),
  };
}

/**
 * The one road to the printers. Prints, tests and the background worker answer a failure with `success` false; scans,
 * connecting and the state of Bluetooth pass it on. Without the printer module nothing fails and nothing prints.
 */
export const PrinterBridge = {
  onQueueStatus(listener: (status: PrinterQueueStatus) => void): Subscription {
    if (!isNativeAvailable()) return NO_SUBSCRIPTION;
    return events.on('TavolPrinterQueueStatus', (status: unknown) => {
      if (!isRecord(status)) return;
      const { busy, outstanding } = status;
      listener({ busy: Boolean(busy), ...(typeof outstanding === 'number' && { outstanding }) });
    });
  },

  isBluetoothEnabled: async () =>
    (await presentModule()?.isBluetoothEnabled?.()) ?? { enabled: false, available: false },
  openBluetoothSettings: async () =>
    (await tryTo((printer) => printer.openBluetoothSettings?.()))?.opened === true,
  getPairedDevices: async () => normalizeDeviceList(await presentModule()?.getPairedDevices?.()),
  /** Takes about 12 s. */
  discoverDevices: async () => normalizeDeviceList(await presentModule()?.discoverDevices?.()),

  /** Resolves when the printer can be reached. */
  async connectPrinter(address: string): Promise<void> {
    const target = address.trim();
    const printer = presentModule();
    if (!target || !printer) return;
    try {
      await printer.connect?.(target);
      notePrinterAnswer(target, true);
    } catch (error) {
      notePrinterAnswer(target, false);
      throw error;
    }
  },
  /** Null lets go of all printers. */
  async disconnectPrinter(address: string | null): Promise<void> {
    await presentModule()?.disconnect?.(address);
  },
  getPoolStatus: async (): Promise<PoolStatus> =>
    (await presentModule()?.getPoolStatus?.()) ?? {
      connections: [],
      poolSize: 0,
      queueOutstanding: 0,
      queueBusy: false,
    },

  async printSimpleTest(target: string | { address: string; paperWidth?: number }): Promise<PrintResult> {
    const { address, paperWidth } = typeof target === 'string' ? { address: target } : target;
    if (!address) return FAILED;
    return prints(address, (printer) => printer.printSimpleTest?.({ address, paperWidth }));
  },
  printBill: (bill: BillPrintParams) => prints(bill.address, (printer) => printer.printBill?.(bill)),
  printKOT: (kot: KotPrintParams) => prints(kot.address, (printer) => printer.printKOT?.(kot)),
  /** Prints the tickets in turn; one that fails doesn't keep the next ones from printing. */
  async printMultiKOT(jobs: readonly KotPrintParams[]): Promise<MultiKotResult> {
    const answer = jobs.length > 0 ? await tryTo((printer) => printer.printMultiKOT?.({ jobs })) : undefined;
    if (!answer) return { success: false, total: jobs.length, succeeded: 0, failed: jobs.length };
    const total = Number(answer.total ?? jobs.length);
    const succeeded = Number(answer.succeeded ?? 0);
    const failed = Number(answer.failed ?? Math.max(0, total - succeeded));
    return { success: Boolean(answer.success), total, succeeded, failed };
  },

  saveQrKotNativeConfig: (config: QrKotNativeConfig) =>
    succeeds((printer) => printer.saveQrKotNativeConfig?.(config)),
  async setAppForeground(isInFront: boolean): Promise<void> {
    await tryTo((printer) => printer.setAppForeground?.(isInFront));
  },
  startNotificationKotPrint: (request: NotificationKotRequest) =>
    succeeds((printer) => printer.startNotificationKotPrint?.(request)),
  /** What was tapped on a notification while nobody listened; handed over once. */
  async consumePendingQrNotificationAction(): Promise<QrNotificationAction | null> {
    const action = await tryTo((printer) => printer.consumePendingQrNotificationAction?.());
    return isRecord(action) ? action : null;
  },
};

export const BT_PRINTER_RECONNECTED_EVENT = 'bt_printer_reconnected';

export const onBtPrinterReconnect = (listener: () => void): Subscription =>
  isNativeAvailable() ? events.on(BT_PRINTER_RECONNECTED_EVENT, listener) : NO_SUBSCRIPTION;

import type {
  MultiKotResult,
  PreviewResult,
  PrinterDevice,
  PrinterModule,
  PrintResult,
} from '../printer/types';
import { sandbox } from '../sandbox';

export type * from '../printer/types';

/** Notes the call and answers what `sandbox.set('printer.<operation>', …)` says. */
function answer<Result>(operation: string, args: unknown[], fallback: Result): Result {
  sandbox.record(`printer.${operation}`, ...args);
  return sandbox.read(`printer.${operation}`, fallback);
}

const SUCCESS: PrintResult = { success: true };
const PREVIEW: PreviewResult = { pngBase64: '', width: 576, height: 800, renderMs: 1 };
const DEVICES: { devices: PrinterDevice[] } = { devices: [] };

const operations: PrinterModule = {
  isBluetoothEnabled: async () => answer('isBluetoothEnabled', [], { enabled: true, available: true }),
  openBluetoothSettings: async () => answer('openBluetoothSettings', [], { opened: true }),
  getPairedDevices: async () => answer('getPairedDevices', [], DEVICES),
  discoverDevices: async () => answer('discoverDevices', [], DEVICES),
  connect: async (address) => answer('connect', [address], undefined),
  disconnect: async (address) => answer('disconnect', [address], undefined),
  getPoolStatus: async () =>
    answer('getPoolStatus', [], { connections: [], poolSize: 0, queueOutstanding: 0, queueBusy: false }),
  printSimpleTest: async (target) => answer('printSimpleTest', [target], SUCCESS),
  printBill: async (bill) => answer('printBill', [bill], SUCCESS),
  printKOT: async (kot) => answer('printKOT', [kot], SUCCESS),
  async printMultiKOT({ jobs }) {
    const all: MultiKotResult = { success: true, total: jobs.length, succeeded: jobs.length, failed: 0 };
    return answer('printMultiKOT', [{ jobs }], all);
  },
  previewBill: async (bill) => answer('previewBill', [bill], PREVIEW),
  previewKOT: async (kot) => answer('previewKOT', [kot], PREVIEW),
  saveQrKotNativeConfig: async (config) => answer('saveQrKotNativeConfig', [config], SUCCESS),
  setAppForeground: async (isInFront) => answer('setAppForeground', [isInFront], undefined),
  startNotificationKotPrint: async (request) => answer('startNotificationKotPrint', [request], SUCCESS),
  consumePendingQrNotificationAction: async () => answer('consumePendingQrNotificationAction', [], null),
};

/** `sandbox.set('printer.missing', ['printBill'])` plays a build that lacks operations. */
export const TavolexPrinter: PrinterModule = new Proxy(operations, {
  get(target, name: keyof PrinterModule) {
    return sandbox.read<string[]>('printer.missing', []).includes(name) ? undefined : target[name];
  },
});

export const setWorkerHooks = (hooks: unknown) => sandbox.record('printer.setWorkerHooks', hooks);

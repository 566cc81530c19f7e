import { appInfo } from '@/platform/appInfo';
import { dialogs } from '@/platform/dialogs';
import { links } from '@/platform/links';
import { permissions } from '@/platform/permissions';
import { isTcpPrinterAddress } from '@/platform/printer/address';
import type { PermissionName } from '@/platform/types';
import { isNativeAvailable, PrinterBridge } from './bridge';

/** "blocked": Android has said in this run of the app that it won't ask the user again. */
export type PrinterPermissionStatus = 'granted' | 'denied' | 'blocked' | 'unavailable';

const NEARBY_DEVICES_API_LEVEL = 31;

let isBlocked = false;

export const requiredRuntimePermissions = (): PermissionName[] =>
  appInfo.apiLevel >= NEARBY_DEVICES_API_LEVEL
    ? ['BLUETOOTH_SCAN', 'BLUETOOTH_CONNECT']
    : ['ACCESS_FINE_LOCATION'];

/** Only Bluetooth printers do, not those in the network. */
export const needsPermission = (address: string): boolean => !isTcpPrinterAddress(address);

export async function checkPermission(): Promise<boolean> {
  if (!isNativeAvailable()) return false;
  for (const name of requiredRuntimePermissions()) {
    if (!(await permissions.check(name))) return false;
  }
  isBlocked = false;
  return true;
}

export async function getPermissionStatus(): Promise<PrinterPermissionStatus> {
  if (!isNativeAvailable()) return 'unavailable';
  if (await checkPermission()) return 'granted';
  return isBlocked ? 'blocked' : 'denied';
}

/** Asks Android for what is missing. */
export async function requestPermission(): Promise<PrinterPermissionStatus> {
  if (!isNativeAvailable()) return 'unavailable';
  if (await checkPermission()) return 'granted';
  const answers = Object.values(await permissions.request(requiredRuntimePermissions()));
  if (answers.every((answer) => answer === 'granted')) {
    isBlocked = false;
    return 'granted';
  }
  if (!answers.includes('never_ask_again')) return 'denied';
  isBlocked = true;
  return 'blocked';
}

/** Asks for the permission and explains a refusal, unless silent. Resolves when the user has answered. */
export async function ensurePermission({ silent = false }: { silent?: boolean } = {}): Promise<boolean> {
  if (!isNativeAvailable()) return false;
  if (await checkPermission()) return true;
  if (silent) return false;
  if (isBlocked) {
    await explainBlocked('Nearby device access was disabled. Enable it in Settings to use printer features.');
    return false;
  }
  const status = await requestPermission();
  if (status === 'granted') return true;
  if (status === 'blocked') {
    await explainBlocked(
      'Permission disabled in settings. Open Settings to enable nearby devices for printing.',
    );
  } else {
    await dialogs.alert(
      'Printer access denied',
      'Printing is unavailable until nearby device access is granted.',
      [{ text: 'OK', style: 'cancel' }],
    );
  }
  return false;
}

const explainBlocked = (message: string) =>
  dialogs.alert('Printer permission blocked', message, [
    { text: 'Cancel', style: 'cancel' },
    { text: 'Open Settings', onPress: openAppSettings },
  ]);

export const openAppSettings = (): Promise<void> => links.openAppSettings().catch(() => undefined);

export async function isBluetoothEnabledForPrinter(): Promise<boolean> {
  const state = await PrinterBridge.isBluetoothEnabled().catch(() => null);
  return state?.enabled === true;
}

/** Nothing is asked when the app starts; looking clears the mark of an earlier refusal. */
export async function promptOnLaunchIfNeeded(): Promise<void> {
  await checkPermission();
}

/** Android's permission to find and reach Bluetooth printers. */
export const PrinterPermissionService = {
  checkPermission,
  getPermissionStatus,
  requestPermission,
  ensurePermission,
  openAppSettings,
  promptOnLaunchIfNeeded,
  isBluetoothEnabledForPrinter,
  requiredRuntimePermissions,
};

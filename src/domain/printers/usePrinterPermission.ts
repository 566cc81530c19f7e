import { useEffect, useState } from 'react';
import { appState } from '@/platform/appState';
import { isNativeAvailable } from './bridge';
import {
  checkPermission,
  ensurePermission,
  getPermissionStatus,
  isBluetoothEnabledForPrinter,
  openAppSettings,
  type PrinterPermissionStatus,
  requestPermission,
} from './permission';

interface PrinterAccess {
  status: PrinterPermissionStatus;
  btEnabled: boolean;
  loading: boolean;
}

/** What stands between this device and its Bluetooth printers; read anew whenever the app comes to the front. */
export function usePrinterPermission() {
  const [access, setAccess] = useState<PrinterAccess>({
    status: 'unavailable',
    btEnabled: false,
    loading: true,
  });

  const refresh = () => readAccess(setAccess);
  useEffect(() => {
    void readAccess(setAccess);
    return appState.subscribe((state) => {
      if (state === 'active') void readAccess(setAccess);
    });
  }, []);

  /** Asks for the permission, or opens the settings when Android won't ask any more. */
  const grantAccess = async (): Promise<PrinterPermissionStatus> => {
    if (!(await checkPermission()) && access.status === 'blocked') {
      await openAppSettings();
      return 'blocked';
    }
    const status = await requestPermission();
    await refresh();
    return status;
  };

  return { ...access, refresh, grantAccess, openSettings: openAppSettings, ensure: ensurePermission };
}

type Update = (change: (access: PrinterAccess) => PrinterAccess) => void;

async function readAccess(update: Update): Promise<void> {
  if (isNativeAvailable()) update((access) => ({ ...access, loading: true }));
  const [status, btEnabled] = await Promise.all([getPermissionStatus(), isBluetoothEnabledForPrinter()]);
  update(() => ({ status, btEnabled, loading: false }));
}

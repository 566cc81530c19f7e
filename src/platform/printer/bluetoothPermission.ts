import { appInfo } from '@/platform/appInfo';
import { permissions } from '@/platform/permissions';
import type { PermissionName } from '@/platform/types';

/** Below this level Android asks for the permission to see the location instead, and only for a scan. */
const NEARBY_DEVICES_API_LEVEL = 31;

function requiredPermissions(purpose: 'link' | 'scan'): PermissionName[] {
  if (appInfo.apiLevel < NEARBY_DEVICES_API_LEVEL) return purpose === 'scan' ? ['ACCESS_FINE_LOCATION'] : [];
  return purpose === 'scan' ? ['BLUETOOTH_SCAN', 'BLUETOOTH_CONNECT'] : ['BLUETOOTH_CONNECT'];
}

/** Android ends an app that calls the radio without permission, so this comes first. */
export async function requireBluetoothPermission(purpose: 'link' | 'scan'): Promise<void> {
  for (const name of requiredPermissions(purpose)) {
    if (!(await permissions.check(name))) throw new Error('Bluetooth permission not granted');
  }
}

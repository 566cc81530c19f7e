import { isSideLoadingEnabledAsync } from 'expo-device';
import { File } from 'expo-file-system';
import { startActivityAsync } from 'expo-intent-launcher';
import { isStoreChannel } from '../../buildSettings';
import { appInfo } from './appInfo';
import type { Installer } from './types';

const FLAG_GRANT_READ_URI_PERMISSION = 0x00000001;

/*
 * The system's page must open within the app's own task. In a task of its own it would report back before the library
 * listens, and no further page would ever open.
 */
export const installer: Installer = {
  available: () => !isStoreChannel(appInfo.channel),
  async installApk(fileUri) {
    await startActivityAsync('android.intent.action.VIEW', {
      data: new File(fileUri).contentUri,
      type: 'application/vnd.android.package-archive',
      flags: FLAG_GRANT_READ_URI_PERMISSION,
    });
  },
  canInstallPackages: () => isSideLoadingEnabledAsync(),
  async openInstallPermissionSettings() {
    await startActivityAsync('android.settings.MANAGE_UNKNOWN_APP_SOURCES', {
      data: `package:${appInfo.packageName}`,
    });
  },
};

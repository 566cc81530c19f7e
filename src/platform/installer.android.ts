import { isSideLoadingEnabledAsync } from 'expo-device';
import { File } from 'expo-file-system';
import { startActivityAsync } from 'expo-intent-launcher';
import { isStoreChannel } from '../../buildSettings';
import { appInfo } from './appInfo';
import type { Installer } from './types';

const FLAG_GRANT_READ_URI_PERMISSION = 0x00000001;
/** With it the call returns once the other app has started, not when the user comes back from it. */
const FLAG_ACTIVITY_NEW_TASK = 0x10000000;

export const installer: Installer = {
  available: () => !isStoreChannel(appInfo.channel),
  async installApk(fileUri) {
    await startActivityAsync('android.intent.action.VIEW', {
      data: new File(fileUri).contentUri,
      type: 'application/vnd.android.package-archive',
      flags: FLAG_GRANT_READ_URI_PERMISSION | FLAG_ACTIVITY_NEW_TASK,
    });
  },
  canInstallPackages: () => isSideLoadingEnabledAsync(),
  async openInstallPermissionSettings() {
    await startActivityAsync('android.settings.MANAGE_UNKNOWN_APP_SOURCES', {
      data: `package:${appInfo.packageName}`,
      flags: FLAG_ACTIVITY_NEW_TASK,
    });
  },
};

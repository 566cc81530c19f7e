/*
 * Answers the installer's questions from sandbox switches and records its other calls there, so
 * nothing is installed in a browser.
 */
import { sandbox } from './sandbox';
import type { Installer } from './types';

/** Absent until `sandbox.set('installer.available', true)`. */
export const installer: Installer = {
  available: () => sandbox.read('installer.available', false),
  installApk: async (fileUri) => sandbox.record('installer.installApk', fileUri),
  async canInstallPackages() {
    sandbox.record('installer.canInstallPackages');
    // Granted by default, so a refusal has to be switched on.
    return sandbox.read('installer.canInstallPackages', true);
  },
  openInstallPermissionSettings: async () => sandbox.record('installer.openInstallPermissionSettings'),
};

import { isPlayStoreDistribution } from '@/domain/support/contacts';
import { installer } from '@/platform/installer';

/* Android's own installer, which also refuses a package that somebody else has signed. */

export const isApkInstallerAvailable = (): boolean => !isPlayStoreDistribution() && installer.available();

export async function canInstallPackages(): Promise<boolean> {
  if (!isApkInstallerAvailable()) return false;
  return installer.canInstallPackages().then(Boolean, () => false);
}

/** The system page on which the user allows this app to install packages. */
export async function openInstallPermissionSettings(): Promise<void> {
  if (isApkInstallerAvailable()) await installer.openInstallPermissionSettings();
}

/** Resolves when the user comes back from the installer. */
export async function launchApkInstaller(path: string): Promise<void> {
  if (!isApkInstallerAvailable()) throw new Error('APK installer not available on this device');
  await installer.installApk(/^[a-z]+:\/\//i.test(path) ? path : `file://${path}`);
}

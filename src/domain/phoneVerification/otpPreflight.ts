import { appInfo } from '@/platform/appInfo';
import { phoneAuth } from '@/platform/phoneAuth';

export interface PlayServicesStatus {
  isAvailable: boolean;
  statusMessage: string;
}

export interface ShaRegistrationStatus {
  /** The certificate that signed this build is registered with the verification service. */
  canUseInAppOtp: boolean;
  remediation?: string;
}

/** A diagnostic that is missing or fails gives no answer: null. */
async function ask<T>(question: (() => Promise<T>) | undefined): Promise<T | null> {
  try {
    return (await question?.()) ?? null;
  } catch {
    return null;
  }
}

export const getPlayServicesStatus = (): Promise<PlayServicesStatus | null> =>
  ask(phoneAuth.diagnostics.getPlayServicesStatus);

export const getFirebaseShaStatus = (): Promise<ShaRegistrationStatus | null> =>
  ask(phoneAuth.diagnostics.getShaRegistrationStatus);

/** The same as `getFirebaseShaStatus`: it refuses nobody. */
export const assertFirebaseShaRegistered = getFirebaseShaStatus;

export const isAndroidEmulator = async (): Promise<boolean> =>
  (await ask(phoneAuth.diagnostics.isLikelyEmulator)) ?? !appInfo.isDevice;

export async function assertPlayServicesForOtp(): Promise<PlayServicesStatus | null> {
  const status = await getPlayServicesStatus();
  if (!status || status.isAvailable) return status;
  throw new Error(
    status.statusMessage === 'SERVICE_VERSION_UPDATE_REQUIRED'
      ? 'Please update Google Play Services from the Play Store, then try OTP again.'
      : 'Google Play Services is required for in-app OTP. Update Play Services or use a device with the Play Store installed.',
  );
}

/** Fails, with the reason for the user, on a device that can't verify a number inside the app. */
export async function assertInAppOtpAllowed(): Promise<PlayServicesStatus | null> {
  if (await isAndroidEmulator()) {
    throw new Error(
      'Phone OTP cannot run on the Android emulator — the "verify you are not a robot" browser screen is blocked. Use a physical phone with Google Play, or sign in with email on the emulator.',
    );
  }
  const playServices = await assertPlayServicesForOtp();
  const registration = await getFirebaseShaStatus();
  if (registration && !registration.canUseInAppOtp) {
    throw new Error(
      registration.remediation ||
        'In-app OTP is unavailable on this device. Update Google Play Services, or install the app from the Play Store. Browser verification is not supported.',
    );
  }
  return playServices;
}

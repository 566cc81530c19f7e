/*
 * Adds facts about the app and the device to what is logged about phone verification. A failure is
 * classified first, and the result is both logged and handed back, so the caller takes the user's
 * text from the same call.
 */
import { appInfo } from '@/platform/appInfo';
import { devLog } from '@/platform/telemetry';
import { classifyFirebaseOtpError, type OtpErrorInfo } from './otpErrors';

export interface OtpDiagnosticContext {
  platform: 'android';
  isDevice: boolean;
  isEmulator: boolean;
  deviceName: string | null;
  appVersion: string;
  buildNumber: string;
  packageName: string | null;
}

/**
 * Read anew for each log entry. An empty version becomes "unknown", and a version code of 0 gives
 * way to the native build.
 */
export function collectOtpDiagnosticContext(): OtpDiagnosticContext {
  return {
    platform: 'android',
    isDevice: appInfo.isDevice,
    isEmulator: !appInfo.isDevice,
    deviceName: appInfo.deviceName,
    appVersion: appInfo.version || 'unknown',
    buildNumber: String(appInfo.versionCode || appInfo.nativeBuild),
    packageName: appInfo.packageName,
  };
}

/** Where a log of verification attempts would be written; the app as it is built keeps none. */
export function logOtpAttempt(stage: 'send' | 'confirm', details: object): void {
  devLog(stage, details, collectOtpDiagnosticContext());
}

export function logOtpFailure(stage: 'send' | 'confirm', error: unknown): OtpErrorInfo {
  const info = classifyFirebaseOtpError(error);
  logOtpAttempt(stage, { error: info });
  return info;
}

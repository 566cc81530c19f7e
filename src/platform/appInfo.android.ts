/*
 * Spreads the packed settings first, so that what the installed Android package and the device
 * report replaces any packed field of the same name.
 */
import * as Application from 'expo-application';
import * as Device from 'expo-device';
import { packedSettings } from './packedSettings';
import type { AppInfo } from './types';

export const appInfo: AppInfo = {
  ...packedSettings,
  nativeVersion: Application.nativeApplicationVersion,
  nativeBuild: Application.nativeBuildVersion,
  packageName: Application.applicationId,
  apiLevel: Device.platformApiLevel ?? 0,
  isDevice: Device.isDevice,
  deviceName: Device.deviceName,
};

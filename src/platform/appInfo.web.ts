import Constants from 'expo-constants';
import { packedSettings } from './packedSettings';
import { sandbox } from './sandbox';
import type { AppInfo } from './types';

/** A browser stands in for a current Android device, so that permissions are asked for as there. */
const ANDROID_API_LEVEL = 36;

export const appInfo: AppInfo = {
  ...packedSettings,
  apiUrl: packedSettings.apiUrl || window.location.origin,
  channel: sandbox.read('appInfo.channel', packedSettings.channel),
  nativeVersion: packedSettings.version,
  nativeBuild: String(packedSettings.versionCode),
  packageName: Constants.expoConfig?.android?.package ?? null,
  apiLevel: sandbox.read('appInfo.apiLevel', ANDROID_API_LEVEL),
  isDevice: true,
  deviceName: 'Browser',
};

// Lets this file import TypeScript: the configuration reader compiles only the file itself.
import 'tsx/cjs';
import { readFileSync } from 'node:fs';
import type { ExpoConfig } from 'expo/config';
import { AndroidConfig, withGradleProperties } from 'expo/config-plugins';
import { isStoreChannel, readBuildSettings } from './buildSettings';
import { withLargeHeap } from './plugins/largeHeap';
import { withoutDeviceTransfer } from './plugins/noDeviceTransfer';
import { withReleaseSigning } from './plugins/releaseSigning';
import { withTcpSocketThreads } from './plugins/tcpSocketThreads';

const { pushServicesFile, ...settings } = readBuildSettings(process.env);

const branding = (file: string) => `./assets/branding/${file}`;

/** The app reads from the push service's file what it is called there. */
function readPushIdentifiers(file: string) {
  const { project_info: project, client } = JSON.parse(readFileSync(file, 'utf8'));
  return {
    project: project.project_id,
    app: client[0].client_info.mobilesdk_app_id,
    sender: project.project_number,
  };
}

const config: ExpoConfig = {
  name: 'TAVOLEX POS',
  slug: 'tavolex-pos',
  scheme: 'tavolex',
  version: settings.version,
  platforms: ['android', 'web'],
  orientation: 'default',
  icon: branding('app-icon.png'),
  android: {
    package: 'com.tavolex.pos',
    versionCode: settings.versionCode,
    adaptiveIcon: {
      foregroundImage: branding('adaptive-icon.png'),
      monochromeImage: branding('adaptive-icon-monochrome.png'),
      backgroundColor: '#f0f9ff',
    },
    googleServicesFile: pushServicesFile || undefined,
    config: settings.mapsKey ? { googleMaps: { apiKey: settings.mapsKey } } : undefined,
    // A restored copy would send sales a second time that have long been booked.
    allowBackup: false,
    // The libraries declare what they need; these are the app's own.
    permissions: [
      'android.permission.BLUETOOTH_SCAN',
      'android.permission.BLUETOOTH_CONNECT',
      'android.permission.POST_NOTIFICATIONS',
      'android.permission.VIBRATE',
      ...(isStoreChannel(settings.channel) ? [] : ['android.permission.REQUEST_INSTALL_PACKAGES']),
    ],
    // Declared by libraries and the project template; nothing in the app uses them.
    blockedPermissions: [
      'android.permission.CAMERA',
      'android.permission.RECORD_AUDIO',
      'android.permission.SYSTEM_ALERT_WINDOW',
    ],
  },
  web: { output: 'single', bundler: 'metro', favicon: branding('favicon.png') },
  plugins: [
    'expo-asset',
    'expo-font',
    [
      'expo-splash-screen',
      {
        image: branding('tavolex-new-logo.png'),
        imageWidth: 140,
        resizeMode: 'contain',
        backgroundColor: '#0284c7',
      },
    ],
    ['expo-secure-store', { configureAndroidBackup: false }],
    [
      'expo-notifications',
      {
        icon: branding('notification-icon.png'),
        color: '#0284c7',
        sounds: ['./assets/sounds/new_order.wav'],
      },
    ],
    'expo-location',
    ['expo-image-picker', { cameraPermission: false, microphonePermission: false }],
    [
      'expo-audio',
      // Background playback would add a media service.
      { microphonePermission: false, recordAudioAndroid: false, enableBackgroundPlayback: false },
    ],
    [
      'expo-build-properties',
      {
        android: {
          compileSdkVersion: 36,
          targetSdkVersion: 36,
          minSdkVersion: 24,
          // Only a development build talks to a server without encryption.
          usesCleartextTraffic: settings.apiUrl.startsWith('http:'),
          // Without these Android says of every other app that it isn't there.
          manifestQueries: {
            package: ['com.whatsapp', 'com.whatsapp.w4b'],
            intent: ['whatsapp', 'tel', 'mailto', 'https'].map((scheme) => ({
              action: 'VIEW',
              data: { scheme },
            })),
          },
        },
      },
    ],
  ],
  experiments: { reactCompiler: true },
  // Left out without a push service: a null would come out of the build as an object.
  extra: { settings, ...(pushServicesFile && { push: readPushIdentifiers(pushServicesFile) }) },
};

/** The key-value store holds 6 MB unless told otherwise: too little for a day of waiting sales and a large menu. */
export default withGradleProperties(
  withoutDeviceTransfer(withLargeHeap(withReleaseSigning(withTcpSocketThreads(config)))),
  (project) => {
    AndroidConfig.BuildProperties.updateAndroidBuildProperty(
      project.modResults,
      'AsyncStorage_db_size_in_MB',
      '64',
    );
    return project;
  },
);

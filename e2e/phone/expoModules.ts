/*
 * Builds the answers, by module and member, that `NativeModules` looks up when the script uses
 * Expo's native half. Plain values are handed out as they stand, while functions run with the
 * script's arguments and its `this`. Stored secrets go to the map of the `Phone`, so they belong
 * to the phone and not to one run of the app.
 */
import { randomUUID } from 'node:crypto';
import { readFileSync } from 'node:fs';
import path from 'node:path';
import { root } from '../../scripts/run';
import type { Answers } from './nativeModules';
import type { Phone } from './phone';
import type { RunningApp } from './runningApp';

/** The one photo on the phone. */
const photo = path.join(root, 'assets/branding/app-icon.png');

const FLAG_ACTIVITY_NEW_TASK = 0x10000000;

/** What Expo's native modules answer. All others answer nothing. */
export const expoModules = (app: RunningApp, { config, secureStore, assets }: Phone): Answers => ({
  ExponentConstants: { manifest: config },
  ExpoCrypto: { randomUUID },
  ExpoTaskManager: { EVENT_NAME: 'TaskManager.executeTask' },
  ExpoPushTokenManager: { getDevicePushTokenAsync: async () => 'phone-token' },
  ExpoNotificationPermissionsModule: { requestPermissionsAsync: async () => ({ status: 'granted' }) },
  ExpoIntentLauncher: {
    /**
     * A page of another app answers when the user comes back. A page in a task of its own answers at once, before anybody
     * listens.
     */
    startActivity: (_action: string, { flags = 0 }: { flags?: number }) =>
      new Promise<void>((resolve) => {
        // With the flag set the promise stays pending, so nothing after an `await` of it would
        // run. Without flags, 0 & 0x10000000 is 0 and it resolves at once.
        if (!(flags & FLAG_ACTIVITY_NEW_TASK)) resolve();
      }),
  },
  ExpoAsset: { downloadAsync: async (_name: string, hash: string) => path.join(assets, hash) },
  FileSystem: {
    cacheDirectory: 'file:///cache/',
    documentDirectory: 'file:///files/',
    exists: true,
    info: () => ({ exists: true, size: 1000 }),
    pause: async () => ({ resumeData: 'rest' }),
    async bytes(this: { uri: string }) {
      return app.toBytes(readFileSync(this.uri));
    },
  },
  ExponentImagePicker: {
    requestMediaLibraryPermissionsAsync: async () => ({ granted: true }),
    launchImageLibraryAsync: async () => ({ assets: [{ uri: photo, width: 800, height: 600 }] }),
  },
  ExpoImageManipulator: {
    // Hands back the object it was called on, so that rendering and saving can be chained to it;
    // the saved picture is the unchanged photo.
    manipulate(this: object) {
      return this;
    },
    async renderAsync(this: object) {
      return this;
    },
    saveAsync: async () => ({ uri: photo }),
  },
  ExpoSecureStore: {
    // A `Map` gives undefined for an unknown key, the script gets null.
    getValueWithKeyAsync: async (key: string) => secureStore.get(key) ?? null,
    setValueWithKeyAsync: async (text: string, key: string) => void secureStore.set(key, text),
    deleteValueWithKeyAsync: async (key: string) => void secureStore.delete(key),
  },
});

import { randomUUID } from 'node:crypto';
import { readFileSync } from 'node:fs';
import path from 'node:path';
import type { Answers } from './nativeModules';
import type { Phone } from './phone';
import type { RunningApp } from './runningApp';

/** What Expo's native modules answer. All others answer nothing. */
export const expoModules = (app: RunningApp, { config, secureStore, assets }: Phone): Answers => ({
  ExponentConstants: { manifest: config },
  ExpoCrypto: { randomUUID },
  ExpoTaskManager: { EVENT_NAME: 'TaskManager.executeTask' },
  ExpoPushTokenManager: { getDevicePushTokenAsync: async () => 'phone-token' },
  ExpoNotificationPermissionsModule: { requestPermissionsAsync: async () => ({ status: 'granted' }) },
  ExpoAsset: { downloadAsync: async (_name: string, hash: string) => path.join(assets, hash) },
  FileSystem: {
    cacheDirectory: 'file:///cache/',
    documentDirectory: 'file:///files/',
    async bytes(this: { uri: string }) {
      return app.toBytes(readFileSync(this.uri));
    },
  },
  ExpoSecureStore: {
    getValueWithKeyAsync: async (key: string) => secureStore.get(key) ?? null,
    setValueWithKeyAsync: async (text: string, key: string) => void secureStore.set(key, text),
    deleteValueWithKeyAsync: async (key: string) => void secureStore.delete(key),
  },
});

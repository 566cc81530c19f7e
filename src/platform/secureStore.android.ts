/*
 * Keeps texts by key in Expo's SecureStore; reading, writing and removing share one options
 * object, so their settings can't drift apart.
 */
import * as SecureStore from 'expo-secure-store';
import type { SecureStore as SecureStoreModule } from './types';

const options: SecureStore.SecureStoreOptions = { keychainAccessible: SecureStore.AFTER_FIRST_UNLOCK };

export const secureStore: SecureStoreModule = {
  get: (key) => SecureStore.getItemAsync(key, options),
  set: (key, text) => SecureStore.setItemAsync(key, text, options),
  remove: (key) => SecureStore.deleteItemAsync(key, options),
};

/*
 * Connects the app to Expo's push library on Android: permission, device token and news of a
 * replaced token. `getToken` and `onToken` share `knownToken`, which tells a new token from one
 * the app already has.
 */
import { addPushTokenListener, getDevicePushTokenAsync, requestPermissionsAsync } from 'expo-notifications';
import { pushIdentifiers } from './packedSettings';
import { recipients } from './pushDelivery';
import type { Push } from './types';

let knownToken: string | null = null;

export const push: Push = {
  available: () => pushIdentifiers !== null,
  ...recipients,
  identifiers: pushIdentifiers,
  requestPermission: async () => (await requestPermissionsAsync()).status,
  async getToken() {
    knownToken = String((await getDevicePushTokenAsync()).data ?? '');
    return knownToken;
  },
  onToken(listener) {
    const subscription = addPushTokenListener(({ data }) => {
      // The library reports every token that it fetches, also one that `getToken` is just about to return.
      if (knownToken === null || data === knownToken) return;
      // Stored before the listener runs, so a second report of the same token is dropped.
      knownToken = String(data);
      listener(knownToken);
    });
    return () => subscription.remove();
  },
};

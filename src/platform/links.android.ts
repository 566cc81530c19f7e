/*
 * Passes links to the system; a failed check counts as false, while a failed opening reaches the
 * caller.
 */
import { Linking } from 'react-native';
import type { Links } from './types';

export const links: Links = {
  canOpen: (url) => Linking.canOpenURL(url).catch(() => false),
  open: async (url) => void (await Linking.openURL(url)),
  openAppSettings: () => Linking.openSettings(),
};

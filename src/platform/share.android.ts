/*
 * Opens a share sheet through React Native for texts and through expo-sharing for files.
 */
import * as Sharing from 'expo-sharing';
import { Share as Sheet } from 'react-native';
import type { Share } from './types';

export const share: Share = {
  async text({ title, message, url }) {
    // Android's share sheet takes no address beside the message.
    const complete = url && !message.includes(url) ? `${message}\n${url}` : message;
    const { action } = await Sheet.share({ title, message: complete }, { dialogTitle: title });
    // On Android React Native reports every sheet as shared, even a dismissed one, so 'shared'
    // doesn't prove that anything was sent.
    return action === Sheet.dismissedAction ? 'dismissed' : 'shared';
  },
  fileAvailable: () => Sharing.isAvailableAsync(),
  file: (uri, options) => Sharing.shareAsync(uri, options),
};

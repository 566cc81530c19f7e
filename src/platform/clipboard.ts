/*
 * Copies text, and rejects when the library answers that it could not.
 */
import { setStringAsync } from 'expo-clipboard';
import type { Clipboard } from './types';

export const clipboard: Clipboard = {
  async setText(text) {
    if (!(await setStringAsync(text))) throw new Error('Could not copy');
  },
};

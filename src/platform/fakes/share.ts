/*
 * Notes what would be shared and opens no share sheet; by default the text counts as shared and
 * file sharing as available.
 */
import { sandbox } from '../sandbox';
import type { Share } from '../types';

export const share: Share = {
  async text(content) {
    sandbox.record('share.text', content);
    return sandbox.read<'shared' | 'dismissed'>('share.text', 'shared');
  },
  async fileAvailable() {
    sandbox.record('share.fileAvailable');
    return sandbox.read('share.fileAvailable', true);
  },
  file: async (uri, options) => sandbox.record('share.file', uri, options),
};

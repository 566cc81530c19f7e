/*
 * Records each call in the sandbox, which also supplies the answers for texts and availability,
 * while a file becomes a browser download.
 */
import { readBlob } from './browserBlobs';
import { sandbox } from './sandbox';
import type { Share } from './types';

export const share: Share = {
  async text(content) {
    sandbox.record('share.text', content);
    return sandbox.read<'shared' | 'dismissed'>('share.text', 'shared');
  },
  async fileAvailable() {
    sandbox.record('share.fileAvailable');
    return sandbox.read('share.fileAvailable', true);
  },
  async file(uri, options) {
    sandbox.record('share.file', uri, options);
    const address = URL.createObjectURL(await readBlob(uri));
    const link = document.createElement('a');
    link.href = address;
    link.download = uri.split('/').pop() || 'file';
    link.click();
    // The browser reads the address after this call has returned.
    setTimeout(() => URL.revokeObjectURL(address), 60_000);
  },
};

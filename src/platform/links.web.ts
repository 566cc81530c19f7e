import { sandbox } from './sandbox';
import type { Links } from './types';

export const links: Links = {
  async canOpen(url) {
    sandbox.record('links.canOpen', url);
    return sandbox.read('links.canOpen', true);
  },
  async open(url) {
    sandbox.record('links.open', url);
    // Other kinds of link belong to apps that a test bed doesn't have: noted, and taken as opened.
    if (/^https?:/i.test(url)) window.open(url, '_blank', 'noopener');
  },
  openAppSettings: async () => sandbox.record('links.openAppSettings'),
};

/*
 * Notes links instead of opening them; `canOpen` says true unless a test sets another answer.
 */
import { sandbox } from '../sandbox';
import type { Links } from '../types';

export const links: Links = {
  async canOpen(url) {
    sandbox.record('links.canOpen', url);
    return sandbox.read('links.canOpen', true);
  },
  open: async (url) => sandbox.record('links.open', url),
  openAppSettings: async () => sandbox.record('links.openAppSettings'),
};

import { sandbox } from './sandbox';
import type { SecureStore } from './types';

const PREFIX = 'secure:';

/** The browser build is a test bed: nothing here is secure. */
export const secureStore: SecureStore = {
  async get(key) {
    sandbox.record('secureStore.get', key);
    return localStorage.getItem(PREFIX + key);
  },
  async set(key, text) {
    sandbox.record('secureStore.set', key, text);
    localStorage.setItem(PREFIX + key, text);
  },
  async remove(key) {
    sandbox.record('secureStore.remove', key);
    localStorage.removeItem(PREFIX + key);
  },
};

/*
 * Keeps texts by key in a sandbox memory of their own and notes each call with its arguments; an
 * absent key reads as null.
 */
import { sandbox } from '../sandbox';
import type { SecureStore } from '../types';

const texts = sandbox.memory<string>('secureStore');

export const secureStore: SecureStore = {
  async get(key) {
    sandbox.record('secureStore.get', key);
    return texts.get(key) ?? null;
  },
  async set(key, text) {
    sandbox.record('secureStore.set', key, text);
    texts.set(key, text);
  },
  async remove(key) {
    sandbox.record('secureStore.remove', key);
    texts.delete(key);
  },
};

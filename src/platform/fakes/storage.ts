/*
 * Keeps texts by key in a sandbox memory separate from that of the secure store. Single and bulk
 * methods work on the same entries, and each notes its call before it acts.
 */
import { sandbox } from '../sandbox';
import type { Storage } from '../types';

const texts = sandbox.memory<string>('storage');

export const storage: Storage = {
  async getItem(key) {
    sandbox.record('storage.getItem', key);
    return texts.get(key) ?? null;
  },
  async setItem(key, text) {
    sandbox.record('storage.setItem', key, text);
    texts.set(key, text);
  },
  async multiSet(entries) {
    sandbox.record('storage.multiSet', entries);
    // Entries are applied in order, so a key given twice ends with its last text.
    for (const [key, text] of entries) texts.set(key, text);
  },
  async removeItem(key) {
    sandbox.record('storage.removeItem', key);
    texts.delete(key);
  },
  async getAllKeys() {
    sandbox.record('storage.getAllKeys');
    return [...texts.keys()];
  },
  async multiRemove(keys) {
    sandbox.record('storage.multiRemove', keys);
    for (const key of keys) texts.delete(key);
  },
};

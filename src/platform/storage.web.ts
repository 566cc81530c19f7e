import type { Storage } from './types';

export const storage: Storage = {
  getItem: async (key) => localStorage.getItem(key),
  setItem: async (key, text) => localStorage.setItem(key, text),
  async multiSet(texts) {
    const before = texts.map(([key]) => [key, localStorage.getItem(key)] as const);
    try {
      for (const [key, text] of texts) localStorage.setItem(key, text);
    } catch (error) {
      // The browser has no room left. The new texts are removed first, or the old ones would not fit again.
      for (const [key] of before) localStorage.removeItem(key);
      for (const [key, text] of before) if (text !== null) localStorage.setItem(key, text);
      throw error;
    }
  },
  removeItem: async (key) => localStorage.removeItem(key),
  getAllKeys: async () => Object.keys(localStorage),
  async multiRemove(keys) {
    for (const key of keys) localStorage.removeItem(key);
  },
};

import AsyncStorage from '@react-native-async-storage/async-storage';
import type { Storage } from './types';

export const storage: Storage = {
  async getItem(key) {
    try {
      return await AsyncStorage.getItem(key);
    } catch (error) {
      // A text above 2 MB can be written and never read back. Whoever waits for it would wait for good.
      if (/CursorWindow/.test(String(error))) return null;
      throw error;
    }
  },
  setItem: (key, text) => AsyncStorage.setItem(key, text),
  // One transaction.
  multiSet: (texts) => AsyncStorage.multiSet(texts.map(([key, text]) => [key, text])),
  removeItem: (key) => AsyncStorage.removeItem(key),
  getAllKeys: async () => [...(await AsyncStorage.getAllKeys())],
  multiRemove: (keys) => AsyncStorage.multiRemove([...keys]),
};

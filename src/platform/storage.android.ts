import AsyncStorage from '@react-native-async-storage/async-storage';
import type { Storage } from './types';

export const storage: Storage = {
  async getItem(key) {
    try {
      return await AsyncStorage.getItem(key);
    } catch (error) {
      // The store writes texts above 2 MB but can never read them back. Such a text counts as missing: otherwise whoever
      // needs it would wait for ever.
      if (/CursorWindow/.test(String(error))) return null;
      throw error;
    }
  },
  setItem: (key, text) => AsyncStorage.setItem(key, text),
  // All texts in one transaction: either all are stored or none.
  multiSet: (texts) => AsyncStorage.multiSet(texts.map(([key, text]) => [key, text])),
  removeItem: (key) => AsyncStorage.removeItem(key),
  getAllKeys: async () => [...(await AsyncStorage.getAllKeys())],
  multiRemove: (keys) => AsyncStorage.multiRemove([...keys]),
};

import type { PersistStorage } from 'zustand/middleware';
import { storage } from '@/platform/storage';
import { devWarn } from '@/platform/telemetry';

/**
 * Where persisted stores keep their fields. What can't be read counts as nothing stored: the store would never be ready
 * otherwise, and what waits for it would wait for ever. A write that fails leaves the earlier text on the device; the
 * store itself has changed already, so nobody waits for the write and nobody could handle its rejection.
 */
export const deviceStorage = <Fields>(): PersistStorage<Fields> => ({
  getItem: async (key) => {
    try {
      return JSON.parse((await storage.getItem(key)) ?? 'null');
    } catch (error) {
      devWarn(`Could not read ${key}`, error);
      return null;
    }
  },
  setItem: (key, fields) =>
    storage.setItem(key, JSON.stringify(fields)).catch((error) => devWarn(`Could not store ${key}`, error)),
  removeItem: storage.removeItem,
});

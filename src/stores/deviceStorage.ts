import { createJSONStorage } from 'zustand/middleware';
import { storage } from '@/platform/storage';
import { devWarn } from '@/services/telemetry';

/**
 * Where persisted stores keep their fields. A write that fails leaves the earlier text on the device; the store itself
 * has changed already, so nobody waits for the write and nobody could handle its rejection.
 */
export const deviceStorage = <Fields>() =>
  createJSONStorage<Fields>(() => ({
    getItem: storage.getItem,
    setItem: (key, text) =>
      storage.setItem(key, text).catch((error) => devWarn(`Could not store ${key}`, error)),
    removeItem: storage.removeItem,
  }));

import type { PersistOptions, PersistStorage } from 'zustand/middleware';
import { storage } from '@/platform/storage';
import { devWarn } from '@/platform/telemetry';
import { pause } from '@/utils/pause';
import { isRecord, type UnknownRecord } from '@/utils/serverValues';

/** The device's store can be busy for a moment, most of all while the app starts. */
const PAUSES_MS = [50, 200, 800, 2_000];

async function readPatiently(key: string): Promise<string | null> {
  for (const pauseMs of PAUSES_MS) {
    try {
      return await storage.getItem(key);
    } catch {
      await pause(pauseMs);
    }
  }
  return storage.getItem(key);
}

/**
 * Where persisted stores keep their fields. What can't be read counts as nothing stored: the store would never be ready
 * otherwise, and what waits for it would wait for ever. But then nothing is written either, so that the next start finds
 * what is there. A write that fails leaves the earlier text on the device; the store itself has changed already, so nobody
 * waits for the write and nobody could handle its rejection.
 */
function deviceStorage<Fields>(): PersistStorage<Fields> {
  let isRead = false;
  return {
    async getItem(key) {
      try {
        const text = await readPatiently(key);
        isRead = true;
        const stored: unknown = JSON.parse(text ?? 'null');
        // Without its version number: the fields that a later version has left here count like those of an earlier one.
        return isRecord(stored) && isRecord(stored.state) ? { state: stored.state as Fields } : null;
      } catch (error) {
        devWarn(`Could not read ${key}`, error);
        return null;
      }
    },
    async setItem(key, fields) {
      if (!isRead) return;
      await storage
        .setItem(key, JSON.stringify(fields))
        .catch((error) => devWarn(`Could not store ${key}`, error));
    },
    removeItem: storage.removeItem,
  };
}

/** Whether a stored value can stand where `sample` stands. Of null nobody can tell what else may be there. */
function isLike(value: unknown, sample: unknown): boolean {
  if (value === undefined) return false;
  if (sample === null || sample === undefined) return true;
  if (Array.isArray(sample)) return Array.isArray(value);
  return value !== null && !Array.isArray(value) && typeof value === typeof sample;
}

/** The stored fields that have the type of their samples. */
export const fieldsLike = <Fields extends object>(stored: unknown, samples: Fields): Partial<Fields> =>
  Object.fromEntries(
    Object.entries(samples).flatMap(([name, sample]) => {
      const value = isRecord(stored) ? stored[name] : undefined;
      return isLike(value, sample) ? [[name, value]] : [];
    }),
  ) as Partial<Fields>;

/** For `persist`: keeps the fields named in `defaults`, whichever version of the app has stored them. */
export const keptFields = <State extends Fields, Fields extends object>(
  name: string,
  defaults: Fields,
): Pick<PersistOptions<State, Fields>, 'name' | 'storage' | 'partialize' | 'merge'> => ({
  name,
  storage: deviceStorage<Fields>(),
  partialize: (state) =>
    Object.fromEntries(
      Object.keys(defaults).map((field) => [field, (state as UnknownRecord)[field]]),
    ) as Fields,
  merge: (stored, state) => ({ ...state, ...fieldsLike(stored, defaults) }),
});

import { storage } from '@/platform/storage';
import { devWarn } from '@/platform/telemetry';
import { isRecord } from '@/utils/serverValues';

const DAY_MS = 86_400_000;
const LONGEST_LIST = 400;

/** Remembers on the device for a day what has been done, so that it isn't done again after a restart either. */
interface DailyOnce {
  /** Reads what the device remembers; the first call decides for the run of the app. */
  load(): Promise<void>;
  /** Whether the key was claimed within the last day, as far as it has been read. */
  isClaimed(key: string): boolean;
  /** True for the first to ask. */
  claim(key: string): Promise<boolean>;
}

export function dailyOnce(storageKey: string): DailyOnce {
  /** When each key was claimed, in milliseconds since the epoch. */
  let claims = new Map<string, number>();
  let loading: Promise<void> | null = null;

  async function read(): Promise<void> {
    try {
      const stored: unknown = JSON.parse((await storage.getItem(storageKey)) ?? 'null');
      if (isRecord(stored)) claims = new Map(Object.entries(stored).map(([key, at]) => [key, Number(at)]));
    } catch (error) {
      // At worst something is announced a second time.
      devWarn(`Could not read ${storageKey}`, error);
    }
  }

  const isClaimed = (key: string) => Date.now() - (claims.get(key) ?? 0) < DAY_MS;

  function load(): Promise<void> {
    loading ??= read();
    return loading;
  }

  return {
    load,
    isClaimed,
    async claim(key) {
      await load();
      if (isClaimed(key)) return false;
      claims.set(key, Date.now());
      const newest = [...claims]
        .filter(([known]) => isClaimed(known))
        .sort(([, a], [, b]) => b - a)
        .slice(0, LONGEST_LIST);
      claims = new Map(newest);
      storage
        .setItem(storageKey, JSON.stringify(Object.fromEntries(newest)))
        .catch((error) => devWarn(`Could not store ${storageKey}`, error));
      return true;
    },
  };
}

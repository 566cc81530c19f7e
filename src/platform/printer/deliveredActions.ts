import { storage } from '@/platform/storage';
import { askTwice } from '@/utils/askTwice';
import { parseJson } from '@/utils/parseJson';
import { listOf } from '@/utils/serverValues';

const KEY = 'tavolex-print-worker-actions-v1';
const REMEMBERED = 50;

let delivered: Promise<string[]> | null = null;

async function load(): Promise<string[]> {
  // Without a readable list, an action may be carried out a second time at worst.
  const stored = await askTwice(() => storage.getItem(KEY)).catch(() => null);
  return listOf(parseJson(stored)).filter((key) => typeof key === 'string');
}

/**
 * True for the first caller with this key, ever. One tap on a notification can arrive three times: at the background task,
 * at the running app and again at the next start. "Print now" must not print three times.
 */
export async function claimAction(key: string): Promise<boolean> {
  delivered ??= load();
  const keys = await delivered;
  if (keys.includes(key)) return false;
  keys.push(key);
  keys.splice(0, keys.length - REMEMBERED);
  await storage.setItem(KEY, JSON.stringify(keys)).catch(() => {
    // If the device can't store it, the action is remembered in memory at least.
  });
  return true;
}

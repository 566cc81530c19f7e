import { storage } from '@/platform/storage';

const KEY = 'tavolex-print-worker-actions-v1';
const REMEMBERED = 50;

let delivered: Promise<string[]> | null = null;

async function load(): Promise<string[]> {
  try {
    const stored: unknown = JSON.parse((await storage.getItem(KEY)) ?? '[]');
    return Array.isArray(stored) ? stored.filter((key) => typeof key === 'string') : [];
  } catch {
    // Unreadable: the worst that follows is one action carried out again.
    return [];
  }
}

/**
 * True for the first caller with this key, ever. One tap on a notification comes by up to three roads: to the background
 * task, to the running app and again at the next start; "print now" must not print twice.
 */
export async function claimAction(key: string): Promise<boolean> {
  delivered ??= load();
  const keys = await delivered;
  if (keys.includes(key)) return false;
  keys.push(key);
  keys.splice(0, keys.length - REMEMBERED);
  await storage.setItem(KEY, JSON.stringify(keys)).catch(() => {
    // Remembered in memory at least.
  });
  return true;
}

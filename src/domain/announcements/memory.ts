import { storage } from '@/platform/storage';
import { listOf, membersOf } from '@/utils/serverValues';

/*
 * What this device remembers about announcements. A record that can't be read counts as empty and one that can't be
 * written is let go: at worst an announcement comes once more.
 */

const DISMISSED_KEY = 'tavolex_announcement_dismissed_ids';
const COOLDOWN_KEY = 'tavolex_announcement_cooldown_until';
const HOUR_MS = 3_600_000;

async function read(key: string): Promise<unknown> {
  try {
    return JSON.parse((await storage.getItem(key)) ?? 'null');
  } catch {
    return null;
  }
}

const write = (key: string, value: unknown) =>
  storage.setItem(key, JSON.stringify(value)).catch(() => undefined);

const readDismissed = async () => listOf(await read(DISMISSED_KEY));

/** Each announcement's id with the time until which it rests. */
const readCooldowns = async () => membersOf(await read(COOLDOWN_KEY));

export async function isAnnouncementPermanentlyDismissed(id: string): Promise<boolean> {
  return (await readDismissed()).includes(id);
}

export async function markAnnouncementPermanentlyDismissed(id: string): Promise<void> {
  const ids = await readDismissed();
  if (!ids.includes(id)) await write(DISMISSED_KEY, [...ids, id]);
}

export async function isAnnouncementInCooldown(id: string, hours?: number | null): Promise<boolean> {
  if (hours === null || (hours !== undefined && hours <= 0)) return false;
  const until = (await readCooldowns())[id];
  return typeof until === 'number' && Date.now() < until;
}

export async function setAnnouncementCooldown(id: string, hours?: number | null): Promise<void> {
  if (!hours || hours <= 0) return;
  await write(COOLDOWN_KEY, { ...(await readCooldowns()), [id]: Date.now() + hours * HOUR_MS });
}

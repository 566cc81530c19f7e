import { events } from '@/platform/events';
import { ids } from '@/platform/ids';
import { storage } from '@/platform/storage';
import { type StoredList, storedList } from '@/platform/storedList';
import type { ReplayHeaders } from '@/server/http/requestIds';
import {
  type AccountStamp,
  currentAccountStamp,
  isSameAccount,
  isSameRestaurant,
} from '@/server/session/accountStamp';
import { loadCachedUser } from '@/server/session/cachedUser';
import { isRecord, type UnknownRecord } from '@/utils/serverValues';
import { reportMutation, reportOverflow } from './mutationReports';

/** Sent, without payload, after every change of the queue. */
export const OFFLINE_MUTATION_QUEUE_CHANGED = 'tavolex-offline-mutation-queue-changed';

const QUEUE_KEY = '@tavolex/offline_mutations_v2';
const EARLIER_QUEUE_KEY = '@tavolex/offline_mutations_v1';
const DEAD_LETTERS_KEY = '@tavolex/offline_mutations_dead_v1';
const MAX_ENTRIES = 500;
const MAX_DEAD_LETTERS = 50;
/** With payments and order writes among them the dead letters may be as many as this. */
const MAX_DEAD_SALES = 500;
const KEY_BODY_LENGTH = 4000;

/** A write that waits for the network. */
export interface OfflineMutation {
  id: string;
  /** What was meant: an account has at most one entry for each key. */
  dedupeKey: string;
  url: string;
  method: string;
  data?: unknown;
  enqueuedAt: number;
  /** Failed replays. */
  retries: number;
  lastError: string | null;
  replayHeaders?: ReplayHeaders;
  /** Who made the write: it is sent only to this account's restaurant. Missing in entries of earlier versions. */
  account?: AccountStamp | null;
  /** The users to whom the server refused the right to it. */
  refusedTo?: readonly string[];
}

/** A write that the server refused for good. */
interface DeadLetter extends OfflineMutation {
  failedAt: number;
  reason: string;
}

interface NewMutation {
  url: string;
  method: string;
  data?: unknown;
  dedupeKey?: string;
  replayHeaders?: ReplayHeaders;
}

export const OFFLINE_QUEUE_FULL_RESULT = Object.freeze({ ok: false, reason: 'queue_full' } as const);

/** Nothing was stored: the caller must learn that the write failed. */
type EnqueueResult = { ok: true } | { ok: false; reason: 'queue_full' | 'no_account' };

const queue: StoredList<OfflineMutation> = storedList({
  key: QUEUE_KEY,
  envelope: ['{"items":', '}'],
  read: readQueue,
});

const deadLetters: StoredList<DeadLetter> = storedList({ key: DEAD_LETTERS_KEY, read: readDeadLetters });

/**
 * What the signed-in restaurant's server has still to learn, in order: also what a colleague made on this device. Another
 * restaurant's writes are nobody's business here.
 */
export async function listPendingMutations(): Promise<readonly OfflineMutation[]> {
  const items = await queue.load();
  const present = currentAccountStamp();
  return items.filter(({ account }) => isSharedWith(account, present));
}

const PERSONAL = /^\/(auth|notifications)\//;

/**
 * What a colleague has left here for the restaurant is everybody's to deliver, but for what is about the colleague, what
 * the signed-in user has no right to, and what its own user had none to: another's rights must not make it pass.
 */
export function isDeliverable(
  { account, url, refusedTo = [] }: OfflineMutation,
  present: AccountStamp | null,
): boolean {
  if (isSameAccount(account, present)) return true;
  const isRefused = refusedTo.some((userId) => userId === present?.userId || userId === account?.userId);
  return !isRefused && !PERSONAL.test(url) && isSameRestaurant(account, present);
}

export async function getPendingMutationCount(): Promise<number> {
  return (await listPendingMutations()).length;
}

/** Keeps a write for later; rejects when the device fails to store it. A repeated key replaces its entry. */
export async function enqueueMutation(write: NewMutation): Promise<EnqueueResult> {
  const account = currentAccountStamp();
  if (!account) return { ok: false, reason: 'no_account' };

  const id = ids.uuid();
  const dedupeKey = write.dedupeKey || (await stableDedupeKey(write, id));
  const entry: OfflineMutation = {
    id,
    dedupeKey,
    url: write.url,
    method: write.method,
    data: write.data,
    enqueuedAt: Date.now(),
    retries: 0,
    lastError: null,
    replayHeaders: write.replayHeaders,
    account,
  };
  const items = await changeQueue((old) => {
    const earlier = write.dedupeKey ? old.find((item) => isSameWrite(item, entry)) : repeatedBy(entry, old);
    if (!earlier) return old.length < MAX_ENTRIES ? [...old, entry] : old;
    const replayHeaders = entry.replayHeaders ?? earlier.replayHeaders;
    return old.map((item) => (item === earlier ? { ...earlier, ...entry, replayHeaders } : item));
  });
  if (!items.some((item) => item.id === id)) {
    reportOverflow(items.length, MAX_ENTRIES);
    return OFFLINE_QUEUE_FULL_RESULT;
  }
  reportMutation('offline_queue_enqueue', 'info', entry);
  return { ok: true };
}

/** The write is done: the server has it. */
export async function removeMutation(id: string): Promise<void> {
  await changeQueue((items) => {
    const left = items.filter((item) => item.id !== id);
    return left.length < items.length ? left : items;
  });
}

/** The write failed for now. */
export async function keepFailedMutation(failed: OfflineMutation): Promise<void> {
  await changeQueue((items) => items.map((item) => (item.id === failed.id ? failed : item)));
}

/**
 * Moves a write that cannot succeed to the dead letters. It is stored there first: an app closed in between finds it in
 * both lists, which is mended by its key, and not in neither.
 */
export async function buryMutation(failed: OfflineMutation, reason: string): Promise<void> {
  const letter = { ...failed, failedAt: Date.now(), reason };
  await deadLetters.update((letters) => trimDeadLetters([...letters, letter]));
  await removeMutation(failed.id);
}

/** Gives every dead letter that may be sent now one more try. Resolves with the number put back; never rejects. */
export async function requeueDeadLetterMutations(): Promise<number> {
  try {
    const all = await deadLetters.load();
    const present = currentAccountStamp();
    const letters = all.filter((letter) => isDeliverable(letter, present));
    if (letters.length === 0) return 0;
    let moved = 0;
    await changeQueue((items) => {
      const next = [...items];
      for (const letter of letters) {
        if (!next.some((item) => isSameWrite(item, letter)))
          next.push({ ...letter, retries: 0, lastError: null });
      }
      moved = next.length - items.length;
      return moved > 0 ? next : items;
    });
    // Not by id alone: a letter may have been refused again meanwhile.
    const taken = new Set(letters.map(({ id, failedAt }) => `${id} ${failedAt}`));
    await deadLetters.update((now) => now.filter(({ id, failedAt }) => !taken.has(`${id} ${failedAt}`)));
    return moved;
  } catch {
    // Both lists are as they were, and the next recovery tries again.
    return 0;
  }
}

async function changeQueue(
  change: (items: readonly OfflineMutation[]) => readonly OfflineMutation[],
): Promise<readonly OfflineMutation[]> {
  let changed = false;
  const items = await queue.update((old) => {
    const next = change(old);
    changed = next !== old;
    return next;
  });
  if (changed) events.emit(OFFLINE_MUTATION_QUEUE_CHANGED);
  return items;
}

const isSharedWith = (account: OfflineMutation['account'], other: AccountStamp | null | undefined): boolean =>
  isSameAccount(account, other) || isSameRestaurant(account, other);

/**
 * The write that `entry` repeats, if nobody has written anything else to that address since: of "off", "on", "off" the
 * last one counts, and it must not go where the first one stands.
 */
function repeatedBy(entry: OfflineMutation, items: readonly OfflineMutation[]): OfflineMutation | undefined {
  const latest = items.findLast(
    ({ url, account }) => url === entry.url && isSharedWith(account, entry.account),
  );
  return latest && isSameWrite(latest, entry) ? latest : undefined;
}

/** One key may serve two steps, such as creating an order and adding to it: those are two writes. */
function isSameWrite(a: OfflineMutation, b: OfflineMutation): boolean {
  return (
    a.dedupeKey === b.dedupeKey &&
    a.url === b.url &&
    a.method.toUpperCase() === b.method.toUpperCase() &&
    isSameAccount(a.account, b.account)
  );
}

/**
 * The key of a write that brought none: method, address and body. A POST stands for itself, since two equal ones may
 * well be meant ("one tea" added twice).
 */
async function stableDedupeKey({ method, url, data }: NewMutation, id: string): Promise<string> {
  const verb = (method || 'POST').toUpperCase();
  const body = typeof data === 'string' ? data : JSON.stringify(data ?? {});
  const parts = [verb, url, body.slice(0, KEY_BODY_LENGTH)];
  if (body.length > KEY_BODY_LENGTH) parts.push(await ids.sha256Hex(body));
  if (verb === 'POST') parts.push(id);
  return parts.join('|');
}

/** Keeps the latest letters; payments and order writes are the last to go. */
function trimDeadLetters(letters: readonly DeadLetter[]): readonly DeadLetter[] {
  const isSale = ({ url }: DeadLetter) => /orders|payments/.test(url);
  const sales = latest(letters.filter(isSale), MAX_DEAD_SALES);
  const others = letters.filter((letter) => !isSale(letter));
  const kept = new Set([
    ...sales,
    ...latest(others, Math.min(MAX_DEAD_LETTERS, MAX_DEAD_SALES - sales.length)),
  ]);
  return letters.filter((letter) => kept.has(letter));
}

function latest<T>(items: readonly T[], count: number): readonly T[] {
  return items.slice(Math.max(0, items.length - count));
}

async function readQueue(stored: unknown): Promise<readonly OfflineMutation[]> {
  const found = isRecord(stored) ? stored.items : undefined;
  const entries = Array.isArray(found) ? found : found == null ? await readEarlierQueue() : [];
  return adopt(entries, async (adopted) => {
    await storage.setItem(QUEUE_KEY, JSON.stringify({ items: adopted }));
    await storage.removeItem(EARLIER_QUEUE_KEY);
  });
}

function readDeadLetters(stored: unknown): Promise<readonly DeadLetter[]> {
  return adopt(Array.isArray(stored) ? stored : [], (adopted) =>
    storage.setItem(DEAD_LETTERS_KEY, JSON.stringify(adopted)),
  );
}

/** Entries from before accounts were noted belong to the user whose record is still on the device. */
async function adopt<T extends OfflineMutation>(
  entries: readonly T[],
  save: (adopted: readonly T[]) => Promise<void>,
): Promise<readonly T[]> {
  if (entries.every((entry) => entry.account !== undefined)) return entries;
  if (!currentAccountStamp()) await loadCachedUser();
  const account = currentAccountStamp();
  const adopted = entries.map((entry) => ({ ...entry, account: entry.account ?? account }));
  // Not saved: they are stored with the next change.
  await save(adopted).catch(() => undefined);
  return adopted;
}

/** The layout of earlier versions; what cannot be read is left where it is. */
async function readEarlierQueue(): Promise<OfflineMutation[]> {
  try {
    const earlier: unknown = JSON.parse((await storage.getItem(EARLIER_QUEUE_KEY)) ?? 'null');
    return Array.isArray(earlier) ? earlier.filter(isRecord).map(fromEarlierLayout) : [];
  } catch {
    return [];
  }
}

function fromEarlierLayout(entry: UnknownRecord): OfflineMutation {
  return {
    id: String(entry.id),
    dedupeKey: String(entry.dedupeKey ?? entry.id),
    url: String(entry.url ?? ''),
    method: String(entry.method ?? 'POST'),
    data: entry.data,
    enqueuedAt: Number(entry.enqueuedAt ?? Date.now()),
    retries: 0,
    lastError: null,
    replayHeaders: isRecord(entry.replayHeaders) ? (entry.replayHeaders as ReplayHeaders) : undefined,
  };
}

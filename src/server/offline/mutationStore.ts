import { events } from '@/platform/events';
import { ids } from '@/platform/ids';
import { storage } from '@/platform/storage';
import { type StoredList, storedList } from '@/platform/storedList';
import type { ReplayHeaders } from '@/server/http/requestIds';
import { currentAccountStamp, isSameAccount } from '@/server/session/accountStamp';
import { getCachedUser, loadCachedUser } from '@/server/session/cachedUser';
import { askTwice } from '@/utils/askTwice';
import { parseJson } from '@/utils/parseJson';
import { isRecord, listOf, readText, textOf, type UnknownRecord } from '@/utils/serverValues';
import { placed } from './mutationOrder';
import { reportMutation, reportOverflow } from './mutationReports';
import { deliverableOf, isOfTheRestaurant, isSharedWith } from './mutationRights';
import type { OfflineMutation, Seen } from './mutationTypes';
import { leftOf, type SentChange } from './overtaken';

/** Whether this version can send the entry: a newer version may have left some that it can't. */
export const isMutation = (entry: unknown): entry is OfflineMutation =>
  isRecord(entry) &&
  [entry.id, entry.url, entry.method, entry.dedupeKey].every((text) => readText(text) !== '');

/** Sent, without payload, after every change of the queue. */
export const OFFLINE_MUTATION_QUEUE_CHANGED = 'tavolex-offline-mutation-queue-changed';

const QUEUE_KEY = '@tavolex/offline_mutations_v2';
const EARLIER_QUEUE_KEY = '@tavolex/offline_mutations_v1';
const MAX_ENTRIES = 500;
const KEY_BODY_LENGTH = 4000;

interface NewMutation extends Pick<OfflineMutation, 'about' | 'account' | 'amount' | 'userName'> {
  id?: string;
  url: string;
  method: string;
  data?: unknown;
  dedupeKey?: string;
  replayHeaders?: ReplayHeaders;
  /** When the user made it, for one that has failed late. */
  meantAt?: number;
  seen?: Seen;
}

export const OFFLINE_QUEUE_FULL_RESULT = Object.freeze({ ok: false, reason: 'queue_full' } as const);

/** Nothing was stored: the caller must learn that the write failed. */
type EnqueueResult = { ok: true } | { ok: false; reason: 'queue_full' | 'no_account' };

const queue: StoredList<OfflineMutation> = storedList({
  key: QUEUE_KEY,
  isEntry: isMutation,
  envelope: ['{"items":', '}'],
  read: readQueue,
});

/** Everything that waits on this device, whoever made it. */
export const listAllMutations = (): Promise<readonly OfflineMutation[]> => queue.load();

/** Everything that waits on this device for the signed-in restaurant, in order: also what only a colleague may send. */
export async function listWaitingMutations(): Promise<readonly OfflineMutation[]> {
  const items = await queue.load();
  const present = currentAccountStamp();
  return items.filter(({ account }) => isSharedWith(account, present));
}

/** What the signed-in user has still to deliver, in order. */
export async function listPendingMutations(): Promise<readonly OfflineMutation[]> {
  return deliverableOf(await listWaitingMutations());
}

export async function getPendingMutationCount(): Promise<number> {
  return (await listPendingMutations()).length;
}

/** Keeps a write for later; rejects when the device fails to store it. A repeated key replaces its entry. */
export async function enqueueMutation(write: NewMutation): Promise<EnqueueResult> {
  const account = write.account ?? currentAccountStamp();
  if (!account) return { ok: false, reason: 'no_account' };

  const id = write.id ?? ids.uuid();
  const dedupeKey = write.dedupeKey || (await stableDedupeKey(write, id));
  const made: OfflineMutation = {
    id,
    dedupeKey,
    url: write.url,
    method: write.method,
    data: write.data,
    enqueuedAt: write.meantAt ?? Date.now(),
    retries: 0,
    lastError: null,
    replayHeaders: write.replayHeaders,
    account,
    userName: write.userName ?? textOf(getCachedUser()?.name),
    ...(write.seen && { seen: write.seen }),
    ...(write.about && { about: write.about }),
    ...(write.amount !== undefined && { amount: write.amount }),
  };
  const entry = leftOfSent(made);
  // While this write was on its way, newer writes have set all of its values.
  if (!entry) return { ok: true };
  const items = await changeQueue((all) => {
    const newest = { ...entry, enqueuedAt: Number.POSITIVE_INFINITY, account };
    const old = all.flatMap((item) => {
      // A colleague's change waits until the colleague signs in, maybe tomorrow. By then its value would be older than this
      // one, and replace it.
      const isColleagues = !isSameAccount(item.account, account) && !isOfTheRestaurant(item);
      return isColleagues && item.enqueuedAt <= entry.enqueuedAt ? (leftOf(item, newest) ?? []) : item;
    });
    const earlier = write.dedupeKey ? old.find((item) => isSameWrite(item, entry)) : repeatedBy(entry, old);
    if (!earlier) {
      if (old.length >= MAX_ENTRIES) return all;
      return write.meantAt === undefined ? [...old, entry] : placed(old, entry);
    }
    const replayHeaders = entry.replayHeaders ?? earlier.replayHeaders;
    return old.map((item) => (item === earlier ? { ...earlier, ...entry, replayHeaders } : item));
  });
  if (!items.some((item) => item.id === id)) {
    reportOverflow(items.length, MAX_ENTRIES);
    return OFFLINE_QUEUE_FULL_RESULT;
  }
  reportMutation('offline_queue_enqueue', 'info', entry);
  onKept();
  return { ok: true };
}

let onKept: () => void = () => undefined;

/** Hears of each write that is kept, so that somebody sends it. */
export function setKeptListener(listener: () => void): void {
  onKept = listener;
}

/** The write is done: the server has it. */
export async function removeMutation(id: string): Promise<void> {
  await changeQueue((items) => {
    const left = items.filter((item) => item.id !== id);
    return left.length < items.length ? left : items;
  });
}

/**
 * The latest changes that the server has, or may have. An older write that fails after them must not be sent later: it
 * would set the old values back.
 */
let sent: readonly SentChange[] = [];
const MAX_SENT = 100;

/** What is left of a write without the values that newer writes have set; null where nothing is. */
export const leftOfSent = <Entry extends OfflineMutation>(entry: Entry): Entry | null =>
  sent.reduce<Entry | null>((left, newer) => left && leftOf(left, newer), entry);

/** A later write has reached the server first: older ones that wait must not set the same values back. */
export async function dropOvertaken(newer: SentChange): Promise<void> {
  sent = [...sent.slice(1 - MAX_SENT), newer];
  if ((await queue.load()).every((item) => leftOf(item, newer) === item)) return;
  await changeQueue((items) => items.flatMap((item) => leftOf(item, newer) ?? []));
}

/** Notes what became of writes that the server has not taken: those that failed for now are replaced, `gone` ones leave. */
export async function noteFailures(
  failed: readonly OfflineMutation[],
  gone: readonly OfflineMutation[],
): Promise<void> {
  const replaced = new Map(failed.map((item) => [item.id, item]));
  const left = new Set(gone.map(({ id }) => id));
  await changeQueue((items) =>
    items
      .filter(({ id }) => !left.has(id))
      .map((item) => {
        const next = replaced.get(item.id);
        // Since it was sent, a newer change may have taken values out of it: those stay out.
        return next ? { ...next, data: item.data } : item;
      }),
  );
}

/** Puts refused writes back, without those that wait already. Resolves with their number. */
export async function putBack(refused: readonly OfflineMutation[]): Promise<number> {
  let moved = 0;
  await changeQueue((items) => {
    let next = items;
    for (const entry of refused) {
      // Placed by its time: as the last one its old value would replace newer ones.
      if (!next.some((item) => isSameWrite(item, entry)))
        next = placed(next, { ...entry, retries: 0, lastError: null });
    }
    moved = next.length - items.length;
    return moved > 0 ? next : items;
  });
  return moved;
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

/**
 * The waiting write that `entry` repeats, if nothing else was written to that address since. Of "off", "on", "off" the last
 * one counts: merged into the first, it would be sent before the "on".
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

async function readQueue(stored: unknown): Promise<readonly OfflineMutation[]> {
  const found = isRecord(stored) ? stored.items : undefined;
  const entries = Array.isArray(found) ? found : found == null ? await readEarlierQueue() : [];
  return adopt(entries, async (adopted) => {
    await storage.setItem(QUEUE_KEY, JSON.stringify({ items: adopted }));
    await storage.removeItem(EARLIER_QUEUE_KEY);
  });
}

/** Entries from before accounts were noted belong to the user whose record is still on the device. */
export async function adopt<T extends OfflineMutation>(
  entries: readonly T[],
  save: (adopted: readonly T[]) => Promise<void>,
): Promise<readonly T[]> {
  if (entries.every((entry) => entry.account !== undefined)) return entries;
  if (!currentAccountStamp()) await loadCachedUser();
  const account = currentAccountStamp();
  const adopted = entries.map((entry) => ({ ...entry, account: entry.account ?? account }));
  // If this fails, the entries are stored with the next change.
  await save(adopted).catch(() => undefined);
  return adopted;
}

/** The layout of earlier versions. It fails when the device does: taken for empty, this queue would never be read again. */
async function readEarlierQueue(): Promise<OfflineMutation[]> {
  const earlier = parseJson(await askTwice(() => storage.getItem(EARLIER_QUEUE_KEY)));
  return listOf(earlier).filter(isRecord).map(fromEarlierLayout);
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

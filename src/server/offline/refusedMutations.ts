import { events } from '@/platform/events';
import { storage } from '@/platform/storage';
import { type StoredList, storedList } from '@/platform/storedList';
import { currentAccountStamp, isSameAccount } from '@/server/session/accountStamp';
import { isDeliverable } from './mutationRights';
import {
  adopt,
  isMutation,
  leftOfSent,
  noteFailures,
  OFFLINE_MUTATION_QUEUE_CHANGED,
  putBack,
} from './mutationStore';
import type { OfflineMutation, RefusedMutation } from './mutationTypes';
import { leftOf, type SentChange } from './overtaken';
import { kindOf } from './writeKinds';

/* Writes that the server refused for good. They are kept, with the reason, until it takes them or staff dismiss them. */

const KEY = '@tavolex/offline_mutations_dead_v1';
const MAX_OTHERS = 50;
/** More may be kept where payments and order writes are among them. */
const MAX_SALES = 500;

const FIRST_WAIT_MS = 5 * 60_000;
const LONGEST_WAIT_MS = 24 * 60 * 60_000;

const refused: StoredList<RefusedMutation> = storedList({
  key: KEY,
  isEntry: isMutation,
  read: (stored) =>
    adopt<RefusedMutation>(Array.isArray(stored) ? stored : [], (adopted) =>
      storage.setItem(KEY, JSON.stringify(adopted)),
    ),
});

/**
 * Stores the result of a pass. Refused writes move from the queue to this list. They are stored here first: if the app is
 * closed in between, they stand in both lists, where their keys show it, and not in neither.
 */
export async function keepFailures(
  entries: readonly RefusedMutation[],
  failedForNow: readonly OfflineMutation[],
): Promise<void> {
  const ids = new Set(entries.map(({ id }) => id));
  if (ids.size > 0) {
    // Since it was sent, a newer change may have replaced it, in part or as a whole.
    const left = entries.flatMap((entry) => leftOfSent(entry) ?? []);
    await refused.update((known) => trimmed([...known.filter(({ id }) => !ids.has(id)), ...left]));
  }
  await noteFailures(failedForNow, entries);
}

/** What the signed-in user may see: the own changes, and the restaurant's orders, tables and payments. Latest first. */
export async function listRefusedMutations(): Promise<readonly RefusedMutation[]> {
  const present = currentAccountStamp();
  const all = await refused.load();
  return all.filter((entry) => isDeliverable({ ...entry, refusedTo: [] }, present)).reverse();
}

/** A later write has reached the server. */
export async function dropOvertakenRefusals(newer: SentChange): Promise<void> {
  if ((await refused.load()).every((entry) => leftOf(entry, newer) === entry)) return;
  await refused.update((known) => known.flatMap((entry) => leftOf(entry, newer) ?? []));
  events.emit(OFFLINE_MUTATION_QUEUE_CHANGED);
}

/** Staff give a refused write up: it is never sent again. */
export function dismissRefusedMutation(id: string): Promise<void> {
  return forget((entry) => entry.id === id);
}

/**
 * Puts refused writes back into the queue when their time has come: each waits longer after every refusal, up to a day.
 * `isOwnTurn`: what the signed-in user made goes at once. Resolves with the number put back; never rejects.
 */
export async function requeueDeadLetterMutations({ isOwnTurn = false } = {}): Promise<number> {
  const present = currentAccountStamp();
  const isDue = (entry: RefusedMutation) =>
    (isOwnTurn && isSameAccount(entry.account, present)) || hasWaited(entry);
  return putBackWhere(
    (entry) => isDeliverable(entry, present) && !kindOf(entry)?.isOfItsDay && isDue(entry),
  ).catch(
    // If storing fails, both lists stay as they were, and the next recovery tries again.
    () => 0,
  );
}

/** Staff want all refused writes that this user may send to go now. The next pass of the queue sends them. */
export function putBackRefusedMutations(): Promise<number> {
  const present = currentAccountStamp();
  return putBackWhere((entry) => isDeliverable(entry, present));
}

async function putBackWhere(isChosen: (entry: RefusedMutation) => boolean): Promise<number> {
  // A write that was given back waits for somebody to choose between two values. One tap for all writes doesn't choose.
  const chosen = (await refused.load()).filter((entry) => !entry.now && isChosen(entry));
  if (chosen.length === 0) return 0;
  const moved = await putBack(chosen);
  // Compared with its time, too: the same write may have been refused again meanwhile.
  const taken = new Set(chosen.map(({ id, failedAt }) => `${id} ${failedAt}`));
  await forget(({ id, failedAt }) => taken.has(`${id} ${failedAt}`));
  return moved;
}

async function forget(isGone: (entry: RefusedMutation) => boolean): Promise<void> {
  await refused.update((known) => (known.some(isGone) ? known.filter((entry) => !isGone(entry)) : known));
  events.emit(OFFLINE_MUTATION_QUEUE_CHANGED);
}

function hasWaited({ failedAt, refusals = 1 }: RefusedMutation): boolean {
  const sinceMs = Date.now() - failedAt;
  // Below 0 the device's clock was set back.
  return sinceMs < 0 || sinceMs >= Math.min(FIRST_WAIT_MS * 2 ** (refusals - 1), LONGEST_WAIT_MS);
}

/** Keeps the latest; payments and order writes are the last to go. */
function trimmed(entries: readonly RefusedMutation[]): readonly RefusedMutation[] {
  const isSale = ({ url }: RefusedMutation) => /orders|payments/.test(url);
  const sales = latest(entries.filter(isSale), MAX_SALES);
  const others = entries.filter((entry) => !isSale(entry));
  const kept = new Set([...sales, ...latest(others, Math.min(MAX_OTHERS, MAX_SALES - sales.length))]);
  return entries.filter((entry) => kept.has(entry));
}

const latest = <T>(items: readonly T[], count: number) => items.slice(Math.max(0, items.length - count));

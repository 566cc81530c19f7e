import { notifyManager } from '@tanstack/react-query';
import { events } from '@/platform/events';
import { placed } from '@/server/offline/mutationOrder';
import { listWaitingMutations, OFFLINE_MUTATION_QUEUE_CHANGED } from '@/server/offline/mutationStore';
import type { OfflineMutation } from '@/server/offline/mutationTypes';
import { flushQueuedMutations } from '@/server/offline/offlineMutationQueue';
import { kindOf, meantBy, type WriteKind } from '@/server/offline/writeKinds';
import { listUnderWay, setWriteWatcher } from '@/server/offline/writesUnderWay';
import { onAuthEvent } from '@/server/session/authEvents';
import { stopFetches } from './cachedRows';
import { answerOf, followAnswers, setAnswer, showChanges, withChange } from './overlay';
import { getQueryClient, onQueryClient } from './queryClientSingleton';
import { refetchLists } from './refetchLists';

/* Shows on all screens the changes that are on their way to the server or wait on this device, also those of colleagues. */

let waiting: readonly OfflineMutation[] = [];
/** Writes that the server has taken, though the device's list still names them. */
const taken = new Set<string>();

/** Call it once, when the app starts. */
export function showWaitingChanges(): void {
  onQueryClient((client) => followAnswers(client, sendWhatWaits));
  setWriteWatcher({ onBegin: show, onTaken: takeIn, onFailed: leave, onEnd: forget });
  events.on(OFFLINE_MUTATION_QUEUE_CHANGED, readWaiting);
  for (const type of ['LOGIN', 'HYDRATED'] as const) onAuthEvent(type, readWaiting);
}

/**
 * An answer came, so the server can be reached: send what waits. The server may have done such a write though its reply got
 * lost. Then the answer holds the change already, and the change that is laid over it counts a second time.
 */
function sendWhatWaits(): void {
  if (waiting.length > 0) void flushQueuedMutations().catch(() => undefined);
}

function meant(): readonly OfflineMutation[] {
  const others = listUnderWay().filter((write) => !isWaiting(write.id));
  return others.reduce(placed, [...waiting]).filter(({ id }) => !taken.has(id));
}

const isWaiting = (id: string): boolean => waiting.some((one) => one.id === id);

/**
 * Whoever deletes a record stays on its page until the deletion is done, and the page may take the record from a list. So
 * the record stays in the lists as long.
 */
const isBeingDeleted = (write: OfflineMutation): boolean =>
  /^delete$/i.test(write.method) && !kindOf(write)?.show && !isWaiting(write.id);

const show = (): void => showChanges(meant().filter((write) => !isBeingDeleted(write)));

/** A failed read changes nothing. */
async function readWaiting(): Promise<void> {
  const now = await listWaitingMutations().catch(() => waiting);
  const left = waiting.filter(({ id }) => now.every((one) => one.id !== id));
  waiting = now;
  show();
  for (const write of left) {
    taken.delete(write.id);
    refreshSoon(write);
  }
}

/** The server has taken this write: it becomes part of the cached answers instead of lying over them. */
function takeIn(id: string): void {
  const write = meant().find((one) => one.id === id);
  if (!write) return;
  const { shownIn, isWhole } = kindOf(write) ?? {};
  const isReading = shownIn && getQueryClient()?.isFetching({ queryKey: shownIn });
  taken.add(id);
  notifyManager.batch(() => {
    if (shownIn) {
      // A reply that is on its way may have been made before this write.
      stopFetches(shownIn);
      for (const query of getQueryClient()?.getQueryCache().findAll({ queryKey: shownIn }) ?? []) {
        if (query.state.data !== undefined)
          setAnswer(query, withChange(query.queryKey, answerOf(query), write));
        // Nothing is cached yet, so the fetch can't be stopped. It may miss this write: read again after it.
        else if (query.state.fetchStatus === 'fetching') {
          void query.fetch().then(
            () => refreshSoon(write),
            () => undefined,
          );
        }
      }
    }
    show();
  });
  // The fetch that was stopped might have brought changes of others, too.
  if (isReading || !isWhole?.(meantBy(write).body)) refreshSoon(write);
}

/**
 * The write has failed: either it waits on the device by now, or the server refused it, and then the cached answer may be
 * out of date.
 */
async function leave(write: OfflineMutation): Promise<void> {
  await readWaiting();
  if (isWaiting(write.id)) return;
  refreshSoon(write);
  refresh();
}

function forget(id: string): void {
  if (!isWaiting(id)) taken.delete(id);
  show();
}

const SETTLED_MS = 300;
let touched = new Set<WriteKind>();
let nextRefresh: ReturnType<typeof setTimeout> | undefined;

/** After hours without network many changes reach the server one after another: one reading is enough for all of them. */
function refreshSoon(write: OfflineMutation): void {
  const kind = kindOf(write);
  if (!kind) return;
  touched.add(kind);
  clearTimeout(nextRefresh);
  nextRefresh = setTimeout(refresh, SETTLED_MS);
}

function refresh(): void {
  const kinds = [...touched];
  touched = new Set();
  clearTimeout(nextRefresh);
  for (const read of new Set(kinds.map(({ refresh: own, shownIn }) => own ?? shownIn))) {
    if (typeof read === 'function') read();
    else if (read) refetchLists(read);
  }
}

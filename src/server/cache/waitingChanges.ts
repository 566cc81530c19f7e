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

/* Shows on all screens what is on its way to the server or waits on this device, a colleague's changes too. */

let waiting: readonly OfflineMutation[] = [];
/** What the server has, though it is still listed. */
const taken = new Set<string>();

/** Begins with it, for the life of the app. */
export function showWaitingChanges(): void {
  onQueryClient((client) => followAnswers(client, sendWhatWaits));
  setWriteWatcher({ onBegin: show, onTaken: takeIn, onFailed: leave, onEnd: forget });
  events.on(OFFLINE_MUTATION_QUEUE_CHANGED, readWaiting);
  for (const type of ['LOGIN', 'HYDRATED'] as const) onAuthEvent(type, readWaiting);
}

/** The server answers. It may have what only lacks its reply: until that is known, 2 kg less count twice. */
function sendWhatWaits(): void {
  if (waiting.length > 0) void flushQueuedMutations().catch(() => undefined);
}

function meant(): readonly OfflineMutation[] {
  const others = listUnderWay().filter((write) => !isWaiting(write.id));
  return others.reduce(placed, [...waiting]).filter(({ id }) => !taken.has(id));
}

const isWaiting = (id: string): boolean => waiting.some((one) => one.id === id);

/** The page of a record stays until its deletion is done: it has to hear of that, and may live from a list. */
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

/** What has arrived is part of the known answers from here on. */
function takeIn(id: string): void {
  const write = meant().find((one) => one.id === id);
  if (!write) return;
  const { shownIn, isWhole } = kindOf(write) ?? {};
  const isReading = shownIn && getQueryClient()?.isFetching({ queryKey: shownIn });
  taken.add(id);
  notifyManager.batch(() => {
    if (shownIn) {
      // A reply on its way may tell of the time before.
      stopFetches(shownIn);
      for (const query of getQueryClient()?.getQueryCache().findAll({ queryKey: shownIn }) ?? []) {
        if (query.state.data !== undefined)
          setAnswer(query, withChange(query.queryKey, answerOf(query), write));
        // The first answer isn't stopped, and joins whoever asks meanwhile.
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
  // What was stopped would have told of other changes, too.
  if (isReading || !isWhole?.(meantBy(write).body)) refreshSoon(write);
}

/** Either it waits by now, or what was known before it was an older answer. */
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

/** After hours without network many changes reach the server one after another. */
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

import { apiClient } from '@/server/http/client';
import {
  AuthTransientError,
  describeError,
  getHttpStatus,
  isAuthSessionEndedError,
  isAuthTransientError,
  isNetworkError,
  isOfflineQueuedError,
  isRefusalStatus,
} from '@/server/http/errors';
import { withPosAuthRetry } from '@/server/http/sessionStep';
import { AuthSessionManager } from '@/server/session/AuthSessionManager';
import { currentAccountStamp, isSameAccount } from '@/server/session/accountStamp';
import { pause } from '@/utils/pause';
import { succeeds } from '@/utils/succeeds';
import { isAnswered } from './askServer';
import { GivenBackError, lookBefore } from './look';
import { behind } from './mutationOrder';
import { reportMutation } from './mutationReports';
import { deliverableOf, isDeliverable } from './mutationRights';
import {
  getPendingMutationCount,
  listWaitingMutations,
  removeMutation,
  setKeptListener,
} from './mutationStore';
import type { OfflineMutation, RefusedMutation } from './mutationTypes';
import { getIsOnlineCached } from './network';
import { keepFailures, requeueDeadLetterMutations } from './refusedMutations';

export {
  enqueueMutation,
  getPendingMutationCount,
  listPendingMutations,
  OFFLINE_MUTATION_QUEUE_CHANGED,
  OFFLINE_QUEUE_FULL_RESULT,
} from './mutationStore';
export type { OfflineMutation } from './mutationTypes';
export { requeueDeadLetterMutations } from './refusedMutations';

interface FlushResult {
  /** Writes that the server took. */
  ok: number;
  /** Writes that it refused for good. */
  dead: number;
  /** Writes that still wait for this user to deliver them. */
  pending: number;
}

/** From this many failures on, reports say that the write is being kept. */
const REPORT_KEPT_AFTER = 50;

/** After so many writes in a row without any answer, the server itself is looked for. */
const MOST_UNANSWERED = 3;

type RefusalListener = (write: OfflineMutation, error: unknown) => void;

let onRefused: RefusalListener | null = null;

/** Hears once of each write that the server refuses for good, though it is tried again later. */
export function setRefusalListener(listener: RefusalListener): void {
  onRefused = listener;
}

type ArrivalListener = (write: OfflineMutation, reply: unknown) => void;

let onArrived: ArrivalListener | null = null;

/** Hears what the server has answered to a write that had waited. */
export function setArrivalListener(listener: ArrivalListener): void {
  onArrived = listener;
}

// ------------------------------------------------------------------------------------------------------ when it is sent

/**
 * No event tells that a server which couldn't be reached is back, so it is asked again at growing intervals. That goes on
 * without a network, too: its return may go unnoticed while a recovery runs.
 */
const AFTER_KEPT_MS = 5_000;
const AFTER_FAILURE_MS = 15_000;
const LONGEST_WAIT_MS = 2 * 60_000;

let nextPass: ReturnType<typeof setTimeout> | undefined;
let waitMs = AFTER_FAILURE_MS;

function planPass(delayMs: number): void {
  clearTimeout(nextPass);
  nextPass = setTimeout(() => void flushQueuedMutations().catch(() => undefined), delayMs);
}

setKeptListener(() => {
  waitMs = AFTER_FAILURE_MS;
  // A pass that is running sends it, too.
  if (!flushing) planPass(AFTER_KEPT_MS);
});

function planAfter({ ok, pending }: FlushResult): void {
  if (ok > 0) waitMs = AFTER_FAILURE_MS;
  if (pending === 0) return;
  planPass(waitMs);
  waitMs = Math.min(2 * waitMs, LONGEST_WAIT_MS);
}

/** Somebody has signed in: what the server refused this user before may go now. Handles its own failures. */
export async function flushAfterSignIn(): Promise<void> {
  await requeueDeadLetterMutations({ isOwnTurn: true });
  await flushQueuedMutations().catch(() => undefined);
}

/**
 * Sends what has to reach the server before the queue does. Resolves with a test for the writes that must wait because some
 * of that is still left.
 */
type First = () => Promise<(write: OfflineMutation) => boolean>;

const nothingWaits = () => false;
let sendFirst: First = async () => nothingWaits;

export function setGoesFirst(send: First): void {
  sendFirst = send;
}

// -------------------------------------------------------------------------------------------------------------- a pass

let flushing: Promise<FlushResult> | null = null;

/**
 * Sends the waiting writes of the signed-in restaurant, in order. One pass runs at a time: whoever asks meanwhile joins it,
 * and it takes along what is added until its end.
 */
export async function flushQueuedMutations(): Promise<FlushResult> {
  if (!AuthSessionManager.isAuthenticated())
    return { ok: 0, dead: 0, pending: await getPendingMutationCount() };
  flushing ??= flush();
  return flushing;
}

interface Refusal {
  entry: RefusedMutation;
  error: unknown;
  isFirst: boolean;
}

/** What the server hasn't taken. It is stored at the end, all at once: each time the device writes the whole list. */
interface Failures {
  /** By their ids. */
  kept: Map<string, OfflineMutation>;
  refused: Map<string, Refusal>;
}

/** The list isn't locked while the network is slow: it may change at any time, so it is read again before each write. */
async function flush(): Promise<FlushResult> {
  const tried = new Set<string>();
  const heldUp: OfflineMutation[] = [];
  const failures: Failures = { kept: new Map(), refused: new Map() };
  const counts = { ok: 0, dead: 0 };
  let unanswered = 0;
  let result: FlushResult = { ...counts, pending: 0 };
  clearTimeout(nextPass);
  try {
    await AuthSessionManager.ensureFreshAccessToken();
    const hasToWait = await sendFirst().catch(() => nothingWaits);
    for (;;) {
      const waiting = deliverableOf(withFailures(await listWaitingMutations(), failures));
      const isHeldUp = behind(heldUp);
      const isOver = !getIsOnlineCached() || unanswered >= MOST_UNANSWERED;
      const isNext = (item: OfflineMutation) => !tried.has(item.id) && !isHeldUp(item) && !hasToWait(item);
      const entry = isOver ? undefined : waiting.find(isNext);
      if (!entry) {
        if (failures.kept.size + failures.refused.size > 0) {
          counts.dead += await storeFailures(failures);
          continue;
        }
        // No `await` from here to the end: somebody could join this pass after it has looked for the last time.
        result = { ...counts, pending: waiting.length };
        return result;
      }
      // Once one write got through, the server is back, and the others needn't pause.
      if (entry.retries > 0 && counts.ok === 0) await pause(backoffDelayMs(entry.retries));
      // Somebody else may have signed in during the pause.
      if (!isDeliverable(entry, currentAccountStamp())) continue;

      tried.add(entry.id);
      const error = await replay(entry);
      if (error === null) {
        counts.ok += 1;
        unanswered = 0;
        continue;
      }
      // The session failed, not the write: it waits for the next pass, and so do all after it.
      if (isSessionError(error)) {
        if (await isAnswered('/auth/me')) {
          // The session is fine elsewhere: only this route refuses its token. Other writes go on.
          heldUp.push(entry);
          continue;
        }
        counts.dead += await storeFailures(failures);
        result = { ...counts, pending: waiting.length };
        return result;
      }
      unanswered = getHttpStatus(error) === null ? unanswered + 1 : 0;
      // The server answers elsewhere: it may only fail at these few writes, so the others go on.
      if (unanswered >= MOST_UNANSWERED && (await isAnswered('/healthz'))) unanswered = 0;
      if (noteFailure(failures, entry, error) === 'held up') heldUp.push(entry);
    }
  } finally {
    flushing = null;
    planAfter(result);
  }
}

const withFailures = (waiting: readonly OfflineMutation[], { kept, refused }: Failures) =>
  waiting.filter(({ id }) => !refused.has(id)).map((entry) => kept.get(entry.id) ?? entry);

/** The failure; null when the server has taken the write. */
async function replay(entry: OfflineMutation): Promise<unknown> {
  let reply: unknown;
  try {
    await withPosAuthRetry(async () => {
      await lookBefore(entry);
      // A newer change may have replaced it meanwhile, in part or as a whole.
      const left = (await listWaitingMutations()).find(({ id }) => id === entry.id);
      // Its user has signed out since: then the list lacks it, too, but it still waits.
      if (!isDeliverable(entry, currentAccountStamp())) throw new AuthTransientError('STATE_BLOCKED');
      if (left) reply = (await send(left)).data;
    });
  } catch (error) {
    return error ?? new Error('The write failed');
  }
  // If the device can't store that the write is done, it is sent again next time, and the server counts it once. The writes
  // behind it go on.
  await removeMutation(entry.id).catch(() => undefined);
  onArrived?.(entry, reply);
  reportMutation('offline_queue_success', 'info', entry, { syncLatencyMs: Date.now() - entry.enqueuedAt });
  return null;
}

function send({ id, url, method, data, replayHeaders, enqueuedAt }: OfflineMutation) {
  return apiClient.request({
    url,
    method,
    data,
    headers: replayHeaders,
    // A write that was never sent goes out under its own id, the same at every try.
    __requestId: id,
    __writeId: id,
    __meantAt: enqueuedAt,
    __skipOfflineQueue: true,
    __isRepeated: true,
  });
}

function noteFailure(
  { kept, refused }: Failures,
  entry: OfflineMutation,
  error: unknown,
): 'held up' | 'out of the way' {
  const lastError = describeError(error);
  const failed: OfflineMutation = { ...entry, retries: entry.retries + 1, lastError };
  const present = currentAccountStamp();
  if (getHttpStatus(error) === 403 && present) {
    failed.refusedTo = [...new Set(entry.refusedTo).add(present.userId)];
    if (!isSameAccount(entry.account, present)) {
      kept.set(entry.id, failed);
      reportMutation('offline_queue_failure', 'warning', failed, { error: lastError });
      return 'out of the way';
    }
  }
  if (!isRetryableMutationError(error)) {
    const { refusals = 0, failedAt } = entry as Partial<RefusedMutation>;
    const isFirst = failedAt === undefined;
    const letter: RefusedMutation = {
      ...failed,
      failedAt: Date.now(),
      reason: lastError,
      refusals: refusals + 1,
      ...(error instanceof GivenBackError && { now: error.now }),
    };
    refused.set(entry.id, { entry: letter, error, isFirst });
    // The values that stand there instead may be a customer's data: they aren't reported.
    const reported = letter.now ? 'Given back' : lastError;
    reportMutation('offline_queue_dead_letter', 'error', failed, { error: reported });
    return 'out of the way';
  }
  kept.set(entry.id, failed);
  const keptInQueue = failed.retries >= REPORT_KEPT_AFTER || undefined;
  reportMutation('offline_queue_failure', 'warning', failed, { error: lastError, keptInQueue });
  return 'held up';
}

/**
 * Resolves with the number of refused writes. If the device fails to store the result, the queue is as it was before the
 * pass.
 */
async function storeFailures({ kept, refused }: Failures): Promise<number> {
  const [failedForNow, refusals] = [[...kept.values()], [...refused.values()]];
  kept.clear();
  refused.clear();
  const entries = refusals.map(({ entry }) => entry);
  const isStored = await succeeds(keepFailures(entries, failedForNow));
  if (!isStored) return 0;
  for (const { entry, error, isFirst } of refusals) {
    if (isFirst) onRefused?.(entry, error);
  }
  return refusals.length;
}

/** True when the write may succeed later; false when the server will never take it. */
function isRetryableMutationError(error: unknown): boolean {
  const status = getHttpStatus(error);
  if (status !== null) return status === 401 || !isRefusalStatus(status);
  return isSessionError(error) || isNetworkError(error) || isOfflineQueuedError(error);
}

function isSessionError(error: unknown): boolean {
  return isAuthSessionEndedError(error) || isAuthTransientError(error);
}

function backoffDelayMs(retries: number): number {
  return Math.min(1000 * 2 ** (retries - 1), 8000);
}

import { apiClient } from '@/server/http/client';
import {
  describeError,
  getHttpStatus,
  isAuthSessionEndedError,
  isAuthTransientError,
  isNetworkError,
  isOfflineQueuedError,
} from '@/server/http/errors';
import { parseRequestBody } from '@/server/http/requestIds';
import { withPosAuthRetry } from '@/server/http/sessionStep';
import { AuthSessionManager } from '@/server/session/AuthSessionManager';
import { currentAccountStamp, isSameAccount } from '@/server/session/accountStamp';
import { pause } from '@/utils/pause';
import { reportMutation } from './mutationReports';
import {
  buryMutation,
  getPendingMutationCount,
  isDeliverable,
  keepFailedMutation,
  listPendingMutations,
  type OfflineMutation,
  removeMutation,
} from './mutationStore';
import { getIsOnlineCached } from './network';

export {
  enqueueMutation,
  getPendingMutationCount,
  listPendingMutations,
  OFFLINE_MUTATION_QUEUE_CHANGED,
  OFFLINE_QUEUE_FULL_RESULT,
  type OfflineMutation,
  requeueDeadLetterMutations,
} from './mutationStore';

interface FlushResult {
  /** Writes that the server took. */
  ok: number;
  /** Writes that it refused for good. */
  dead: number;
  /** Writes that still wait. */
  pending: number;
}

/** From this many failures on, reports say that the write is being kept. */
const REPORT_KEPT_AFTER = 50;

/** With the network up, nothing tells that a server is back which could not be reached: it is asked again after this time. */
const NEXT_PASS_AFTER_MS = 2 * 60_000;

type RefusalListener = (url: string, error: unknown) => void;

let onRefused: RefusalListener | null = null;

/** Hears once of each write that the server refuses for good, though it is tried again later. */
export function setRefusalListener(listener: RefusalListener): void {
  onRefused = listener;
}

let flushing: Promise<FlushResult> | null = null;
let nextPass: ReturnType<typeof setTimeout> | undefined;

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

/** Nothing is locked while the network is waited for: before each write the newest list is looked at. */
async function flush(): Promise<FlushResult> {
  const tried = new Set<string>();
  const kept: OfflineMutation[] = [];
  const counts = { ok: 0, dead: 0 };
  try {
    await AuthSessionManager.ensureFreshAccessToken();
    for (;;) {
      const waiting = await listPendingMutations();
      const isHeldUp = behind(kept);
      const entry = withoutLeft(waiting).find((item) => !tried.has(item.id) && !isHeldUp(item));
      // No wait from here to the end, or somebody could join a pass that has stopped looking.
      if (!entry || !getIsOnlineCached()) return { ...counts, pending: waiting.length };
      // Once one write got through, the server is there for all.
      if (entry.retries > 0 && counts.ok === 0) await pause(backoffDelayMs(entry.retries));
      // The tablet may have changed hands meanwhile.
      if (!isDeliverable(entry, currentAccountStamp())) continue;

      tried.add(entry.id);
      const outcome = await replay(entry);
      // The session's trouble is not the write's: it and all after it wait for the next pass.
      if (outcome === 'session') return { ...counts, pending: waiting.length };
      if (outcome === 'kept') kept.push(entry);
      else if (outcome !== 'left') counts[outcome] += 1;
    }
  } finally {
    flushing = null;
    clearTimeout(nextPass);
    if (kept.length > 0) {
      nextPass = setTimeout(() => void flushQueuedMutations().catch(() => undefined), NEXT_PASS_AFTER_MS);
    }
  }
}

/** "/orders/1" for everything that is done to that order; null for what adds to a list. Only ids have digits in them. */
function recordOf({ url, method }: OfflineMutation): string | null {
  const path = url.split('?', 1)[0]!;
  const record = path.match(/^.*?\/[^/]*\d[^/]*/)?.[0];
  return record ?? (method.toUpperCase() === 'POST' ? null : path);
}

/**
 * Where a write has to wait, later ones to the same record wait behind it: an order isn't paid before its dishes are on it.
 * What adds to a list, or moves between records, names in its body those that it needs.
 */
function behind(kept: readonly OfflineMutation[]): (entry: OfflineMutation) => boolean {
  const records = new Set(kept.map(recordOf));
  const bodies = JSON.stringify(
    kept.filter((entry) => !recordOf(entry)).map(({ data }) => parseRequestBody(data)),
  );
  return (entry) => {
    const record = recordOf(entry);
    return record !== null && (records.has(record) || bodies.includes(`"${record.split('/').at(-1)}"`));
  };
}

/** Without what has to wait for another user, and what that user did to the same record afterwards. */
function withoutLeft(waiting: readonly OfflineMutation[]): OfflineMutation[] {
  const present = currentAccountStamp();
  const left = new Set<string>();
  return waiting.filter((entry) => {
    const record = recordOf(entry);
    const place = `${entry.account?.userId} ${record}`;
    if (isDeliverable(entry, present) && !left.has(place)) return true;
    if (record) left.add(place);
    return false;
  });
}

async function replay(entry: OfflineMutation): Promise<'ok' | 'dead' | 'kept' | 'left' | 'session'> {
  try {
    await withPosAuthRetry(() => send(entry));
  } catch (error) {
    if (isSessionError(error)) return 'session';
    return keepOrBury(entry, error).catch(() => 'kept');
  }
  // A full device must not hold up the writes behind: this one is sent again next time, and the server counts it once.
  await removeMutation(entry.id).catch(() => undefined);
  reportMutation('offline_queue_success', 'info', entry, { syncLatencyMs: Date.now() - entry.enqueuedAt });
  return 'ok';
}

function send({ id, url, method, data, replayHeaders }: OfflineMutation): Promise<unknown> {
  return apiClient.request({
    url,
    method,
    data,
    headers: replayHeaders,
    // A write that was never sent goes out under its own id, the same at every try.
    __requestId: id,
    __skipOfflineQueue: true,
  });
}

async function keepOrBury(entry: OfflineMutation, error: unknown): Promise<'dead' | 'kept' | 'left'> {
  const lastError = describeError(error);
  const failed: OfflineMutation = { ...entry, retries: entry.retries + 1, lastError };
  const present = currentAccountStamp();
  if (getHttpStatus(error) === 403 && present) {
    failed.refusedTo = [...new Set(entry.refusedTo).add(present.userId)];
    if (!isSameAccount(entry.account, present)) {
      await keepFailedMutation(failed);
      reportMutation('offline_queue_failure', 'warning', failed, { error: lastError });
      return 'left';
    }
  }
  if (!isRetryableMutationError(error)) {
    await buryMutation(failed, lastError);
    reportMutation('offline_queue_dead_letter', 'error', failed, { error: lastError });
    if (!wasRefusedBefore(entry)) onRefused?.(entry.url, error);
    return 'dead';
  }
  await keepFailedMutation(failed);
  const keptInQueue = failed.retries >= REPORT_KEPT_AFTER || undefined;
  reportMutation('offline_queue_failure', 'warning', failed, { error: lastError, keptInQueue });
  return 'kept';
}

const wasRefusedBefore = (entry: OfflineMutation) => 'failedAt' in entry;

/** True when the write may succeed later; false when the server will never take it. */
function isRetryableMutationError(error: unknown): boolean {
  const status = getHttpStatus(error);
  if (status !== null) return status >= 500 || [401, 408, 429].includes(status);
  return isSessionError(error) || isNetworkError(error) || isOfflineQueuedError(error);
}

function isSessionError(error: unknown): boolean {
  return isAuthSessionEndedError(error) || isAuthTransientError(error);
}

function backoffDelayMs(retries: number): number {
  return Math.min(1000 * 2 ** (retries - 1), 8000);
}

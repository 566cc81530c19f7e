import { AuthSessionManager } from '@/auth/AuthSessionManager';
import { currentAccountStamp, isSameAccount } from '@/auth/accountStamp';
import { apiClient } from '@/services/apiClient/client';
import {
  describeError,
  getHttpStatus,
  isAuthSessionEndedError,
  isAuthTransientError,
  isNetworkError,
  isOfflineQueuedError,
} from '@/services/apiClient/errors';
import { withPosAuthRetry } from '@/services/apiClient/sessionStep';
import { getIsOnlineCached } from '@/services/network';
import { reportMutation } from './mutationReports';
import {
  buryMutation,
  getPendingMutationCount,
  keepFailedMutation,
  listPendingMutations,
  type OfflineMutation,
  removeMutation,
} from './mutationStore';

export {
  enqueueMutation,
  getPendingMutationCount,
  listPendingMutations,
  OFFLINE_MUTATION_QUEUE_CHANGED,
  OFFLINE_QUEUE_FULL_RESULT,
  type OfflineMutation,
  requeueDeadLetterMutations,
} from './mutationStore';

export interface FlushResult {
  /** Writes that the server took. */
  ok: number;
  /** Writes that it refused for good. */
  dead: number;
  /** Writes that still wait. */
  pending: number;
}

/** From this many failures on, reports say that the write is being kept. */
const REPORT_KEPT_AFTER = 50;

let flushing: Promise<FlushResult> | null = null;

/**
 * Sends the waiting writes of the signed-in account, in order. One pass runs at a time: whoever asks meanwhile joins it,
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
  const counts = { ok: 0, dead: 0 };
  try {
    await AuthSessionManager.ensureFreshAccessToken();
    for (;;) {
      const waiting = await listPendingMutations();
      const entry = firstOwn(waiting.filter(({ id }) => !tried.has(id)));
      // No wait from here to the end, or somebody could join a pass that has stopped looking.
      if (!entry || !getIsOnlineCached()) return { ...counts, pending: waiting.length };
      if (entry.retries > 0) await wait(backoffDelayMs(entry.retries));
      // The tablet may have changed hands meanwhile.
      if (!firstOwn([entry])) continue;

      tried.add(entry.id);
      const outcome = await replay(entry);
      // The session's trouble is not the write's: it and all after it wait for the next pass.
      if (outcome === 'session') return { ...counts, pending: waiting.length };
      if (outcome !== 'kept') counts[outcome] += 1;
    }
  } finally {
    flushing = null;
  }
}

function firstOwn(entries: readonly OfflineMutation[]): OfflineMutation | undefined {
  const account = currentAccountStamp();
  return entries.find((entry) => isSameAccount(entry.account, account));
}

async function replay(entry: OfflineMutation): Promise<'ok' | 'dead' | 'kept' | 'session'> {
  try {
    await withPosAuthRetry(() => send(entry));
  } catch (error) {
    return isSessionError(error) ? 'session' : keepOrBury(entry, error);
  }
  await removeMutation(entry.id);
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

async function keepOrBury(entry: OfflineMutation, error: unknown): Promise<'dead' | 'kept'> {
  const lastError = describeError(error);
  const failed = { ...entry, retries: entry.retries + 1, lastError };
  if (!isRetryableMutationError(error)) {
    await buryMutation(failed, lastError);
    reportMutation('offline_queue_dead_letter', 'error', failed, { error: lastError });
    return 'dead';
  }
  await keepFailedMutation(failed);
  const keptInQueue = failed.retries >= REPORT_KEPT_AFTER || undefined;
  reportMutation('offline_queue_failure', 'warning', failed, { error: lastError, keptInQueue });
  return 'kept';
}

/** True when the write may succeed later; false when the server will never take it. */
export function isRetryableMutationError(error: unknown): boolean {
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

function wait(delayMs: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, delayMs));
}

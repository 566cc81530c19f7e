import { AxiosError } from 'axios';
import {
  getAuthErrorCode,
  getErrorMessage,
  getFailureCode,
  getHttpStatus,
  SESSION_REVOKED_CODES,
} from '@/server/http/errors';
import { isRecord, readText } from '@/utils/serverValues';
import { withTimeout } from '@/utils/withTimeout';
import { authAPI } from './api';
import { pauseBackgroundTasks, resumeBackgroundTasks } from './backgroundCoordinator';
import { isExpiring } from './jwt';
import { admitWaitingRefresh, type LifecycleTurn, withLifecycleLock } from './lifecycleLock';
import { canAttemptRefresh, recordRefreshFailure, recordRefreshSuccess } from './refreshCircuit';
import { beginRefreshQueue, getRefreshQueueDepth, releaseRefreshQueue } from './refreshQueue';
import { endSession } from './sessionEnd';
import { assertGeneration, getGeneration, rotateSessionTokens } from './sessionIdentity';
import { isSignedInState } from './sessionSnapshot';
import { emitSessionEvent, getState, transitionTo, tryTransitionTo } from './sessionState';
import { logAuthEvent, logRefreshOutcome } from './sessionTelemetry';
import { adoptNewTokens, ensureIdentity } from './sessionTokens';
import { getPersistedMemoryTokens } from './tokenStorage';
import type { AuthSessionState, RefreshOutcome, RefreshResult } from './types';

/** A little more than the request's own limit, in case the transport never reports back. */
const WAIT_AT_MOST_MS = 12_050;

const REFRESHABLE_STATES: readonly AuthSessionState[] = [
  'AUTHENTICATED',
  'HYDRATING',
  'VALIDATING',
  'RECOVERING',
];

interface RefreshOptions {
  reason?: string;
  /** Ask the server even when the access token is still fresh. */
  force?: boolean;
}

let inFlight: Promise<RefreshResult> | null = null;

export function isRefreshInFlight(): boolean {
  return inFlight !== null;
}

/**
 * Buys a new pair of tokens. One refresh runs at a time and everybody who asks meanwhile gets its result; none ever
 * rejects. Callers that hold the lifecycle lock hand down their turn.
 */
export async function refresh(
  { reason = 'refresh', force = false }: RefreshOptions = {},
  turn?: LifecycleTurn,
): Promise<RefreshResult> {
  if (inFlight) {
    logAuthEvent('QUEUE_WAIT', { reason, depth: getRefreshQueueDepth() + 1 });
    if (turn) admitWaitingRefresh(turn);
    return inFlight;
  }

  const { accessToken, refreshToken } = getPersistedMemoryTokens();
  if (!refreshToken) {
    const result = held('NO_REFRESH_TOKEN', !accessToken);
    // Before the stored session was read there are no tokens either: ending it then would sign the user out.
    if (result.sessionDead && isSignedInState()) await endSession('no_refresh_token', turn);
    return answerWaiting(result);
  }
  if (!force && accessToken && !isExpiring(accessToken)) return answerWaiting(held('SUCCESS'));
  if (!canAttemptRefresh()) {
    logRefreshOutcome('CIRCUIT_OPEN', { reason });
    return answerWaiting(held('CIRCUIT_OPEN'));
  }

  inFlight = new Promise((answer) => {
    withLifecycleLock('refresh', (ownTurn) => run(reason, ownTurn, answer), {
      turn,
      allowReentrantRefresh: true,
    })
      // Whatever went wrong, nobody may wait for ever.
      .catch(() => answer(held('NETWORK_ERROR')))
      .finally(() => {
        inFlight = null;
      });
  });
  return inFlight;
}

/** Refreshes only when the access token is missing or about to expire. */
export async function ensureFreshAccessToken(): Promise<RefreshResult> {
  const { accessToken, refreshToken } = getPersistedMemoryTokens();
  if (!accessToken && !refreshToken) return dead('NO_REFRESH_TOKEN');
  if (!accessToken || isExpiring(accessToken)) return refresh({ reason: 'ensure_fresh', force: true });
  return held('SUCCESS');
}

export function forceRefresh(): Promise<RefreshResult> {
  return refresh({ reason: 'force', force: true });
}

async function run(
  reason: string,
  turn: LifecycleTurn,
  answer: (result: RefreshResult) => void,
): Promise<void> {
  // Read again: a sign-out may have had its turn since the refresh was asked for.
  if (!getPersistedMemoryTokens().refreshToken) {
    answer(answerWaiting(dead('NO_REFRESH_TOKEN')));
    return;
  }

  beginRefreshQueue();
  pauseBackgroundTasks();
  logAuthEvent('BACKGROUND_PAUSE', { reason: 'refresh' });
  emitSessionEvent('BACKGROUND_PAUSE', { reason: 'refresh' });
  if (REFRESHABLE_STATES.includes(getState())) tryTransitionTo('REFRESHING', 'refresh_start', reason);

  const { result, endReason = result.outcome } = await renewTokens(reason);
  answerWaiting(result);
  resumeBackgroundTasks();
  if (result.outcome === 'SUCCESS') {
    logAuthEvent('BACKGROUND_RESUME', { reason: 'refresh_ok' });
    emitSessionEvent('BACKGROUND_RESUME', { reason: 'refresh_ok' });
  }
  answer(result);
  // No `await` between the answer and this change of state: whoever was just answered must find the new state.
  if (result.sessionDead) await endSession(endReason, turn);
  else tryTransitionTo('AUTHENTICATED', 'refresh_transient_fail', result.outcome);
}

interface Renewal {
  result: RefreshResult;
  /** Why the session ends, when the outcome doesn't say it. */
  endReason?: string;
}

async function renewTokens(reason: string): Promise<Renewal> {
  const startedAt = Date.now();
  try {
    await ensureIdentity();
    const generation = getGeneration();
    logAuthEvent('TOKEN_REFRESH', { reason, generation });
    const reply = await askServer().catch((error: unknown) => ({ error }));
    if (!assertGeneration(generation)) {
      // The tokens were replaced while the server was asked: its reply is about the old ones.
      logRefreshOutcome('STALE_GENERATION', { expectedGeneration: generation });
      return { result: held('STALE_GENERATION') };
    }
    if ('error' in reply) throw reply.error;

    const tokens = extractTokensFromRefreshResponse(reply.data);
    if (tokens.accessToken) return { result: await takeTokens(tokens, generation, reason, startedAt) };
    recordRefreshFailure(true);
    logRefreshOutcome('INVALID_REFRESH');
    return { result: dead('INVALID_REFRESH'), endReason: 'refresh_empty_access' };
  } catch (error) {
    const outcome = classifyRefreshError(error);
    const sessionDead = outcome === 'INVALID_REFRESH' || outcome === 'SESSION_REVOKED';
    recordRefreshFailure(sessionDead);
    logRefreshOutcome(outcome, { reason, durationMs: Date.now() - startedAt });
    return { result: sessionDead ? { ...dead(outcome), generation: getGeneration() } : held(outcome) };
  }
}

let stopWaiting: () => void = () => undefined;

/** Signing out doesn't wait for tokens that nobody will use. */
export function abandonRefresh(): void {
  stopWaiting();
}

function askServer() {
  const refreshToken = getPersistedMemoryTokens().refreshToken ?? '';
  const abandoned = new Promise<never>((_, reject) => {
    stopWaiting = () => reject(new AxiosError('refresh_abandoned', AxiosError.ERR_CANCELED));
  });
  return withTimeout(
    Promise.race([authAPI.refresh({ refreshToken }), abandoned]),
    WAIT_AT_MOST_MS,
    () => new AxiosError('refresh_timeout', AxiosError.ECONNABORTED),
  );
}

async function takeTokens(
  tokens: ReplyTokens,
  expectedGeneration: number,
  reason: string,
  startedAt: number,
): Promise<RefreshResult> {
  const identity = rotateSessionTokens(expectedGeneration, tokens)!;
  const { accessToken, generation } = identity;
  await adoptNewTokens(identity);
  recordRefreshSuccess();
  transitionTo('AUTHENTICATED', 'refresh_ok');

  const outcome = 'SUCCESS';
  const durationMs = Date.now() - startedAt;
  logRefreshOutcome(outcome, { reason, generation, durationMs });
  emitSessionEvent('TOKEN_ROTATED', { outcome, generation, durationMs });
  emitSessionEvent('GENERATION_CHANGED', { generation });
  emitSessionEvent('REFRESH', { outcome, reason, generation, durationMs });
  logAuthEvent('QUEUE_RELEASE', { depth: getRefreshQueueDepth(), outcome });
  return { outcome, accessToken, refreshToken: identity.refreshToken, sessionDead: false, generation };
}

interface ReplyTokens {
  accessToken: string;
  refreshToken: string;
}

/** The server wraps the tokens in `data` or not; '' stands for a missing one. */
function extractTokensFromRefreshResponse(body: unknown): ReplyTokens {
  const outer = isRecord(body) ? body : {};
  const inner = isRecord(outer.data) ? outer.data : {};
  return {
    accessToken: readText(inner.accessToken || inner.token || outer.accessToken || outer.token),
    refreshToken: readText(inner.refreshToken || outer.refreshToken),
  };
}

function classifyRefreshError(error: unknown): RefreshOutcome {
  const serverCode = getAuthErrorCode(error);
  const status = getHttpStatus(error);
  const code = getFailureCode(error);
  if (serverCode === 'REFRESH_INVALID' || serverCode === 'INVALID_TOKEN') return 'INVALID_REFRESH';
  if (SESSION_REVOKED_CODES.has(serverCode)) return 'SESSION_REVOKED';
  if (status === 401 || status === 403) return 'INVALID_REFRESH';
  if (code === 'ERR_OFFLINE') return 'OFFLINE';
  if (code === 'ECONNABORTED' || getErrorMessage(error).includes('timeout')) return 'TIMEOUT';
  return status === null ? 'NETWORK_ERROR' : 'SERVER_ERROR';
}

/** The session goes on with the tokens it holds. */
function held(outcome: RefreshOutcome, sessionDead = false): RefreshResult {
  const { accessToken, refreshToken } = getPersistedMemoryTokens();
  return { outcome, accessToken, refreshToken, sessionDead, generation: getGeneration() };
}

function dead(outcome: RefreshOutcome): RefreshResult {
  return { outcome, accessToken: null, refreshToken: null, sessionDead: true };
}

/** Answers all requests that wait for a refresh, also when it ends before the server was asked. */
function answerWaiting(result: RefreshResult): RefreshResult {
  releaseRefreshQueue(result);
  return result;
}

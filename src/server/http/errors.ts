import type { InternalAxiosRequestConfig } from 'axios';
import { isRecord, readText } from '@/utils/serverValues';

/** The session is over: the user must sign in again. `outcome` says why. */
export class AuthSessionEndedError extends Error {
  override readonly name = 'AuthSessionEndedError';
  readonly isAuthSessionEnded = true;

  constructor(readonly outcome: string = 'unauthorized') {
    super('Session ended');
  }
}

/** The session is recovering: the request may be tried again later. `outcome` says why. */
export class AuthTransientError extends Error {
  override readonly name = 'AuthTransientError';
  readonly isAuthTransient = true;

  constructor(readonly outcome: string = 'refresh_transient') {
    super('Auth recovering');
  }
}

/** The write waits on the device and will be sent when the network is back: neither a success nor a failure. */
export class OfflineQueuedError extends Error {
  readonly code = 'ERR_OFFLINE';
  /** True when the write was kept before anything was sent. */
  readonly __queued?: true;

  constructor(
    /** Missing where something larger than one request waits. */
    readonly config?: InternalAxiosRequestConfig,
    /** The network failure after which the write was kept, when it had been sent. */
    readonly original?: unknown,
  ) {
    super('OfflineError');
    if (!original) this.__queued = true;
  }
}

/** Codes with which the server says that the session is revoked. */
export const SESSION_REVOKED_CODES: ReadonlySet<string> = new Set([
  'SESSION_INVALIDATED',
  'INVALID_TOKEN',
  'ACCESS_TOKEN_REQUIRED',
  'REFRESH_INVALID',
  'TOKEN_REVOKED',
  'AUTH_FAILED',
]);

const fields = (error: unknown) => (isRecord(error) ? error : {});
const replyOf = (error: unknown) => fields(fields(error).response);

export function isAuthSessionEndedError(error: unknown): boolean {
  return fields(error).isAuthSessionEnded === true;
}

export function isAuthTransientError(error: unknown): boolean {
  return fields(error).isAuthTransient === true;
}

/** True for a write that waits on the device. Show it as saved for later, don't undo it and don't offer it again. */
export function isOfflineQueuedError(error: unknown): error is OfflineQueuedError {
  const { code, message, __queued } = fields(error);
  return code === 'ERR_OFFLINE' || message === 'OfflineError' || __queued === true;
}

export function getHttpStatus(error: unknown): number | null {
  const { status } = replyOf(error);
  return typeof status === 'number' ? status : null;
}

/** For a delete: a record that isn't there any more counts as deleted, for another device was faster. */
export async function goneIsDone(deletion: Promise<unknown>): Promise<void> {
  await deletion.catch((error) => {
    if (getHttpStatus(error) !== 404) throw error;
  });
}

/** The server was reached and failed by itself. */
export const isServerFault = (error: unknown): boolean => (getHttpStatus(error) ?? 0) >= 500;

/** An error of the server itself, or too many requests, says nothing about what was asked. */
export const isRefusalStatus = (status: number): boolean =>
  status >= 400 && status < 500 && status !== 408 && status !== 429;

/** After any other error the server may have done what was asked. */
export const isRefusal = (error: unknown): boolean => isRefusalStatus(getHttpStatus(error) ?? 0);

/** The server won't take what was sent, whoever sends it. 401 and 403 are no such answer: they speak of the user. */
export const isContentRefusal = (error: unknown): boolean =>
  [400, 404, 409, 422].includes(getHttpStatus(error) ?? 0);

export function isHttp401(error: unknown): boolean {
  return getHttpStatus(error) === 401;
}

/** The server's own error code, '' when it sent none. */
export function getAuthErrorCode(error: unknown): string {
  return String(fields(replyOf(error).data).code ?? '').trim();
}

/** The failure's code ("ERR_NETWORK"), '' when it has none. */
export function getFailureCode(error: unknown): string {
  return readText(fields(error).code);
}

/** The server's sentence for the user, '' when it sent none. */
export function getServerMessage(error: unknown): string {
  return readText(fields(replyOf(error).data).message);
}

export function getErrorMessage(error: unknown): string {
  return readText(fields(error).message);
}

/** The server's message, else the error's own, else the error as text: for reports and lists, not for users. */
export function describeError(error: unknown): string {
  return getServerMessage(error) || getErrorMessage(error) || String(error);
}

/** Signing out, or whoever sent the request, has ended it. */
export const isCancelled = (error: unknown): boolean => getFailureCode(error) === 'ERR_CANCELED';

/** The network failed, the time ran out or the request was cancelled: the server may or may not have done the work. */
export function isNetworkError(error: unknown): boolean {
  return (
    getHttpStatus(error) === null &&
    (/^(ERR_NETWORK|ECONNABORTED|ERR_CANCELED)$/.test(getFailureCode(error)) ||
      getErrorMessage(error) === 'Network Error')
  );
}

const AUTH_WORDS =
  /status code 401|\b401\b|unauthorized|not authorized|access token expired|session expired|invalid token|token expired/i;

export function isAuthHttpError(error: unknown): boolean {
  const status = getHttpStatus(error);
  const code = getAuthErrorCode(error);
  return (
    isAuthSessionEndedError(error) ||
    isAuthTransientError(error) ||
    status === 401 ||
    status === 403 ||
    code === 'TOKEN_EXPIRED' ||
    SESSION_REVOKED_CODES.has(code) ||
    AUTH_WORDS.test(getErrorMessage(error) || getServerMessage(error))
  );
}

/** The session error for a refresh that brought no token. */
export function authRejectForRefreshOutcome(
  outcome: string | null | undefined,
  sessionDead: boolean,
): AuthSessionEndedError | AuthTransientError {
  return sessionDead
    ? new AuthSessionEndedError(outcome || undefined)
    : new AuthTransientError(outcome || undefined);
}

const DEFAULT_FALLBACK = 'Could not complete. Please try again.';
export const OFFLINE_QUEUED_TEXT = 'You are offline. Changes will sync when connected.';

/** Turns any error into a sentence for a screen; words about tokens and status codes never get there. */
export function sanitizeUserFacingError(error: unknown, fallback: string = DEFAULT_FALLBACK): string {
  const code = getFailureCode(error);
  const message = getErrorMessage(error);
  if (isAuthSessionEndedError(error)) return 'Please sign in again.';
  if (isAuthHttpError(error) || isCancelled(error)) return fallback;
  if (code === 'ERR_OFFLINE') return OFFLINE_QUEUED_TEXT;
  if (code === 'ERR_NETWORK' || message === 'Network Error') {
    return 'Network unavailable. Check your connection and try again.';
  }
  if (code === 'ECONNABORTED') return 'Request timed out. Please try again.';

  const serverMessage = getServerMessage(error);
  if (serverMessage && !/401|unauthorized|not authorized|token|session expired/i.test(serverMessage)) {
    return serverMessage;
  }
  if (
    message &&
    message !== 'OfflineError' &&
    !/status code|401|unauthorized|token|session expired/i.test(message)
  ) {
    return message;
  }
  return fallback;
}

/** The same, but a missing right is told in the server's words: `fallback` says nothing about it. */
export const explainFailure = (error: unknown, fallback: string): string =>
  (getHttpStatus(error) === 403 && getServerMessage(error)) || sanitizeUserFacingError(error, fallback);

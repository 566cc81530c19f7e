import { AxiosError, type AxiosResponse, type InternalAxiosRequestConfig } from 'axios';
import { createAuthCancelToken, getAuthCancelEpoch } from '@/server/session/cancelTokens';
import type { RefreshResult, RequestGateResult } from '@/server/session/types';
import {
  AuthSessionEndedError,
  AuthTransientError,
  authRejectForRefreshOutcome,
  getAuthErrorCode,
  getHttpStatus,
  isHttp401,
} from './errors';

/** What the client needs of the session. The session's manager plugs itself in when the app starts. */
interface ClientSession {
  authorizeRequest(): Promise<RequestGateResult>;
  getAccessToken(): string | null;
  getRefreshToken(): string | null;
  isAuthenticated(): boolean;
  ensureFreshAccessToken(): Promise<RefreshResult>;
  forceRefresh(): Promise<RefreshResult>;
  /** Null while the server refuses new tokens too. */
  renewRefusedToken(): Promise<RefreshResult | null>;
  /** Tells what became of a request that was sent again with a new token. */
  judgeRenewedToken(token: string | null, isAccepted: boolean): void;
  /** Resolves when the session has ended, or has been saved after all. */
  expireSession(reason: string): Promise<void>;
}

const NO_TOKENS: RefreshResult = {
  outcome: 'NO_REFRESH_TOKEN',
  accessToken: null,
  refreshToken: null,
  sessionDead: true,
};

let session: ClientSession = {
  authorizeRequest: async () => ({ allowed: false, reason: 'NO_SESSION' }),
  getAccessToken: () => null,
  getRefreshToken: () => null,
  isAuthenticated: () => false,
  ensureFreshAccessToken: async () => NO_TOKENS,
  forceRefresh: async () => NO_TOKENS,
  renewRefusedToken: async () => NO_TOKENS,
  judgeRenewedToken: () => undefined,
  expireSession: async () => undefined,
};

export function attachSession(next: ClientSession): void {
  session = next;
}

/** Requests that run while nobody is signed in. */
const NO_SESSION_ROUTES =
  /\/auth\/(login|refresh|register|verify-registration-otp|firebase\/verify|firebase\/password-reset-verify|apple\/verify|forgot-password|verify-forgot-password-otp|resend-otp|reset-password-otp)|\/healthz/i;
const SIGN_OUT_ROUTE = /\/auth\/logout/;

/** Gives the request the user's token, or rejects with a session error when it must not be sent. */
export async function authorize(config: InternalAxiosRequestConfig): Promise<void> {
  const { url = '', headers } = config;
  if (config.__skipAuthHeader || NO_SESSION_ROUTES.test(url)) return;
  headers.delete('Authorization');
  if (SIGN_OUT_ROUTE.test(url)) {
    // Signing out and its like are sent while the session ends, when the gate refuses all other requests.
    const token = session.getAccessToken();
    if (token) headers.set('Authorization', `Bearer ${token}`);
    return;
  }

  const epoch = getAuthCancelEpoch();
  const answer = await session.authorizeRequest();
  // A sign-out that began while this waited has cancelled every other request.
  if (getAuthCancelEpoch() !== epoch) throw new AuthSessionEndedError('STATE_BLOCKED');
  if (!answer.allowed) {
    // The server can't be reached to renew the token: the request fails as if it had been sent, so a write waits for the
    // network.
    if (answer.reason === 'UNREACHABLE')
      throw new AxiosError('Network Error', AxiosError.ERR_NETWORK, config);
    throw refuse(answer.reason, answer.refreshResult);
  }
  headers.set('Authorization', `Bearer ${answer.accessToken}`);
  if (!config.cancelToken) {
    config.__authCancelSource = createAuthCancelToken(config);
    config.cancelToken = config.__authCancelSource.token;
  }
}

function refuse(reason: string, refreshed?: RefreshResult): Error {
  const isForeign = reason === 'TENANT_MISMATCH' || reason === 'LEASE_EXPIRED';
  const isDead = isForeign || refreshed?.sessionDead === true;
  if (isDead) void session.expireSession(isForeign ? reason : refreshed!.outcome).catch(() => undefined);
  return isDead || !session.getRefreshToken()
    ? new AuthSessionEndedError(reason)
    : new AuthTransientError(reason);
}

/** A 401 that a new token may mend. Signing in and out get theirs unchanged. */
export function isRefusedToken({ url = '' }: InternalAxiosRequestConfig, error: unknown): boolean {
  return isHttp401(error) && !NO_SESSION_ROUTES.test(url) && !SIGN_OUT_ROUTE.test(url);
}

/**
 * Gets a new token and sends the request once more. Only a refused renewal ends the session: what is refused even with a
 * new token tells of a fault at the server, maybe of one route.
 */
export async function retryWithNewToken(
  config: InternalAxiosRequestConfig,
  error: unknown,
  resend: (config: InternalAxiosRequestConfig) => Promise<AxiosResponse>,
): Promise<AxiosResponse> {
  const code = getAuthErrorCode(error);
  if (session.getRefreshToken() === null) {
    if (config.__skipSessionLogout) throw new AuthTransientError(code || 'no_refresh');
    const reason = code || 'unauthorized';
    await session.expireSession(reason);
    throw session.isAuthenticated() ? new AuthTransientError(reason) : new AuthSessionEndedError(reason);
  }
  if (config._retry) {
    session.judgeRenewedToken(tokenOf(config), false);
    throw new AuthTransientError(code || 'unauthorized_retry');
  }

  // Another request may have brought a new token since this one was sent.
  const isReplaced = tokenOf(config) !== session.getAccessToken();
  const refreshed = await (isReplaced ? session.ensureFreshAccessToken() : session.renewRefusedToken());
  if (!refreshed) throw new AuthTransientError(code || 'unauthorized_retry');
  if (!refreshed.accessToken) {
    if (refreshed.sessionDead && !config.__skipSessionLogout) await session.expireSession(refreshed.outcome);
    throw authRejectForRefreshOutcome(refreshed.outcome, refreshed.sessionDead);
  }
  const token = refreshed.accessToken;
  const accept = () => session.judgeRenewedToken(token, true);
  const second = resend({ ...secondTry(config), _retry: true });
  return second.then(
    (reply) => {
      accept();
      return reply;
    },
    (failure) => {
      if (getHttpStatus(failure) !== null) accept();
      throw failure;
    },
  );
}

/** The same request once more. It needs a cancel token of its own: the first one is released. */
export function secondTry(config: InternalAxiosRequestConfig): InternalAxiosRequestConfig {
  const { cancelToken, __authCancelSource, ...again } = config;
  return { ...again, cancelToken: __authCancelSource ? undefined : cancelToken };
}

const tokenOf = ({ headers }: InternalAxiosRequestConfig): string =>
  String(headers.get('Authorization') ?? '').replace('Bearer ', '');

/** True when the session holds an access token that is good for a while; renews it if need be. */
export async function ensureAccessTokenFresh(): Promise<boolean> {
  const { outcome, accessToken } = await session.ensureFreshAccessToken();
  return outcome === 'SUCCESS' && accessToken !== null;
}

export async function forceRefreshAccessToken(): Promise<string | null> {
  return (await session.forceRefresh()).accessToken;
}

/** Runs an operation once more with a new token when it fails with a 401 that the client has let through. */
export async function withPosAuthRetry<T>(operation: () => Promise<T>): Promise<T> {
  try {
    return await operation();
  } catch (error) {
    if (isHttp401(error) && (await session.renewRefusedToken())?.accessToken) return operation();
    throw error;
  }
}

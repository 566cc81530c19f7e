import axios, { type InternalAxiosRequestConfig } from 'axios';
import { getIsOnlineCached } from '@/server/offline/network';
import { releaseAuthCancelToken } from '@/server/session/cancelTokens';
import { isRecord } from '@/utils/serverValues';
import { getApiBaseURL } from './baseUrl';
import { getErrorMessage, getFailureCode, getHttpStatus, isNetworkError } from './errors';
import { recordNetworkRequestDiag } from './networkDiagnostics';
import { isQueueable, keepForLater } from './offlineStep';
import { setRequestIds } from './requestIds';
import { authorize, isRefusedToken, retryWithNewToken } from './sessionStep';

declare module 'axios' {
  interface AxiosRequestConfig {
    /** The write is never kept for later: without a network it fails. */
    __skipOfflineQueue?: boolean;
    /** The request goes without the user's token. */
    __skipAuthHeader?: boolean;
    /** A 401 never ends the session. */
    __skipSessionLogout?: boolean;

    // Set by the client while the request runs:
    __requestId?: string;
    __startMs?: number;
    __authCancelSource?: CancelTokenSource;
    /** This is the second try, after a 401 and a token refresh. */
    _retry?: boolean;
  }
}

/** The one HTTP client of the app: every request of the REST families goes through it. */
export const apiClient = axios.create({
  timeout: 30_000,
  headers: { 'Content-Type': 'application/json' },
});

apiClient.interceptors.request.use(async (config) => {
  config.baseURL = getApiBaseURL();
  if (!getIsOnlineCached() && isQueueable(config)) throw await keepForLater(config);
  await authorize(config);
  // Without a type the transport sets the one of a form, with its boundary.
  if (config.data instanceof FormData) config.headers.delete('Content-Type');
  setRequestIds(config);
  config.__startMs = Date.now();
  return config;
});

apiClient.interceptors.response.use(
  (response) => {
    finish(response.config, response.status, null);
    return response;
  },
  async (error: unknown) => {
    // Refusals of the session and what a sign-out cancelled carry no request: they reach the caller as they are.
    const config = isRecord(error) ? (error.config as InternalAxiosRequestConfig | undefined) : undefined;
    finish(config, getHttpStatus(error), getFailureCode(error) || getErrorMessage(error) || 'error');
    if (config && isNetworkError(error) && isQueueable(config)) throw await keepForLater(config, error);
    if (config && isRefusedToken(config, error)) return retryWithNewToken(config, error, apiClient.request);
    throw error;
  },
);

function finish(
  config: InternalAxiosRequestConfig | undefined,
  status: number | null,
  failureReason: string | null,
): void {
  if (config?.__authCancelSource) releaseAuthCancelToken(config.__authCancelSource);
  const isRetry = config?._retry === true;
  recordNetworkRequestDiag({
    requestId: config?.__requestId,
    method: config?.method,
    url: config?.url,
    status,
    latencyMs: config?.__startMs ? Date.now() - config.__startMs : null,
    retryCount: isRetry ? 1 : 0,
    refreshTriggered: isRetry,
    failureReason,
  });
}

import axios, { AxiosError, type AxiosResponse, type InternalAxiosRequestConfig } from 'axios';
import { getIsOnlineCached } from '@/server/offline/network';
import { beginWrite, endWrite, failWrite } from '@/server/offline/writesUnderWay';
import { releaseAuthCancelToken } from '@/server/session/cancelTokens';
import { isRecord } from '@/utils/serverValues';
import { getApiBaseURL } from './baseUrl';
import { getErrorMessage, getFailureCode, getHttpStatus, isNetworkError } from './errors';
import { recordNetworkRequestDiag } from './networkDiagnostics';
import { forgetOvertaken, isQueueable, keepForLater } from './offlineStep';
import { readServerData } from './readServerData';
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
    /** For typed values: the record as the form found it. Sent late, the write replaces nothing else. */
    __seen?: object;

    // Set by the client while the request runs:
    __requestId?: string;
    __startMs?: number;
    /** When the user meant it: long before, for a write that has waited. */
    __meantAt?: number;
    /** Under which it waits, should it have to. */
    __writeId?: string;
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
  config.__meantAt ??= Date.now();
  beginWrite(config);
  await admit(config).catch((error) => {
    // Without its request, the failure isn't seen below.
    if (!isRecord(error) || !error.config) failWrite(config);
    throw error;
  });
  // Signing out cancels it. What was typed waits for its user then.
  void config.cancelToken?.promise.then(async (reason) => {
    if (isQueueable(config)) await keepForLater(config, reason);
    failWrite(config);
  });
  // Without a type the transport sets the one of a form, with its boundary.
  if (config.data instanceof FormData) config.headers.delete('Content-Type');
  setRequestIds(config);
  config.__startMs = Date.now();
  return config;
});

/** Rejects what has to wait for the network, and what the session doesn't let through. */
async function admit(config: InternalAxiosRequestConfig): Promise<void> {
  if (!getIsOnlineCached() && isQueueable(config)) throw await keepForLater(config);
  await authorize(config);
}

apiClient.interceptors.response.use(
  (response) => {
    if (isWebPage(response)) return handleFailure(notTheServer(response.config));
    finish(response.config, response.status, null);
    response.data = readServerData(response.data);
    endWrite(response.config);
    forgetOvertaken(response.config);
    return response;
  },
  (error: unknown) => {
    const response = isRecord(error) ? (error.response as AxiosResponse | undefined) : undefined;
    return handleFailure(response && isForeignRefusal(response) ? notTheServer(response.config) : error);
  },
);

async function handleFailure(error: unknown): Promise<AxiosResponse> {
  // Refusals of the session and what a sign-out cancelled carry no request: they reach the caller as they are.
  const config = isRecord(error) ? (error.config as InternalAxiosRequestConfig | undefined) : undefined;
  finish(config, getHttpStatus(error), getFailureCode(error) || getErrorMessage(error) || 'error');
  if (!config) throw error;
  try {
    if (isNetworkError(error) && isQueueable(config)) throw await keepForLater(config, error);
    if (isRefusedToken(config, error)) return await retryWithNewToken(config, error, apiClient.request);
    throw error;
  } catch (failure) {
    failWrite(config, failure);
    throw failure;
  }
}

/** The page of a Wi-Fi that wants a sign-in, or of a host that is being mended. A plain "OK" is the server's own. */
const isWebPage = ({ data, headers, config }: AxiosResponse): boolean =>
  typeof data === 'string'
    ? data.trimStart().startsWith('<')
    : config.responseType !== undefined && /text\/html/i.test(String(headers?.['content-type']));

/**
 * A refusal decides over the session and over what was sold, so the server itself must have said it. In plain words older
 * ones say only that they don't have a route. A page that lies on the host as a file can be read but not written to: 405.
 */
const isForeignRefusal = (response: AxiosResponse): boolean =>
  [401, 403, 404, 405, 407].includes(response.status) &&
  isWebPage(response) &&
  !/Cannot [A-Z]+ \//.test(String(response.data));

const notTheServer = (config: InternalAxiosRequestConfig) =>
  new AxiosError('Network Error', AxiosError.ERR_NETWORK, config);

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

import axios, { AxiosError, type AxiosResponse, type InternalAxiosRequestConfig } from 'axios';
import { hasInternet, heardSoFar, noteAnswer, noteLostRequest } from '@/server/offline/internet';
import { getIsOnlineCached } from '@/server/offline/network';
import { PATIENCE_MS } from '@/server/offline/patience';
import { beginWrite, endWrite, failWrite, WRITES } from '@/server/offline/writesUnderWay';
import { releaseAuthCancelToken } from '@/server/session/cancelTokens';
import { msSince } from '@/utils/msSince';
import { isRecord } from '@/utils/serverValues';
import { getApiBaseURL } from './baseUrl';
import { getErrorMessage, getFailureCode, getHttpStatus, isNetworkError } from './errors';
import { recordNetworkRequestDiag } from './networkDiagnostics';
import { forgetOvertaken, isQueueable, keepForLater } from './offlineStep';
import { readServerData } from './readServerData';
import { setRequestIds } from './requestIds';
import { authorize, isRefusedToken, retryWithNewToken, secondTry } from './sessionStep';
import { atOnce, inTurn } from './turns';

declare module 'axios' {
  interface AxiosRequestConfig {
    /** The write is never kept for later: without a network it fails. */
    __skipOfflineQueue?: boolean;
    /** A write, a payment or a paper waits for this read: it doesn't queue behind lists. */
    __goesAtOnce?: boolean;
    /** Whoever sends this write repeats it under the same key until the server has answered. */
    __isRepeated?: boolean;
    /** The request goes without the user's token. */
    __skipAuthHeader?: boolean;
    /** A 401 never ends the session. */
    __skipSessionLogout?: boolean;
    /**
     * For typed values: the record as the form found it. If the write is sent late, it replaces only the values that its
     * user saw there.
     */
    __seen?: object;
    /** For a payment: whose money was collected, and how much. Staff are told if it doesn't get into the books like that. */
    __collected?: { from: string; amount: number };

    // Set by the client while the request runs:
    __requestId?: string;
    __startMs?: number;
    /** How often the server had been heard when this was sent. */
    __heardBefore?: number;
    /** When the user meant it. For a write that has waited this was long ago. */
    __meantAt?: number;
    /** The id under which the write waits on the device if it can't be sent. */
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
    // An error without its request never reaches the response handler below, so the write's failure is noted here.
    if (!isRecord(error) || !error.config) failWrite(config);
    throw error;
  });
  // Without this header the transport sets the one of a form, with the boundary between its parts.
  if (config.data instanceof FormData) config.headers.delete('Content-Type');
  setRequestIds(config);
  // It is kept then, and sent again: nobody has to wait for a server that is out of reach.
  if (!hasInternet() && isQueueable(config)) config.timeout = PATIENCE_MS;
  config.adapter = transmit;
  return noteStart(config);
});

function noteStart(config: InternalAxiosRequestConfig): InternalAxiosRequestConfig {
  config.__startMs = Date.now();
  config.__heardBefore = heardSoFar();
  return config;
}

/** The last step. Time-outs begin here. */
function transmit(config: InternalAxiosRequestConfig): Promise<AxiosResponse> {
  const send = axios.getAdapter(apiClient.defaults.adapter);
  return isWrite(config) || config.__goesAtOnce
    ? atOnce(() => send(config))
    : inTurn(config, () => send(noteStart(config)));
}

const isWrite = ({ method = '' }: InternalAxiosRequestConfig) => WRITES.test(method);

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
    if (response && mayHideYes(response)) return sendOnceMore(response);
    return handleFailure(response && isForeignRefusal(response) ? notTheServer(response.config) : error);
  },
);

/** A gateway that gives up on the server doesn't know whether that has done the work. */
export const GATEWAY_FAILURES: readonly number[] = [502, 503, 504];

const mayHideYes = ({ status, config }: AxiosResponse): boolean =>
  GATEWAY_FAILURES.includes(status) &&
  isWrite(config) &&
  !config.__isRepeated &&
  !/^\/(auth|print-jobs)\//.test(config.url ?? '');

const SECOND_TRY_MS = 8_000;

/**
 * If the work was done, the server remembers its answer under the write's key. Both tries share their time, for somebody may
 * be waiting on the screen.
 */
function sendOnceMore(response: AxiosResponse): Promise<AxiosResponse> {
  const { status, config } = response;
  const { timeout = 0, __startMs = 0 } = config;
  finish(config, isForeignRefusal(response) ? null : status, `gateway ${status}`);
  return apiClient.request({
    ...secondTry(config),
    timeout: Math.max(timeout - msSince(__startMs), SECOND_TRY_MS),
    __isRepeated: true,
  });
}

async function handleFailure(error: unknown): Promise<AxiosResponse> {
  // Refusals of the session carry no request: they reach the caller as they are.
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

/**
 * A web page instead of data comes from a Wi-Fi that wants a sign-in, or from a host under repair. A plain "OK" is the
 * server's own.
 */
const isWebPage = ({ data, headers, config }: AxiosResponse): boolean =>
  typeof data === 'string'
    ? data.trimStart().startsWith('<')
    : config.responseType !== undefined && /text\/html/i.test(String(headers?.['content-type']));

/**
 * A refusal can end the session or reject a sale, so the server itself must have sent it, not a host that stands in its
 * place. Older servers answer with text only where they don't have the route ("Cannot GET /…"). A host that has put up a
 * page instead answers writes with 405. While the server is updated, its gateway fails in its place, with a page or nothing.
 */
function isForeignRefusal(response: AxiosResponse): boolean {
  const { status, data, headers, config } = response;
  if (GATEWAY_FAILURES.includes(status)) {
    return config.responseType ? !/json/i.test(String(headers?.['content-type'])) : !isRecord(data);
  }
  return (
    [401, 403, 404, 405, 407].includes(status) &&
    isWebPage(response) &&
    !/Cannot [A-Z]+ \//.test(String(data))
  );
}

const notTheServer = (config: InternalAxiosRequestConfig) =>
  new AxiosError('Network Error', AxiosError.ERR_NETWORK, config);

function finish(
  config: InternalAxiosRequestConfig | undefined,
  status: number | null,
  failureReason: string | null,
): void {
  if (config?.__authCancelSource) releaseAuthCancelToken(config.__authCancelSource);
  if (status !== null) noteAnswer();
  else if (config?.__heardBefore !== undefined && failureReason !== AxiosError.ERR_CANCELED)
    noteLostRequest(config.__heardBefore);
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

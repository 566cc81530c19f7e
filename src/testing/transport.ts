import axios, {
  type AxiosAdapter,
  AxiosError,
  type AxiosResponse,
  CanceledError,
  type InternalAxiosRequestConfig,
} from 'axios';
import { parseJson } from '@/utils/parseJson';

export interface SentRequest {
  method: string;
  /** Below the API base. */
  path: string;
  headers: Record<string, string | undefined>;
  body: unknown;
  at: number;
}

export interface Reply {
  status?: number;
  body?: unknown;
  delayMs?: number;
}

/** Answers a request. 'lost': the network fails. 'silent': no answer ever comes. */
export type Server = (request: SentRequest) => Reply | 'lost' | 'silent' | Promise<Reply | 'lost' | 'silent'>;

/** A transport for the HTTP client that ends at a function instead of a network. */
export function transportTo(server: Server, log: SentRequest[] = []): AxiosAdapter {
  return (config) =>
    new Promise((resolve, reject) => {
      const fail = (message: string, code: string) => reject(new AxiosError(message, code, config, null));
      const timer = config.timeout
        ? setTimeout(() => fail(`timeout of ${config.timeout}ms exceeded`, 'ECONNABORTED'), config.timeout)
        : undefined;
      config.cancelToken?.promise.then(reject);
      config.signal?.addEventListener?.('abort', () => reject(new CanceledError(undefined, config)));
      const request = describe(config);
      log.push(request);
      Promise.resolve(server(request)).then(async (reply) => {
        if (reply === 'silent') return;
        if (reply !== 'lost' && reply.delayMs) await new Promise((done) => setTimeout(done, reply.delayMs));
        clearTimeout(timer);
        if (reply === 'lost') fail('Network Error', 'ERR_NETWORK');
        else settle(toResponse(config, reply), resolve, reject);
      }, reject);
    });
}

function describe(config: InternalAxiosRequestConfig): SentRequest {
  const { data } = config;
  return {
    method: (config.method ?? 'get').toUpperCase(),
    path: axios.getUri({ url: config.url, params: config.params }),
    headers: Object.fromEntries(
      Object.entries(config.headers.toJSON()).map(([name, value]) => [name.toLowerCase(), String(value)]),
    ),
    body: typeof data === 'string' ? JSON.parse(data) : data,
    at: Date.now(),
  };
}

function toResponse(config: InternalAxiosRequestConfig, { status = 200, body = {} }: Reply): AxiosResponse {
  return { data: JSON.stringify(body), status, statusText: '', headers: {}, config };
}

/** Ends a request as the HTTP library does: with the response, or with an error that holds it. */
export function settle(
  response: AxiosResponse,
  resolve: (response: AxiosResponse) => void,
  reject: (error: unknown) => void,
): void {
  if (response.status < 400) {
    resolve(response);
    return;
  }
  // The client only parses replies that succeed. A gateway's page stays text.
  response.data = parseJson(response.data) ?? response.data;
  const message = `Request failed with status code ${response.status}`;
  reject(new AxiosError(message, 'ERR_BAD_RESPONSE', response.config, null, response));
}

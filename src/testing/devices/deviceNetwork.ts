import axios, {
  type AxiosAdapter,
  AxiosError,
  type AxiosResponse,
  CanceledError,
  type InternalAxiosRequestConfig,
} from 'axios';
import { settle } from '../transport';
import type { AppLife } from './appLife';
import type { Device } from './device';
import type { Fate, Surroundings } from './surroundings';

/** Brings the requests of the app's HTTP client to the sandbox. */
export function deviceNetwork(device: Device, around: Surroundings, life: AppLife): AxiosAdapter {
  return (config) =>
    new Promise<AxiosResponse>((resolve, reject) => {
      const answer = (status: number, data: string) =>
        settle({ data, status, statusText: '', headers: {}, config }, resolve, reject);
      const fail = (message: string, code: string) => reject(new AxiosError(message, code, config, null));
      const method = (config.method ?? 'get').toUpperCase();
      const path = axios.getUri({ url: config.url, params: config.params });
      // Signing in doesn't go through the sandbox's own route, which takes a tenth of a second to check a password.
      if (path === '/auth/login') {
        answer(200, JSON.stringify({ success: true, data: device.signInReply() }));
        return;
      }

      const sentAtMs = around.nowMs;
      const { reply, giveUp } = life.ask(`${method} ${path}`, async () =>
        device.isOnline ? serve(method, path, config, sentAtMs) : null,
      );
      const leave = (reason: unknown) => {
        giveUp();
        reject(reason);
      };
      const timeout = `timeout of ${config.timeout}ms exceeded`;
      const timer = config.timeout
        ? around.after(
            config.timeout,
            life.whileItLasts(() => leave(new AxiosError(timeout, 'ECONNABORTED', config, null))),
          )
        : undefined;
      config.cancelToken?.promise.then(leave);
      config.signal?.addEventListener?.('abort', () => leave(new CanceledError(undefined, config)));
      reply
        .finally(() => around.cancel(timer))
        .then(
          ({ status, text }) => answer(status, text),
          (fate: Fate) =>
            fate === 'broken' ? answer(500, '{"success":false}') : fail('Network Error', 'ERR_NETWORK'),
        );
    });

  async function serve(method: string, path: string, config: InternalAxiosRequestConfig, sentAtMs: number) {
    // Each request gets a moment of its own, so that it is always clear which order is the newest.
    around.nowMs += 1;
    const reply = await around.bench.app.inject({
      method: method as 'GET',
      url: `/api${path}`,
      payload: config.data,
      headers: config.headers.toJSON() as Record<string, string>,
    });
    around.onServed(config, device, sentAtMs);
    return { status: reply.statusCode, text: reply.payload };
  }
}

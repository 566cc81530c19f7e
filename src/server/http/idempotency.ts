import type { AxiosRequestConfig } from 'axios';

type Key = string | number | null | undefined;

/** The pair of headers under which the server counts a repeated write once; empty without a key. */
export function idempotencyHeadersForKey(key: Key): Record<string, string> {
  const text = String(key ?? '');
  return text ? { 'X-Request-Id': text, 'Idempotency-Key': text } : {};
}

/** For a write. `key`: one for what the user meant once, so that the same write sent again counts once. */
export const asWrite = (key?: Key, options?: AxiosRequestConfig): AxiosRequestConfig => ({
  headers: idempotencyHeadersForKey(key),
  ...options,
});

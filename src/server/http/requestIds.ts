import type { AxiosRequestConfig, InternalAxiosRequestConfig } from 'axios';
import { ids } from '@/platform/ids';
import { parseJson } from '@/utils/parseJson';
import { isRecord, type UnknownRecord } from '@/utils/serverValues';

const REQUEST_ID = 'X-Request-Id';
const IDEMPOTENCY_KEY = 'Idempotency-Key';

/** The ids under which a write was first sent: repeated under them, it counts once. */
export type ReplayHeaders = { [REQUEST_ID]: string; [IDEMPOTENCY_KEY]: string };

/** A body held as object or as its JSON text; null when it is neither, as a form with a photo. */
export function parseRequestBody(data: unknown): UnknownRecord | null {
  if (data instanceof FormData) return null;
  const body = typeof data === 'string' ? parseJson(data) : data;
  return isRecord(body) ? body : null;
}

/** The pair of ids that the request carries; undefined when it has neither. */
export function extractIdempotencyReplayHeaders(headers: unknown): ReplayHeaders | undefined {
  const requestId = headerValue(headers, REQUEST_ID);
  const idempotencyKey = headerValue(headers, IDEMPOTENCY_KEY);
  if (!requestId && !idempotencyKey) return undefined;
  return { [REQUEST_ID]: requestId || idempotencyKey, [IDEMPOTENCY_KEY]: idempotencyKey || requestId };
}

function headerValue(headers: unknown, name: string): string {
  if (!isRecord(headers)) return '';
  return String(headers[name] || headers[name.toLowerCase()] || '');
}

/** What the caller set wins; else the key that the body carries for this write; else one fresh id for both headers. */
export function setRequestIds(config: InternalAxiosRequestConfig): void {
  const { headers } = config;
  const key = keyFromBody(config);
  const set = key ? extractIdempotencyReplayHeaders(headers) : undefined;
  if (key) {
    headers.set(set ?? { [REQUEST_ID]: key, [IDEMPOTENCY_KEY]: key });
  } else if (!headers.get(REQUEST_ID)) {
    const id = config.__requestId || ids.uuid();
    headers.set(REQUEST_ID, id);
    if (!headers.get(IDEMPOTENCY_KEY)) headers.set(IDEMPOTENCY_KEY, id);
  }
  config.__requestId = String(headers.get(REQUEST_ID));
}

/** The client-made id of an order creation or a payment, under which the server knows it again. */
function keyFromBody({ method, url, data }: AxiosRequestConfig): string {
  const body = parseRequestBody(data);
  if (!body) return '';
  const verb = (method ?? 'GET').toUpperCase();
  const path = (url ?? '').split('?', 1)[0]?.replace(/\/$/, '') ?? '';
  if (verb === 'POST' && /(^|\/)orders$/.test(path)) {
    return String(body.clientOrderId ?? body.idempotencyKey ?? '').trim();
  }
  const isPayment =
    (verb === 'PUT' && path.includes('/mark-paid')) ||
    (verb === 'POST' && path.includes('/payments/offline'));
  return isPayment ? String(body.clientPaymentId ?? '').trim() : '';
}

import axios, { AxiosError, type InternalAxiosRequestConfig } from 'axios';
import { dropOvertaken, enqueueMutation, listWaitingMutations } from '@/server/offline/mutationStore';
import type { OfflineMutation } from '@/server/offline/mutationTypes';
import { dropOvertakenRefusals, listRefusedMutations } from '@/server/offline/refusedMutations';
import { withTyped } from '@/server/offline/seen';
import { WRITES, writeUnderWay } from '@/server/offline/writesUnderWay';
import { currentAccountStamp } from '@/server/session/accountStamp';
import { OfflineQueuedError } from './errors';
import { extractIdempotencyReplayHeaders, parseRequestBody } from './requestIds';

/** Writes that make no sense later, whatever their flags. */
const NEVER_QUEUED_ROUTES = /\/auth\/(login|refresh|password)/;

/** Whether the request may wait for the network instead of failing without it. */
export function isQueueable({ method, url, data, __skipOfflineQueue }: InternalAxiosRequestConfig): boolean {
  return (
    !__skipOfflineQueue &&
    WRITES.test(method ?? '') &&
    !(data instanceof FormData) &&
    !NEVER_QUEUED_ROUTES.test(url ?? '')
  );
}

/** Puts a write into the offline queue. Gives the caller's error: queued, or the network's failure if that failed. */
export async function keepForLater(config: InternalAxiosRequestConfig, failure?: unknown): Promise<unknown> {
  const replayHeaders = extractIdempotencyReplayHeaders(config.headers);
  const write = writeUnderWay(config);
  const stored = await enqueueMutation({
    id: config.__writeId,
    url: axios.getUri({ url: config.url, params: config.params }),
    method: config.method ?? 'POST',
    data: config.data,
    dedupeKey:
      intentKey(config.data) ?? (replayHeaders && `idempotencyKey:${replayHeaders['Idempotency-Key']}`),
    replayHeaders,
    meantAt: failure ? config.__meantAt : undefined,
    seen: await whatWasSeen(write),
    about: write?.about,
    amount: write?.amount,
    // The account as it was when the write was made: its user may have signed out meanwhile.
    account: write?.account,
    userName: write?.userName,
  }).catch(() => null);
  // The write was sent, and only its reply may be lost: then the server has it.
  if (config.__startMs !== undefined) forgetOvertaken(config);
  if (stored?.ok) return new OfflineQueuedError(config, failure);
  // This error carries no request. Otherwise the client would take it for a failed send and queue the write again.
  return failure ?? new AxiosError('Network Error', AxiosError.ERR_NETWORK);
}

async function whatWasSeen(write: OfflineMutation | undefined) {
  if (!write?.seen) return undefined;
  const lists = await Promise.all([listWaitingMutations(), listRefusedMutations()]).catch(() => []);
  return withTyped(write, lists.flat()).seen;
}

/** The server has taken a change, or may have. Older writes that wait here must not set the same values back. */
export function forgetOvertaken({
  url,
  method = '',
  params,
  data,
  __meantAt,
}: InternalAxiosRequestConfig): void {
  if (!/^(put|patch)$/i.test(method) || __meantAt === undefined) return;
  const account = currentAccountStamp();
  const change = { url: axios.getUri({ url, params }), method, data, enqueuedAt: __meantAt, account };
  // If the device fails to note it, an old value is sent again. Nothing can be done about that.
  void dropOvertaken(change).catch(() => undefined);
  void dropOvertakenRefusals(change).catch(() => undefined);
}

/** The key that the body itself carries for what the user meant. */
function intentKey(data: unknown): string | undefined {
  const body = parseRequestBody(data);
  const name = ['clientOrderId', 'clientPaymentId', 'idempotencyKey'].find((key) => body?.[key]);
  return name && `${name}:${body?.[name]}`;
}

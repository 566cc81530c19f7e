import axios, { type InternalAxiosRequestConfig } from 'axios';
import { ids } from '@/platform/ids';
import { nameOf, nameOfShown } from '@/server/cache/shownNames';
import { getHttpStatus } from '@/server/http/errors';
import { extractIdempotencyReplayHeaders } from '@/server/http/requestIds';
import { currentAccountStamp } from '@/server/session/accountStamp';
import { getCachedUser } from '@/server/session/cachedUser';
import { textOf } from '@/utils/serverValues';
import type { OfflineMutation } from './mutationTypes';
import { seenIn, withTyped } from './seen';

/* Writes that are being sent for the first time. What waits for a later time is in the queue. */

const underWay = new Map<string, OfflineMutation>();

export const listUnderWay = (): OfflineMutation[] => [...underWay.values()];

interface WriteWatcher {
  onBegin(): void;
  /** The server has taken a write, this one or one of the queue. */
  onTaken(id: string): void;
  /**
   * The write waits on the device by now, or the server doesn't have it. Until this resolves, the change stays on the
   * screen.
   */
  onFailed(write: OfflineMutation): Promise<void>;
  /** It is no longer under way. */
  onEnd(id: string): void;
}

let watcher: WriteWatcher | undefined;

/** For the part of the app that shows changes on the screens before the server has them. */
export function setWriteWatcher(next: WriteWatcher): void {
  watcher = next;
}

export const WRITES = /^(post|put|patch|delete)$/i;

/** For the client, before anything is sent. A write of the queue brings its id, and so does a second try. */
export function beginWrite(config: InternalAxiosRequestConfig): void {
  const { method = '', headers, params, data, __seen, __collected, __meantAt = Date.now() } = config;
  if (config.__writeId || !WRITES.test(method)) return;
  config.__writeId = ids.uuid();
  const write: OfflineMutation = {
    id: config.__writeId,
    dedupeKey: config.__writeId,
    url: axios.getUri({ url: config.url, params }),
    method,
    data,
    enqueuedAt: __meantAt,
    retries: 0,
    lastError: null,
    replayHeaders: extractIdempotencyReplayHeaders(headers),
    account: currentAccountStamp(),
    userName: textOf(getCachedUser()?.name),
  };
  if (__seen) write.seen = seenIn(__seen, write);
  write.about = __collected?.from || nameOf(__seen) || nameOfShown(write);
  write.amount = __collected?.amount;
  underWay.set(write.id, withTyped(write, listUnderWay()));
  watcher?.onBegin();
}

export const writeUnderWay = ({ __writeId = '' }: InternalAxiosRequestConfig): OfflineMutation | undefined =>
  underWay.get(__writeId);

export function endWrite({ __writeId = '' }: InternalAxiosRequestConfig): void {
  watcher?.onTaken(__writeId);
  if (underWay.delete(__writeId)) watcher?.onEnd(__writeId);
}

/** It was refused, was lost or waits on the device. */
export function failWrite(config: InternalAxiosRequestConfig, error?: unknown): void {
  const write = writeUnderWay(config);
  if (!write) return;
  // The record is gone already, because somebody else has deleted it: that is what the user wanted.
  if (/^delete$/i.test(write.method) && getHttpStatus(error) === 404) {
    endWrite(config);
    return;
  }
  void Promise.resolve(watcher?.onFailed(write)).then(() => {
    underWay.delete(write.id);
    watcher?.onEnd(write.id);
  });
}

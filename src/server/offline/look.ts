import { currentTexts } from '@/i18n/currentTexts';
import { formatMsg } from '@/i18n/formatMsg';
import { apiClient } from '@/server/http/client';
import { currentAccountStamp } from '@/server/session/accountStamp';
import { entityId } from '@/utils/ids';
import { msSince } from '@/utils/msSince';
import { isRecord, type UnknownRecord, unwrapList, unwrapOne } from '@/utils/serverValues';
import type { OfflineMutation } from './mutationTypes';
import { unseenIn } from './seen';
import { kindOf, meantBy } from './writeKinds';

/** The write isn't sent: its user has never seen what it would replace. */
export class GivenBackError extends Error {
  constructor(readonly now: UnknownRecord) {
    const texts = Object.values(now).map((value) => String(value ?? ''));
    super(formatMsg(currentTexts().pendingSyncGivenBack, { now: [...new Set(texts)].join(', ') }));
  }
}

const AT_ONCE = { __goesAtOnce: true };
const LIST_FRESH_MS = 3_000;
let latest: { list: string; atMs: number; data: unknown } | undefined;

/** After a day without network many prices may wait, and each would read the whole menu: so they share one reading. */
async function readList(path: string): Promise<unknown> {
  const list = `${currentAccountStamp()?.restaurantId} ${path}`;
  const isFresh = latest?.list === list && msSince(latest.atMs) < LIST_FRESH_MS;
  if (!isFresh) latest = { list, atMs: Date.now(), data: (await apiClient.get(path, AT_ONCE)).data };
  return latest?.data;
}

/** Looks at the record that a late write with typed values changes. Rejects when it must not go, or nobody answers. */
export async function lookBefore(write: OfflineMutation): Promise<void> {
  if (!write.seen) return;
  const { foundIn, read } = kindOf(write) ?? {};
  const { params } = meantBy(write);
  const isInList = foundIn !== undefined && params.id !== undefined;
  const data = isInList ? await readList(foundIn) : (await apiClient.get(foundIn ?? write.url, AT_ONCE)).data;
  const record = isInList ? unwrapList(data).find((one) => entityId(one) === params.id) : unwrapOne(data);
  // The record is gone: the write is sent all the same, and the server refuses it.
  if (!isRecord(record)) return;
  const now = unseenIn((read?.(record, params) ?? record) as UnknownRecord, write);
  if (now) throw new GivenBackError(now);
}

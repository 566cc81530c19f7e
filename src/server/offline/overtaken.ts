import { parseRequestBody } from '@/server/http/requestIds';
import { type AccountStamp, isSameAccount, isSameRestaurant } from '@/server/session/accountStamp';
import { isRecord, type UnknownRecord } from '@/utils/serverValues';
import { recordOf } from './mutationOrder';
import { isOfTheRestaurant } from './mutationRights';
import type { OfflineMutation } from './mutationTypes';
import { isMerged } from './writeKinds';

/** A write that the server has, or may have. */
export interface SentChange extends Pick<OfflineMutation, 'url' | 'method' | 'data' | 'enqueuedAt'> {
  account: AccountStamp | null;
}

const SETS_VALUES = /^(put|patch)$/i;

/**
 * What is left of a write once a newer one has set the same values: sent late, it would bring the old ones back. The same
 * entry where nothing has changed, null where nothing is left.
 */
export function leftOf<Entry extends OfflineMutation>(entry: Entry, newer: SentChange): Entry | null {
  if (entry.url !== newer.url || entry.enqueuedAt >= newer.enqueuedAt) return entry;
  if (!SETS_VALUES.test(entry.method) || !SETS_VALUES.test(newer.method)) return entry;
  if (!isSameRecord(entry, newer)) return entry;
  const body = parseRequestBody(entry.data) ?? {};
  const left = without(body, parseRequestBody(newer.data) ?? {});
  if (Object.keys(left).length === 0) return null;
  return left === body || isStep(entry) ? entry : { ...entry, data: left };
}

/** Below "/auth" each user has a record of his own, though the address is the same for all. */
export const isSameRecord = (
  { url, account }: OfflineMutation,
  newer: Pick<OfflineMutation, 'account'>,
): boolean =>
  isSameAccount(account, newer.account) ||
  (!url.startsWith('/auth/') && isSameRestaurant(account, newer.account));

/** An order's status and its reason belong together: neither is sent without the other. */
const isStep = (entry: OfflineMutation): boolean =>
  isOfTheRestaurant(entry) || recordOf(entry) !== entry.url.split('?', 1)[0];

/** Compares member by member, also inside "settings". */
function without(body: UnknownRecord, newer: UnknownRecord): UnknownRecord {
  const left: UnknownRecord = {};
  for (const [name, value] of Object.entries(body)) {
    const set = newer[name];
    if (!(name in newer)) left[name] = value;
    else if (isMerged(name) && isRecord(value) && isRecord(set)) {
      const others = without(value, set);
      if (Object.keys(others).length > 0) left[name] = others;
    }
  }
  const isWhole = Object.keys(body).every((name) => left[name] === body[name]);
  return isWhole ? body : left;
}

import { parseRequestBody } from '@/server/http/requestIds';
import { type AccountStamp, isSameAccount, isSameRestaurant } from '@/server/session/accountStamp';
import type { OfflineMutation } from './mutationTypes';

/* Which of two writes has to come first, and which makes the other one pointless. */

/** "/orders/1" for everything that is done to that order; null for what adds to a list. Only ids have digits in them. */
export function recordOf({ url, method }: OfflineMutation): string | null {
  const path = url.split('?', 1)[0]!;
  const record = path.match(/^.*?\/[^/]*\d[^/]*/)?.[0];
  return record ?? (method.toUpperCase() === 'POST' ? null : path);
}

/**
 * Where a write has to wait, later ones to the same record wait behind it: an order isn't paid before its dishes are on it.
 * What adds to a list, or moves between records, names in its body those that it needs.
 */
export function behind(kept: readonly OfflineMutation[]): (entry: OfflineMutation) => boolean {
  const records = new Set(kept.map(recordOf));
  const bodies = JSON.stringify(
    kept.filter((entry) => !recordOf(entry)).map(({ data }) => parseRequestBody(data)),
  );
  return (entry) => {
    const record = recordOf(entry);
    return record !== null && (records.has(record) || bodies.includes(`"${record.split('/').at(-1)}"`));
  };
}

/** A write as it goes to the server. */
export interface SentChange {
  url: string;
  method: string;
  data?: unknown;
  /** When the user meant it. */
  enqueuedAt: number;
}

const SETS_VALUES = /^(put|patch)$/i;

/** A newer write has set all that the earlier one would set: sent late, that one would bring back an old value. */
export function isOvertaken(
  earlier: OfflineMutation,
  newer: SentChange,
  account: AccountStamp | null,
): boolean {
  if (earlier.url !== newer.url || earlier.enqueuedAt >= newer.enqueuedAt) return false;
  if (!SETS_VALUES.test(earlier.method) || !SETS_VALUES.test(newer.method)) return false;
  // Below "/auth" one address stands for each user's own record.
  const isSameRecord = newer.url.startsWith('/auth/')
    ? isSameAccount(earlier.account, account)
    : isSameAccount(earlier.account, account) || isSameRestaurant(earlier.account, account);
  const fields = Object.keys(parseRequestBody(newer.data) ?? {});
  return (
    isSameRecord && Object.keys(parseRequestBody(earlier.data) ?? {}).every((field) => fields.includes(field))
  );
}

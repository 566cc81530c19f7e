import type { OrderBilling } from '@/domain/billing/orderBilling';
import type { CreateOrderPayload } from '@/domain/orders/types';
import { putInTill, removeFromTill } from '@/platform/till';
import { currentAccountStamp } from '@/server/session/accountStamp';
import { parseJson } from '@/utils/parseJson';
import { isRecord, readText } from '@/utils/serverValues';
import type { OfflineOrderEntry, SalePayment, UnfinishedSale } from './types';

/* How the device keeps the lists of sales: each sale under a key of its own. */

/** Replaces the entry that has the same id, or adds the new one at the end. */
export function put<Entry extends { id: string }>(entries: readonly Entry[], entry: Entry): readonly Entry[] {
  const isKnown = entries.some(({ id }) => id === entry.id);
  return isKnown ? entries.map((one) => (one.id === entry.id ? entry : one)) : [...entries, entry];
}

export function storeChanges<Entry extends { id: string }>(
  key: string,
  entries: readonly Entry[],
  before: readonly Entry[],
): void {
  if (entries === before) return;
  const gone = new Map(before.map((entry) => [entry.id, entry]));
  for (const entry of entries) {
    if (gone.get(entry.id) !== entry) putInTill(`${key}/${entry.id}`, () => JSON.stringify(entry));
    gone.delete(entry.id);
  }
  for (const id of gone.keys()) removeFromTill(`${key}/${id}`);
}

/**
 * The stored entries, oldest first, then those that are only in memory. Of an entry that is in both, the one in memory
 * counts.
 */
export const joined = <Entry extends { id: string; timestamp: number }>(
  stored: readonly Entry[],
  now: readonly Entry[],
): readonly Entry[] =>
  [...[...stored].sort((a, b) => a.timestamp - b.timestamp), ...now].reduce<readonly Entry[]>(put, []);

export function readEntry(value: unknown): OfflineOrderEntry[] {
  const entry = isRecord(value) ? value : {};
  const payload = (isRecord(entry.payload) ? entry.payload : {}) as unknown as CreateOrderPayload;
  const id = readText(entry.id) || readText(payload.clientOrderId);
  if (!id) return [];
  return [
    {
      id,
      timestamp: Number(entry.timestamp) || Date.now(),
      payload,
      retries: typeof entry.retries === 'number' ? entry.retries : 0,
      lastError: readText(entry.lastError) || null,
      status: entry.status === 'failed' ? 'failed' : 'pending',
      // Earlier versions didn't note who made a sale: it counts as made by whoever is signed in now.
      account: (entry.account as OfflineOrderEntry['account']) ?? currentAccountStamp(),
      ...(isRecord(entry.billing) && { billing: entry.billing as unknown as OrderBilling }),
      ...(isRecord(entry.payment) && { payment: entry.payment as unknown as SalePayment }),
    },
  ];
}

export function readUnfinished(text: string): UnfinishedSale[] {
  const sale = parseJson(text);
  return isRecord(sale) && readText(sale.id) ? [sale as unknown as UnfinishedSale] : [];
}

import { useEffect, useRef, useState } from 'react';
import { isToldSince } from '@/server/realtime/socket';
import { msSince } from '@/utils/msSince';
import { fetchOpenOrders } from './qrOrders';
import { isSharedSeatingQrMode } from './qrSettings';
import type { VerifiedCounts } from './tableRows';
import { openCountOf, orderIdOf, resolveTableRowId } from './tableStatus';
import type { TableRow } from './types';

const ASKED_AT_ONCE = 6;

/** The server's own count of a table's open orders, and what the tables list said of the table then. */
interface Verified {
  count: number;
  claim: string;
  atMs: number;
}

const MINUTE_MS = 60_000;

/**
 * What the last screen with the tables has counted. Such a screen opens again after each dish that is sent, and needn't ask
 * for everything anew.
 */
let countedLast: ReadonlyMap<string, Verified> = new Map();

const isGood = ([, { atMs }]: [string, Verified]) => isToldSince(atMs) && msSince(atMs) < MINUTE_MS;

/** What the tables list says about a table's orders. When this changes, an earlier count doesn't hold any more. */
const claimOf = (row: TableRow) =>
  [openCountOf(row), orderIdOf(row.currentOrder), orderIdOf(row.pendingCustomerQrOrder)].join();

const verifiedNow = (row: TableRow, count: number): Verified => ({
  count,
  claim: claimOf(row),
  atMs: Date.now(),
});

/**
 * Where every guest has an order of his own, the tables list can lag behind, so the server is asked how many are open at
 * each table that claims any. Answers that come after the screen has gone are dropped.
 */
export function useVerifiedCounts(
  tables: readonly TableRow[],
): [VerifiedCounts, (tableId: string, count: number) => void] {
  const [verified, setVerified] = useState<ReadonlyMap<string, Verified>>(
    () => new Map([...countedLast].filter(isGood)),
  );
  const [asked] = useState(() => new Map([...verified].map(([tableId, { claim }]) => [tableId, claim])));
  const isGone = useRef(false);

  useEffect(() => {
    isGone.current = false;
    return () => {
      isGone.current = true;
    };
  }, []);

  useEffect(() => {
    countedLast = verified;
  }, [verified]);

  useEffect(() => {
    if (!isSharedSeatingQrMode()) return;
    const doubtful = tables.filter(
      (row) => openCountOf(row) > 0 && asked.get(resolveTableRowId(row)) !== claimOf(row),
    );
    for (const row of doubtful) asked.set(resolveTableRowId(row), claimOf(row));

    const verifyAll = async () => {
      for (let first = 0; first < doubtful.length && !isGone.current; first += ASKED_AT_ONCE) {
        const counted = new Map<string, Verified>();
        const batch = doubtful.slice(first, first + ASKED_AT_ONCE).map(async (row) => {
          const id = resolveTableRowId(row);
          await fetchOpenOrders(id).then(
            ({ count }) => counted.set(id, verifiedNow(row, count)),
            () => asked.delete(id),
          );
        });
        await Promise.all(batch);
        if (!isGone.current && counted.size > 0) setVerified((known) => new Map([...known, ...counted]));
      }
    };
    void verifyAll();
  }, [tables, asked]);

  const counts = new Map<string, number>();
  for (const row of tables) {
    const known = verified.get(resolveTableRowId(row));
    if (known?.claim === claimOf(row)) counts.set(resolveTableRowId(row), known.count);
  }

  const record = (tableId: string, count: number) => {
    const row = tables.find((one) => resolveTableRowId(one) === tableId);
    if (!row) return;
    asked.set(tableId, claimOf(row));
    setVerified((known) => new Map([...known, [tableId, verifiedNow(row, count)]]));
  };
  return [counts, record];
}

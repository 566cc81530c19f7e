import { useState } from 'react';
import { useAuthStore } from '@/server/session/authStore';
import { useDineInStore } from './dineIn/dineInStore';
import { keepSameParts } from './keepSameParts';
import { isSharedSeatingQrMode } from './qrSettings';
import { assembleTableRows, type OrderLists, type TileFacts, tileFactsOf } from './tableRows';
import type { TableRow } from './types';
import { useVerifiedCounts } from './useVerifiedCounts';

interface ShownTables extends TileFacts {
  rows: TableRow[];
  /**
   * For a sheet that has asked the server how many orders are open at a table. Not with the result of a search, which finds
   * only some of them.
   */
  recordVerifiedCount(tableId: string, count: number): void;
}

/** What the tiles show. For a screen that is mounted only while it is on show. */
export function useTableRows(tables: readonly TableRow[], lists: OrderLists): ShownTables {
  const tableOrders = useDineInStore((state) => state.tableOrders);
  // The mode can change while the tables are on show.
  const isShared = useAuthStore(() => isSharedSeatingQrMode());
  const [counts, recordVerifiedCount] = useVerifiedCounts(tables);
  const [sameParts] = useState(() => keepSameParts<TableRow[]>());
  const rows = sameParts(assembleTableRows(tables, lists, counts, tableOrders));
  return { rows, ...tileFactsOf(rows, lists.orders, isShared), recordVerifiedCount };
}

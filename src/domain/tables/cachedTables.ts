import { getMergedOrdersFromQueryCache, newestCopies } from '@/domain/orders/cachedOrderCounts';
import { isCustomerQrPendingAccept } from '@/domain/orders/rules/acceptance';
import type { PosOrder } from '@/domain/orders/types';
import { changeCachedData, patchRows } from '@/server/cache/cachedRows';
import { getQueryClient } from '@/server/cache/queryClientSingleton';
import { entityId } from '@/utils/ids';
import type { DineInWrite } from './dineIn/dineInTypes';
import { recordTableOrderReleased } from './releasedTables';
import { countOpenTableOrdersForTable } from './tableOrders';
import {
  freed,
  hasTile,
  openCountOf,
  orderIdOf,
  recordOf,
  resolveTableRowId,
  tableHasOpenRunningOrder,
} from './tableStatus';
import type { TableRow } from './types';

/*
 * A table's tile has to change the moment this device acts on it. These functions change its row in every cached tables
 * list; the next list from the server replaces whatever they wrote. Lines that the server doesn't have yet aren't written
 * here: `dineInOverlay` lays them over the rows, so that nothing is left of them when they are freed or given up.
 */

/** Where the cache has the list that the screens show. */
export const TABLES = ['tables', 'default'];

type TableId = string | null | undefined;

/** Changes rows wherever a tables list is cached, and returns the undo. */
function patchTables(change: (row: TableRow) => TableRow): () => void {
  return patchRows<TableRow>(
    (changeRows) => changeCachedData(['tables'], (data) => (Array.isArray(data) ? changeRows(data) : data)),
    change,
  );
}

export function patchTable(tableId: TableId, change: (row: TableRow) => TableRow): () => void {
  const id = String(tableId ?? '').trim();
  if (!id) return () => undefined;
  return patchTables((row) => (resolveTableRowId(row) === id ? change(row) : row));
}

function cachedTables(): TableRow[] {
  const lists = getQueryClient()?.getQueriesData<TableRow[]>({ queryKey: ['tables'] }) ?? [];
  return lists.flatMap(([, data]) => (Array.isArray(data) ? data : []));
}

/** Undefined when no tables list with it is cached. */
export const cachedTable = (tableId: string): TableRow | undefined =>
  cachedTables().find((row) => entityId(row) === tableId);

/** The newest copy that the device has of an order: either the lists of orders or its table's row may know more. */
export function cachedOrder(orderId: string): PosOrder | undefined {
  const atTables = cachedTables()
    .flatMap(({ currentOrder, pendingCustomerQrOrder }) => [currentOrder, pendingCustomerQrOrder])
    .map(recordOf)
    .filter((order): order is PosOrder => !!order?.items?.length);
  const known = [...atTables, ...getMergedOrdersFromQueryCache(getQueryClient())];
  return newestCopies(known.filter((order) => entityId(order) === orderId))[0];
}

/** False also while the tables have not been read yet. */
export function isKnownWithoutTables(): boolean {
  const rows = getQueryClient()?.getQueryData<TableRow[]>(TABLES);
  return rows !== undefined && !rows.some(hasTile);
}

/** What guests and staff call the table of a write; '' when nobody knows. */
export const tableNumberOf = ({
  tableId,
  tableNumber,
}: Pick<DineInWrite, 'tableId' | 'tableNumber'>): string =>
  String(cachedTable(tableId)?.tableNumber ?? tableNumber ?? '');

/**
 * Shows what runs on the table. Give the server's whole record: one without lines and creator would look like a guest's who
 * waits for staff.
 */
export function patchTablesListCurrentOrder(tableId: TableId, order: PosOrder): void {
  patchTable(tableId, (row) => {
    const current = recordOf(row.currentOrder);
    return {
      ...row,
      activeOrderCount: Math.max(1, openCountOf(row)),
      currentOrder: { ...(entityId(current) === entityId(order) && current), ...order },
    };
  });
}

/** Sets how many orders are open. None left: the table is free, unless its row still shows an open one. */
export function patchTableActiveOrderCount(tableId: TableId, count: number): void {
  const activeOrderCount = Math.max(0, Number(count) || 0);
  patchTable(tableId, (row) => {
    if (activeOrderCount > 0) return { ...row, activeOrderCount };
    return tableHasOpenRunningOrder(row)
      ? { ...row, activeOrderCount: Math.max(1, openCountOf(row)) }
      : { ...row, ...freed };
  });
}

/** Counts the table's open orders in the cached order lists, if these can tell. */
export function patchTableActiveOrderCountFromOrdersCache(tableId: TableId): void {
  const orders = getMergedOrdersFromQueryCache(getQueryClient());
  const count = countOpenTableOrdersForTable(tableId ?? '', orders);
  if (count >= 0) patchTableActiveOrderCount(tableId, count);
}

/**
 * Shows a guest's order, or an addition to it, as accepted: what waited becomes what runs, with the patch applied.
 * Returns the undo.
 */
export function patchTablesQrAcceptOptimistic(
  tableId: TableId,
  orderId: string,
  patch: Partial<PosOrder>,
): () => void {
  return patchTable(tableId, (row) => {
    const current = recordOf(row.currentOrder);
    const isCurrent = entityId(current) === orderId;
    const isPending = orderIdOf(row.pendingCustomerQrOrder) === orderId && orderId !== '';
    if (!isPending && !(isCurrent && isCustomerQrPendingAccept(current))) return row;
    const accepted = isCurrent ? current : (recordOf(row.pendingCustomerQrOrder) ?? { _id: orderId });
    return {
      ...row,
      pendingCustomerQrOrder: null,
      currentOrder: { ...accepted, ...patch, ...(isPending && isCurrent && { guestQrAddOnPending: false }) },
    };
  });
}

export function patchDecrementTableActiveOrderCount(tableId: TableId): void {
  patchTable(tableId, (row) =>
    openCountOf(row) > 1 ? { ...row, activeOrderCount: openCountOf(row) - 1 } : { ...row, ...freed },
  );
}

/** Takes the order off whichever table shows it, also what its guest wanted to add. */
export function patchClearTableByOrderId(orderId: string | null | undefined): void {
  if (!orderId) return;
  patchTables((row) => ({
    ...row,
    ...(orderIdOf(row.currentOrder) === orderId && { currentOrder: null }),
    ...(orderIdOf(row.pendingCustomerQrOrder) === orderId && { pendingCustomerQrOrder: null }),
  }));
}

/**
 * Takes an order that was closed on this device off its table: at once, and for as long as the server's lists still name it.
 */
export function releaseTableOfOrder(tableId: TableId, orderId: string): void {
  recordTableOrderReleased(orderId);
  // The row first: the count below must not find the open order in it.
  patchClearTableByOrderId(orderId);
  patchTableActiveOrderCountFromOrdersCache(tableId);
}

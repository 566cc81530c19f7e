import { isCustomerQrPendingAccept, isPaidAndWaiting } from '@/domain/orders/rules/acceptance';
import type { PosOrder } from '@/domain/orders/types';
import { isRecord } from '@/utils/serverValues';
import { hasLocalDineInSession } from './dineIn/dineInOverlay';
import { awaitsFirstAcceptance } from './dineIn/dineInRows';
import type { DineInState } from './dineIn/dineInTypes';
import { isSharedSeatingQrMode } from './qrSettings';
import { isRunningHere } from './runningOrder';
import {
  countOpenGuestQrOrdersForTable,
  countOpenTableOrdersForTable,
  enrichCurrentOrderFromOrdersList,
  listOpenGuestQrOrdersForTable,
  listOpenTableOrdersForTable,
  orderInList,
} from './tableOrders';
import {
  deriveDisplayStatus,
  freed,
  hasEnded,
  latestPendingGuestQrForTable,
  openCountOf,
  orderIdOf,
  resolveTableRowId,
  type TableDisplayStatus,
  tableHasOpenRunningOrder,
} from './tableStatus';
import type { TableRow } from './types';

/*
 * The tables list can lag behind the orders. These rules make of its rows what the tiles show, with what the orders lists
 * and the server's count of a table's open orders know better.
 */

type Orders = readonly PosOrder[];
type TableOrders = DineInState['tableOrders'];

/** How many orders are open at a table, as the server has just counted them, by table id. */
export type VerifiedCounts = ReadonlyMap<string, number>;

export interface OrderLists {
  /** Everything that is known of the restaurant's orders. */
  orders: Orders;
  /** Guests' orders; null until they have been fetched. */
  guestOrders: Orders | null;
}

/** How many orders are open at a table; -1 when that can't be told. */
export function resolveLiveOpenOrderCountForTable(
  tableId: string,
  { orders, guestOrders }: OrderLists,
  verified: VerifiedCounts,
): number {
  const count = verified.get(tableId);
  if (count !== undefined) return count;
  if (!isSharedSeatingQrMode()) return countOpenTableOrdersForTable(tableId, orders);
  return guestOrders ? Math.max(0, countOpenGuestQrOrdersForTable(tableId, guestOrders)) : -1;
}

/** `liveCount` as counted in the orders lists. These can't free a table whose row shows an open order. */
export function applyLiveOpenCountToTableRow(row: TableRow, liveCount: number): TableRow {
  const count = openCountOf(row);
  const isOpen = tableHasOpenRunningOrder(row);
  if (liveCount < 0) return row;
  if (liveCount === 0 && isOpen) return { ...row, activeOrderCount: Math.max(1, count) };
  if (liveCount === count) return row;
  if (liveCount === 0) return { ...row, ...freed };
  // Where every guest has an order of his own, an old order in a list must not make an empty table look taken.
  return isSharedSeatingQrMode() && count === 0 && !isOpen ? row : { ...row, activeOrderCount: liveCount };
}

export function applyVerifiedTableSnapshot(
  row: TableRow,
  verified: VerifiedCounts,
  tableOrders: TableOrders,
): TableRow {
  const tableId = resolveTableRowId(row);
  const count = verified.get(tableId);
  if (count === undefined) return row;
  if (count > 0) return { ...row, activeOrderCount: count };
  const isInUse = hasLocalDineInSession(tableOrders, tableId) || isPaidAndWaiting(row.pendingCustomerQrOrder);
  return isInUse ? row : { ...row, ...freed };
}

/** A guest's order that waits for staff is no running order yet. What is added to a running one leaves it running. */
export function normalizeMisattachedGuestQrTableRow(row: TableRow, orders: Orders): TableRow {
  const { currentOrder, pendingCustomerQrOrder } = row;
  const currentId = isRecord(currentOrder) ? orderIdOf(currentOrder) : '';
  if (!currentId) return row;
  const order = enrichCurrentOrderFromOrdersList(currentOrder, resolveTableRowId(row), orders) as PosOrder;
  if (!isCustomerQrPendingAccept(order) || order.guestQrAddOnPending === true) return row;
  if (!['', currentId].includes(orderIdOf(pendingCustomerQrOrder))) return row;
  return { ...row, currentOrder: null, pendingCustomerQrOrder: order };
}

/**
 * Events bring whole orders into the lists, while on a bad line nobody can read the table: its row may still name no order, or
 * one that has ended. Some servers give only the order's id.
 */
function withListedOrder(row: TableRow, orders: Orders): TableRow {
  const { currentOrder } = row;
  const id = orderIdOf(currentOrder);
  const listed = orderInList(id, orders);
  const isBehind = listed ? hasEnded(listed) || !isRecord(currentOrder) : id === '';
  if (!isBehind || openCountOf(row) === 0) return row;
  const open = listOpenTableOrdersForTable(resolveTableRowId(row), orders);
  const running = open.find((order) => isRunningHere(order) && !awaitsFirstAcceptance(order));
  return running ? { ...row, currentOrder: running } : row;
}

/** The rows that the tiles show. */
export const assembleTableRows = (
  rows: readonly TableRow[],
  lists: OrderLists,
  verified: VerifiedCounts,
  tableOrders: TableOrders,
): TableRow[] => rows.map((row) => assembleRow(row, lists, verified, tableOrders));

function assembleRow(
  listed: TableRow,
  lists: OrderLists,
  verified: VerifiedCounts,
  tableOrders: TableOrders,
): TableRow {
  const { orders } = lists;
  const tableId = resolveTableRowId(listed);
  const isVerified = verified.has(tableId);
  const enrich = (order: TableRow['currentOrder']) =>
    enrichCurrentOrderFromOrdersList(order, tableId, orders) as TableRow['currentOrder'];

  const { currentOrder, pendingCustomerQrOrder: slot } = listed;
  const waiting = isVerified ? null : latestPendingGuestQrForTable(tableId, orders);
  const pending = waiting ?? (typeof slot === 'string' && slot.trim() ? { _id: slot.trim() } : slot);
  const row: TableRow = {
    ...listed,
    currentOrder: isRecord(currentOrder) ? enrich(currentOrder) : currentOrder,
    pendingCustomerQrOrder: isRecord(pending) ? enrich(pending) : pending,
  };

  // Where every guest has an order of his own, the server is asked for the true count instead.
  const awaitsCount = !isVerified && isSharedSeatingQrMode() && openCountOf(row) > 0;
  const count = awaitsCount ? -1 : resolveLiveOpenOrderCountForTable(tableId, lists, verified);
  const counted = applyVerifiedTableSnapshot(applyLiveOpenCountToTableRow(row, count), verified, tableOrders);
  return withListedOrder(normalizeMisattachedGuestQrTableRow(counted, orders), orders);
}

export interface TileFacts {
  statuses: ReadonlyMap<string, TableDisplayStatus>;
  /** With shared seating: the open orders of the table's guests, newest first. Tables without any are absent. */
  openGuestOrders: ReadonlyMap<string, PosOrder[]>;
}

/** What the tiles need beside their rows, by table id. */
export function tileFactsOf(
  rows: readonly TableRow[],
  orders: Orders,
  isShared = isSharedSeatingQrMode(),
): TileFacts {
  const statuses = new Map<string, TableDisplayStatus>();
  const openGuestOrders = new Map<string, PosOrder[]>();
  for (const row of rows) {
    const tableId = resolveTableRowId(row);
    const status = deriveDisplayStatus(row, orders);
    statuses.set(tableId, status);
    if (!isShared || !['occupied', 'qr_pending'].includes(status)) continue;
    const open = listOpenGuestQrOrdersForTable(tableId, orders);
    if (open.length > 0) openGuestOrders.set(tableId, open);
  }
  return { statuses, openGuestOrders };
}

import { isCustomerQrPendingAccept, isOpenGuestQrOrderRow } from '@/domain/orders/rules/acceptance';
import { isGuestTableQrChannel, tableIdFromOrderRow } from '@/domain/orders/rules/channels';
import {
  asOrder,
  createdByLooksUnassigned,
  orderTypeOf,
  pickCustomerTableQrFlag,
  pickSendToKitchen,
  statusOf,
  textOf,
} from '@/domain/orders/rules/fields';
import { isOrderPaidOnServer } from '@/domain/orders/rules/payment';
import { sortOrders } from '@/domain/orders/rules/search';
import { isOrderInActivePrimaryTab } from '@/domain/orders/rules/tabs';
import type { PosOrder } from '@/domain/orders/types';
import { entityId } from '@/utils/ids';
import { isRecord } from '@/utils/serverValues';

type Orders = readonly PosOrder[] | null | undefined;

function isOpenTableOrder(order: PosOrder): boolean {
  if (['cancelled', 'completed'].includes(statusOf(order)) || isOrderPaidOnServer(order)) return false;
  return orderTypeOf(order) === 'dine-in' || isGuestTableQrChannel(order) || isCustomerQrPendingAccept(order);
}

function ordersOfTable(tableId: string, orders: Orders, isWanted: (order: PosOrder) => boolean): PosOrder[] {
  if (!tableId || !Array.isArray(orders)) return [];
  return orders.filter((order: PosOrder) => tableIdFromOrderRow(order) === tableId && isWanted(order));
}

/** The table's open orders, newest first. */
export const listOpenTableOrdersForTable = (tableId: string, orders: Orders) =>
  sortOrders(ordersOfTable(tableId, orders, isOpenTableOrder));

/** How many open orders the table has; -1 when the list can't tell, and an empty list can't. */
export function countOpenTableOrdersForTable(tableId: string, orders: Orders): number {
  if (!tableId || !orders?.length) return -1;
  return ordersOfTable(tableId, orders, isOpenTableOrder).length;
}

/** The table's open orders that guests placed by its code, newest first. */
export const listOpenGuestQrOrdersForTable = (tableId: string, orders: Orders) =>
  sortOrders(ordersOfTable(tableId, orders, isOpenGuestQrOrderRow));

/** How many open guest orders the table has; -1 without a table or a list. */
export function countOpenGuestQrOrdersForTable(tableId: string, orders: Orders): number {
  if (!tableId || !Array.isArray(orders)) return -1;
  return ordersOfTable(tableId, orders, isOpenGuestQrOrderRow).length;
}

/**
 * Fills in the short order that a table's row carries from the fuller one of the orders list. Gives back the very record
 * it got when there is nothing to fill in.
 */
export function enrichCurrentOrderFromOrdersList<T>(
  current: T,
  tableId: string,
  orders: Orders,
): T | PosOrder {
  const known = asOrder(current);
  if (!known || !orders?.length || !textOf(tableId)) return current;

  const id = entityId(known).trim();
  const sameOrder = id ? orders.find((order) => entityId(order) === id) : undefined;
  const listed =
    sameOrder ??
    orders.find((order) => isOrderInActivePrimaryTab(order) && idOfNamedTable(order) === String(tableId));
  if (!isRecord(listed)) return current;
  const merged = { ...listed, ...known } as PosOrder;
  return sameOrder ? { ...merged, ...betterFields(sameOrder, merged) } : merged;
}

const idOfNamedTable = ({ table }: PosOrder) => textOf(isRecord(table) ? table._id : table);

/** What the list knows better than the table's row about the same order. */
function betterFields(listed: PosOrder, merged: PosOrder): Partial<PosOrder> {
  const better: Partial<PosOrder> = {};
  const isFromTable = pickCustomerTableQrFlag(listed);
  const isSentToKitchen = pickSendToKitchen(listed);
  if (isFromTable !== undefined) better.customerTableQrOrder = isFromTable;
  if (isSentToKitchen !== undefined) better.sendToKitchen = isSentToKitchen;
  if (isFromTable) better.createdBy = createdByLooksUnassigned(listed) ? null : listed.createdBy;
  if (textOf(listed.customerName) && !textOf(merged.customerName)) better.customerName = listed.customerName;
  if (listed.items?.length && !merged.items?.length) better.items = listed.items;
  const total = Number(listed.totalAmount);
  if (Number.isFinite(total) && total > 0 && !(Number(merged.totalAmount) > 0)) better.totalAmount = total;
  return better;
}

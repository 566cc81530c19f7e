import {
  isCustomerQrPendingAccept,
  isOpenGuestQrOrderRow,
  isPaidAndWaiting,
} from '@/domain/orders/rules/acceptance';
import { isGuestTableQrChannel, tableIdFromOrderRow } from '@/domain/orders/rules/channels';
import {
  asOrder,
  createdByLooksUnassigned,
  orderTypeOf,
  pickCustomerTableQrFlag,
  pickSendToKitchen,
  statusOf,
} from '@/domain/orders/rules/fields';
import { isOrderPaidOnServer } from '@/domain/orders/rules/payment';
import { sortOrders } from '@/domain/orders/rules/search';
import { isOrderInActivePrimaryTab } from '@/domain/orders/rules/tabs';
import type { PosOrder } from '@/domain/orders/types';
import { entityId } from '@/utils/ids';
import { isRecord, textOf } from '@/utils/serverValues';

type Orders = readonly PosOrder[] | null | undefined;

function isOpenTableOrder(order: PosOrder): boolean {
  if (isPaidAndWaiting(order)) return true;
  if (['cancelled', 'completed'].includes(statusOf(order)) || isOrderPaidOnServer(order)) return false;
  return orderTypeOf(order) === 'dine-in' || isGuestTableQrChannel(order) || isCustomerQrPendingAccept(order);
}

interface OrdersIndex {
  byId: ReadonlyMap<string, PosOrder>;
  byTable: ReadonlyMap<string, PosOrder[]>;
}

/** One index for each list: every tile looks for its own orders in the same long list. */
const indexes = new WeakMap<readonly PosOrder[], OrdersIndex>();

function indexOf(orders: readonly PosOrder[]): OrdersIndex {
  const known = indexes.get(orders);
  if (known) return known;
  const byId = new Map<string, PosOrder>();
  const byTable = new Map<string, PosOrder[]>();
  for (const order of orders) {
    const id = entityId(order);
    if (id && !byId.has(id)) byId.set(id, order);
    const tableId = tableIdFromOrderRow(order);
    const others = byTable.get(tableId);
    if (others) others.push(order);
    else byTable.set(tableId, [order]);
  }
  const index = { byId, byTable };
  indexes.set(orders, index);
  return index;
}

/** The orders of a table, in the order of the list. The list must not change afterwards. */
export function ordersAtTable(tableId: string, orders: Orders): readonly PosOrder[] {
  return tableId && Array.isArray(orders) ? (indexOf(orders).byTable.get(tableId) ?? []) : [];
}

/** The order with this id in a list that doesn't change afterwards. */
export const orderInList = (orderId: string, orders: readonly PosOrder[]): PosOrder | undefined =>
  orderId ? indexOf(orders).byId.get(orderId) : undefined;

/** The table's open orders, newest first. */
export const listOpenTableOrdersForTable = (tableId: string, orders: Orders) =>
  sortOrders(ordersAtTable(tableId, orders).filter(isOpenTableOrder));

/** How many open orders the table has; -1 when the list can't tell, and an empty list can't. */
export function countOpenTableOrdersForTable(tableId: string, orders: Orders): number {
  if (!tableId || !orders?.length) return -1;
  return ordersAtTable(tableId, orders).filter(isOpenTableOrder).length;
}

/** The table's open orders that guests placed by its code, newest first. */
export const listOpenGuestQrOrdersForTable = (tableId: string, orders: Orders) =>
  sortOrders(ordersAtTable(tableId, orders).filter(isOpenGuestQrOrderRow));

/** How many open guest orders the table has; -1 without a table or a list. */
export function countOpenGuestQrOrdersForTable(tableId: string, orders: Orders): number {
  if (!tableId || !Array.isArray(orders)) return -1;
  return ordersAtTable(tableId, orders).filter(isOpenGuestQrOrderRow).length;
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
  const sameOrder = orderInList(id, orders);
  const listed =
    sameOrder ??
    ordersAtTable(tableId, orders).find(
      (order) => isOrderInActivePrimaryTab(order) && idOfNamedTable(order) === tableId,
    );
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

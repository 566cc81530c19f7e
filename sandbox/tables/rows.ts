import { newestFirst } from '../core/store';
import type { World } from '../core/world';
import { orderView } from '../orders/record';
import { awaitsAcceptance, isOpen, waitsForStaff } from '../orders/rules';
import type { Order } from '../orders/types';
import type { Table } from './types';

/** The orders of each table, newest first. */
export function ordersByTable(world: World, restaurantId: string): Map<string, Order[]> {
  const byTable = new Map<string, Order[]>();
  for (const order of newestFirst(world.orders.all(restaurantId))) {
    if (!order.table || !(isOpen(order) || waitsForStaff(order))) continue;
    const { _id } = order.table;
    byTable.set(_id, [...(byTable.get(_id) ?? []), order]);
  }
  return byTable;
}

/** A table as clients see it. What it holds is worked out from the orders, never stored. */
export function tableRow(world: World, table: Table, orders: Order[]) {
  const { restaurantId, createdAt, updatedAt, ...record } = table;
  const refTo = (order: Order | undefined) =>
    order ? (world.options.orderRefsAsIds ? order._id : orderView(order)) : null;
  return {
    ...record,
    currentOrder: refTo(orders.find((order) => isOpen(order) && !awaitsAcceptance(order))),
    pendingCustomerQrOrder: refTo(orders.find(waitsForStaff)),
    activeOrderCount: orders.filter(isOpen).length,
  };
}

const bySection = new Intl.Collator('en', { numeric: true, sensitivity: 'base' });

/** By section, then by number; tables without a section come last. */
export const inOrder = (tables: Table[]): Table[] =>
  tables.toSorted(
    (a, b) =>
      Number(a.section === null) - Number(b.section === null) ||
      bySection.compare(a.section ?? '', b.section ?? '') ||
      bySection.compare(a.tableNumber, b.tableNumber),
  );

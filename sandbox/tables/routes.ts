/*
 * Lets staff list the tables, look through the open orders of one table, and free a table by
 * cancelling its order. A table stores nothing about its orders: each request groups the
 * restaurant's orders by table and works out the rows from them. Freeing therefore changes the
 * order and leaves the table record alone.
 */
import { Type } from '@sinclair/typebox';
import { personRef } from '../accounts/people';
import { ApiError, invalid } from '../core/errors';
import { type Call, type RouteDefinition, route } from '../core/route';
import { Paging, pageReply } from '../core/schemas';
import { changeOrder } from '../orders/changes';
import { isGuestOrder, isOpen } from '../orders/rules';
import { cancel } from '../orders/transitions';
import type { Order } from '../orders/types';
import { inOrder, ordersByTable, tableRow } from './rows';
import type { Table } from './types';

/**
 * Looks only under the restaurant of the call, whatever id the path holds.
 */
const tableOf = ({ world, restaurant, params }: Pick<Call, 'world' | 'restaurant' | 'params'>): Table =>
  world.tables.get(restaurant._id, params.id);

/**
 * The grouping also holds orders that merely wait for staff, so they are filtered again. A table
 * without orders has no entry and gives an empty list.
 */
const openOrdersOf = (call: Pick<Call, 'world' | 'restaurant'>, { _id }: Table): Order[] =>
  (ordersByTable(call.world, call.restaurant._id).get(_id) ?? []).filter(isOpen);

/**
 * Finds a part of the name, phone or order number in either case. A blank search matches each
 * order.
 */
function matches(order: Order, search: string): boolean {
  const texts = [order.customerName, order.customerPhone, order.orderNumber];
  return texts.some((text) => text.toLowerCase().includes(search.trim().toLowerCase()));
}

export const tablesRoutes: RouteDefinition[] = [
  route({
    method: 'GET',
    path: '/tables',
    right: 'staff',
    query: Type.Composite([Paging, Type.Object({ includeTotal: Type.Optional(Type.Boolean()) })]),
    handle({ world, restaurant, query }) {
      // Grouped once for the whole list instead of once for each table.
      const orders = ordersByTable(world, restaurant._id);
      const tables = inOrder(world.tables.all(restaurant._id));
      const page = pageReply(
        tables.map((table) => tableRow(world, table, orders.get(table._id) ?? [])),
        query,
        100,
      );
      // Without `includeTotal` clients get the bare array of rows, not an object with paging
      // figures.
      return query.includeTotal ? page : page.members.data;
    },
  }),
  route({
    method: 'GET',
    path: '/tables/:id/qr-orders',
    right: 'staff',
    query: Type.Object({ search: Type.Optional(Type.String()) }),
    handle(call) {
      // The search narrows the list alone; the counts below cover all open orders of the table.
      const orders = openOrdersOf(call, tableOf(call));
      return {
        orders: orders
          .filter((order) => matches(order, call.query.search ?? ''))
          .map((order) => ({
            _id: order._id,
            orderNumber: order.orderNumber,
            status: order.status,
            totalAmount: order.totalAmount,
            customerName: order.customerName,
            customerPhone: order.customerPhone,
            guestQrAddOnPending: order.guestQrAddOnPending,
            sendToKitchen: order.sendToKitchen,
            createdAt: order.createdAt,
          })),
        openDineInOrderCount: orders.length,
        storedActiveOrderCount: orders.length,
        activeOrderCount: orders.length,
        qrActiveOrderCount: orders.filter(isGuestOrder).length,
      };
    },
  }),
  route({
    method: 'POST',
    path: '/tables/:id/free',
    right: 'staff',
    body: Type.Object({ orderId: Type.Optional(Type.String()) }),
    handle(call) {
      const { world, user, body } = call;
      const table = tableOf(call);
      const open = openOrdersOf(call, table);
      // An `orderId` that isn't open on this table leaves nothing, which ends in the same conflict
      // as an empty table.
      const meant = body.orderId ? open.filter((order) => order._id === body.orderId) : open;
      const [order, ...others] = meant;
      // Clients know this text: they show the table as free then.
      if (!order) throw new ApiError(400, 'STATE_CONFLICT', 'No running order on this table.');
      // With two open orders and no `orderId`, nothing is cancelled.
      if (others.length > 0) throw invalid('Choose the order to close.');
      changeOrder(world, order, cancel(order), { by: personRef(user) });
      // Read again, since `open` was gathered before the order was cancelled.
      return tableRow(world, table, openOrdersOf(call, table));
    },
  }),
];

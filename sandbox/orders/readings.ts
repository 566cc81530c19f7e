import { Type } from '@sinclair/typebox';
import { notFound } from '../core/errors';
import { type Call, Reply, type RouteDefinition, route } from '../core/route';
import { pageReply } from '../core/schemas';
import { findByClientId } from './create';
import { findCustomer } from './customerLookup';
import { DayQuery, findOrders, ListQuery, ordersByCategory, ordersFor, pageSize, summaryOf } from './lists';
import { orderView } from './record';
import { isOpen } from './rules';
import type { Order } from './types';

export const orderOf = ({
  world,
  restaurant,
  params,
}: Pick<Call, 'world' | 'restaurant' | 'params'>): Order => world.orders.get(restaurant._id, params.id);

/** Requests about the same new order run one after another: whoever reads the order waits until it is made. */
export const creation = (restaurantId: string, clientOrderId: unknown) =>
  typeof clientOrderId === 'string' && clientOrderId ? `order ${restaurantId} ${clientOrderId}` : undefined;

const list = (path: string): RouteDefinition =>
  route({
    method: 'GET',
    path,
    right: 'staff',
    query: ListQuery,
    handle({ world, user, query }) {
      const rows = ordersFor(world, user, query);
      const page = pageReply(rows, { page: query.page, limit: pageSize(query.limit, 60) }, 60);
      return query.includeTotal ? page : page.members.data;
    },
  });

const tab = (path: string): RouteDefinition =>
  route({
    method: 'GET',
    path,
    right: 'staff',
    onlyWith: 'ordersTabRoutes',
    query: ListQuery,
    handle({ world, restaurant, query }) {
      const { hoursAgo = 24, limit } = query;
      const orders = findOrders(world, restaurant._id, { ...query, hoursAgo });
      return new Reply({ hoursAgo, ...ordersByCategory(orders, pageSize(limit, 200)) });
    },
  });

export const orderReadings: RouteDefinition[] = [
  list('/orders'),
  list('/orders/list'),
  tab('/orders/list/tab'),
  tab('/orders/tab'),
  route({
    method: 'GET',
    path: '/orders/summary',
    right: 'staff',
    query: DayQuery,
    handle: ({ world, restaurant, query }) => summaryOf(world, restaurant._id, query),
  }),
  route({
    method: 'GET',
    path: '/orders/customer-lookup',
    right: 'staff',
    query: Type.Object({ phone: Type.Optional(Type.String()) }),
    handle: ({ world, restaurant, query }) => findCustomer(world, restaurant._id, query.phone ?? ''),
  }),
  route({
    method: 'GET',
    path: '/orders/client/:clientOrderId',
    right: 'staff',
    inTurn: ({ restaurant, params }) => creation(restaurant._id, params.clientOrderId),
    handle({ world, restaurant, params }) {
      const order = findByClientId(world, restaurant._id, params.clientOrderId ?? '');
      if (!order) throw notFound('Order not found.');
      return orderView(order);
    },
  }),
  route({
    method: 'GET',
    path: '/orders/table/:tableId',
    right: 'staff',
    query: DayQuery,
    handle({ world, restaurant, params, query }) {
      const table = world.tables.get(restaurant._id, params.tableId);
      const { scope, businessDayId, businessDate } = query;
      const orders = findOrders(world, restaurant._id, { businessDayId, businessDate }).filter(
        (order) => order.table?._id === table._id && (scope !== 'open' || isOpen(order)),
      );
      const isLimited = scope !== 'open' && !businessDate && !businessDayId;
      return orders.slice(0, isLimited ? 50 : undefined).map(orderView);
    },
  }),

  route({
    method: 'GET',
    path: '/orders/:id',
    right: 'staff',
    handle(call) {
      const order = orderOf(call);
      order.reads += 1;
      return orderView(order);
    },
  }),
  route({
    method: 'GET',
    path: '/orders/:id/messages',
    right: 'staff',
    handle: (call) => orderOf(call).messages,
  }),
];

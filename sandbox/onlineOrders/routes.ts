/*
 * Shows staff the online orders of the last hours and moves them on. Both lists start from
 * `findOnline` and sort by the filters of `stages`, so the summary's counts agree with what the
 * list shows for the same filter. Both POST routes turn an action's name into a status request and
 * pass it to `run`, which leaves the change itself to `requestStatus`. They differ in that the
 * bulk route reports failures order by order, while the single one takes a reason for rejecting.
 */
import { Type } from '@sinclair/typebox';
import { ApiError, invalid, notFound } from '../core/errors';
import { type Call, Reply, type RouteDefinition, route } from '../core/route';
import { newestFirst } from '../core/store';
import { localDate } from '../core/time';
import type { World } from '../core/world';
import { isWithin, pageSize } from '../orders/lists';
import { orderView } from '../orders/record';
import { isOnlineOrder } from '../orders/rules';
import { requestStatus, type StatusRequest } from '../orders/status';
import type { Order } from '../orders/types';
import { hasStage, isInChannel, matchesSearch } from './stages';

/** Waiting add-ons are accepted with whatever goes on with the order. */
const actions = new Map<string | undefined, StatusRequest>([
  ['accept', { status: 'confirmed', withAddOn: true }],
  ['start-cooking', { status: 'preparing', withAddOn: true }],
  ['packed', { status: 'completed', withAddOn: true }],
  ['reject', { status: 'cancelled', reason: 'STAFF_REJECTED' }],
  ['cancel', { status: 'cancelled', reason: 'STAFF_REJECTED' }],
]);

/**
 * Throws for an unknown name, so callers ask for the action before they touch an order.
 */
function actionOf(name: string | undefined): StatusRequest {
  const action = actions.get(name);
  if (!action) throw invalid('This action is not known.');
  return action;
}

/**
 * Newest first matters to the list, which cuts off the end.
 */
const findOnline = (world: World, restaurantId: string, hoursAgo: number): Order[] =>
  newestFirst(world.orders.all(restaurantId)).filter(
    (order) => isOnlineOrder(order) && isWithin(order, hoursAgo, world.now()),
  );

function run(
  { world, restaurant, user }: Pick<Call, 'world' | 'restaurant' | 'user'>,
  id: string,
  request: StatusRequest,
) {
  const order = world.orders.get(restaurant._id, id);
  // An order that isn't online is answered as not found, so these routes can't change it.
  if (!isOnlineOrder(order)) throw notFound('Order not found.');
  return requestStatus(world, order, request, user);
}

const Text = Type.Optional(Type.String());
const HoursAgo = Type.Optional(Type.Number({ minimum: 0 }));

export const onlineOrdersRoutes: RouteDefinition[] = [
  route({
    method: 'GET',
    path: '/online-orders/summary',
    right: 'staff',
    onlyWith: 'onlineOrdersRoutes',
    query: Type.Object({ hoursAgo: HoursAgo }),
    handle({ world, restaurant, query }) {
      const { hoursAgo = 24 } = query;
      const orders = findOnline(world, restaurant._id, hoursAgo);
      // "new" includes the pending orders: 2 pending and 3 new ones count as 5. So the four stages
      // add up to the total.
      const countOf = (filter: string) => orders.filter((order) => hasStage(order, filter)).length;
      const isToday = (order: Order) => localDate(order.createdAt) === localDate(world.now());
      // Taken from the orders within `hoursAgo`, so a window shorter than the day so far gives
      // only part of the day.
      const today = orders.filter(isToday);
      // Rounded only in the reply: two orders of 10.30 make a revenue of 21 and an average of 10,
      // where halving the rounded 21 would give 11.
      const revenue = today.reduce((sum, order) => sum + order.totalAmount, 0);
      return {
        hoursAgo,
        counts: {
          total: orders.length,
          new: countOf('new'),
          cooking: countOf('cooking'),
          packed: countOf('packed'),
          cancelled: countOf('cancelled'),
        },
        today: {
          orders: today.length,
          revenue: Math.round(revenue),
          averageTicket: today.length > 0 ? Math.round(revenue / today.length) : 0,
        },
      };
    },
  }),
  route({
    method: 'GET',
    path: '/online-orders',
    right: 'staff',
    onlyWith: 'onlineOrdersRoutes',
    query: Type.Object({
      hoursAgo: HoursAgo,
      channel: Text,
      status: Text,
      search: Text,
      limit: Type.Optional(Type.Integer({ minimum: 1 })),
    }),
    handle({ world, restaurant, query }) {
      // An empty text filters nothing: it is no known channel or stage, and every text contains
      // it.
      const { hoursAgo = 24, channel = '', status = '', search = '', limit } = query;
      const fitting = findOnline(world, restaurant._id, hoursAgo).filter(
        (order) => isInChannel(order, channel) && hasStage(order, status) && matchesSearch(order, search),
      );
      // `total` counts all fitting orders, also those that the page size cuts off.
      return new Reply({
        data: fitting.slice(0, pageSize(limit, 100)).map(orderView),
        total: fitting.length,
      });
    },
  }),
  route({
    method: 'POST',
    path: '/online-orders/bulk-update',
    right: 'staff',
    onlyWith: 'onlineOrdersRoutes',
    body: Type.Object({ orderIds: Type.Array(Type.String(), { minItems: 1 }), action: Type.String() }),
    handle(call) {
      // Looked up once before the loop, so an unknown action fails the whole request and changes
      // no order.
      const action = actionOf(call.body.action);
      // The orders are handled one by one, in the order given. What has succeeded stays so when a
      // later one fails.
      const results = call.body.orderIds.map((id) => {
        try {
          run(call, id, action);
          return { id, success: true };
        } catch (error) {
          // Only expected refusals become a result of their own; any other error ends the request.
          if (!(error instanceof ApiError)) throw error;
          return { id, success: false, message: error.message };
        }
      });
      // One failure is enough for false; `results` tells which orders went through.
      return { success: results.every((result) => result.success), results };
    },
  }),
  route({
    method: 'POST',
    path: '/online-orders/:id/:action',
    right: 'staff',
    onlyWith: 'onlineOrdersRoutes',
    body: Type.Object({ qrRejectionReason: Text }),
    handle(call) {
      const { id = '', action } = call.params;
      const request = actionOf(action);
      // Only actions with a reason of their own take the text, trimmed and cut to 80 characters.
      // For "reject", a blank text leaves 'STAFF_REJECTED'; for "accept" the reason stays
      // undefined whatever is sent.
      const reason = request.reason && (call.body.qrRejectionReason?.trim().slice(0, 80) || request.reason);
      // A copy, because the request in `actions` is shared by all calls.
      return run(call, id, { ...request, reason });
    },
  }),
];

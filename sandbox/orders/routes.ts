import { Type } from '@sinclair/typebox';
import { personRef } from '../accounts/people';
import { isOwner } from '../accounts/rights';
import { openTodaysDay } from '../businessDay/days';
import { conflict } from '../core/errors';
import { type RouteDefinition, route } from '../core/route';
import { OneOf } from '../core/schemas';
import { isoTime } from '../core/time';
import type { World } from '../core/world';
import { changeOrder } from './changes';
import { createOrder, saleTime } from './create';
import { menuLine } from './guests';
import { AddedItems, Method, NewOrder, Time } from './input';
import { orderLine } from './lines';
import { addMessage } from './messages';
import { takeBillNumber } from './numbers';
import { creation, orderOf, orderReadings } from './readings';
import { orderView } from './record';
import { awaitsAcceptance, isOpen, isPaid, withNote } from './rules';
import { linesCookedBefore } from './stations';
import { answerStillCounts, requestStatus } from './status';
import { accept, acceptRequest, addStaffLines, advance, pay } from './transitions';
import type { CustomerRequest, Order } from './types';

function requestOf(order: Order, requestId: string | undefined): CustomerRequest {
  const request = order.pendingCustomerRequest;
  if (!request || request.requestId !== requestId) throw conflict('This request was answered already.');
  return request;
}

function paymentBefore(world: World, restaurantId: string, clientPaymentId: string | undefined) {
  if (!clientPaymentId) return undefined;
  return world.orders.all(restaurantId).find((order) => order.payment?.clientPaymentId === clientPaymentId);
}

export const ordersRoutes: RouteDefinition[] = [
  ...orderReadings,
  route({
    method: 'POST',
    path: '/orders',
    right: 'staff',
    body: NewOrder,
    inTurn: ({ restaurant, body }) =>
      creation(restaurant._id, (body as { clientOrderId?: unknown } | undefined)?.clientOrderId),
    handle: (call) => orderView(createOrder(call)),
  }),

  route({
    method: 'POST',
    path: '/orders/:id/add-items',
    right: 'staff',
    body: AddedItems,
    handle(call) {
      const { world, restaurant, body } = call;
      const { kotPrinter, kotPrinted } = body;
      const order = orderOf(call);
      if (!isOpen(order)) throw conflict('This order is closed. Start a new one.');
      const by = personRef(call.user);
      const lines = body.items.map((line) => orderLine(world, restaurant._id, line));
      // This comes first, since the kitchen gets the guest's lines in another way than those of staff.
      if (awaitsAcceptance(order)) requestStatus(world, order, { status: 'confirmed' }, call.user);
      const orderedMs = saleTime(body.createdAt, world.now());
      const cooked = linesCookedBefore(lines, world.now() - orderedMs, kotPrinted);
      const longer = addStaffLines(order, lines, restaurant.settings);
      const next = { ...withNote(longer, body.customerNotes), offBoard: { ...order.offBoard, ...cooked } };
      const orderedAt = isoTime(orderedMs);
      const cause = { by, newLines: 'staff', orderedAt, kotPrinter, kotPrinted } as const;
      return orderView(changeOrder(world, order, next, cause));
    },
  }),
  route({
    method: 'PUT',
    path: '/orders/:id/mark-paid',
    right: 'staff',
    body: Type.Object({
      paymentMethod: Method,
      clientPaymentId: Type.Optional(Type.String()),
      paidAt: Time,
    }),
    handle(call) {
      const { world, restaurant, body } = call;
      const { paymentMethod: method, clientPaymentId } = body;
      const order = orderOf(call);
      const paidBefore = paymentBefore(world, restaurant._id, clientPaymentId);
      if (paidBefore) return orderView(paidBefore);
      if (order.status === 'cancelled') throw conflict('This order is cancelled. It can not be paid.');
      if (isPaid(order)) return orderView(order);

      const by = personRef(call.user);
      const paidAtMs = saleTime(body.paidAt, world.now());
      openTodaysDay(world, restaurant, call.user, paidAtMs);
      // Whoever takes the money also accepts the order.
      const accepted = accept(order, restaurant.settings);
      const payment = {
        clientPaymentId: clientPaymentId ?? null,
        method,
        amount: accepted.totalAmount,
        at: isoTime(paidAtMs),
        by,
      };
      const billNumber = order.billNumber ?? takeBillNumber(world, restaurant, paidAtMs);
      const next = pay(accepted, payment, billNumber);
      return orderView(changeOrder(world, order, next, { by, newLines: 'guest' }));
    },
  }),
  route({
    method: 'PUT',
    path: '/orders/:id/status',
    right: 'staff',
    body: Type.Object({
      status: OneOf('pending', 'confirmed', 'preparing', 'ready', 'served', 'completed', 'cancelled'),
      acceptGuestQrAddOns: Type.Optional(Type.Boolean()),
      qrRejectionReason: Type.Optional(Type.String()),
    }),
    remember: answerStillCounts,
    handle(call) {
      const { status, acceptGuestQrAddOns, qrRejectionReason } = call.body;
      const reason = qrRejectionReason?.trim().slice(0, 80);
      const request = { status, withAddOn: acceptGuestQrAddOns, reason };
      return requestStatus(call.world, orderOf(call), request, call.user);
    },
  }),
  route({
    method: 'PUT',
    path: '/orders/:id/preorder-status',
    right: 'staff',
    body: Type.Object({ preOrderStatus: OneOf('COMPLETED') }),
    handle(call) {
      const order = orderOf(call);
      if (order.orderType !== 'pre-order') throw conflict('This is not a pre-order.');
      const accepted = accept(order, call.restaurant.settings);
      const next: Order = { ...advance(accepted, 'completed'), preOrderStatus: 'COMPLETED' };
      return orderView(changeOrder(call.world, order, next, { by: personRef(call.user), newLines: 'guest' }));
    },
  }),

  route({
    method: 'POST',
    path: '/orders/:id/requests/:requestId/accept',
    right: 'staff',
    handle(call) {
      const { world, restaurant, params } = call;
      const order = orderOf(call);
      const request = requestOf(order, params.requestId);
      const newLine = (name: string, quantity: number) => menuLine(world, restaurant._id, name, quantity);
      const next = acceptRequest(order, request, restaurant.settings, newLine);
      changeOrder(world, order, next, { by: personRef(call.user), newLines: 'guest' });
      if (request.type === 'modify') {
        world.events.toRestaurant(restaurant._id, 'order:modified', { orderId: order._id });
      }
      return orderView(order);
    },
  }),
  route({
    method: 'POST',
    path: '/orders/:id/requests/:requestId/reject',
    right: 'staff',
    handle(call) {
      const order = orderOf(call);
      requestOf(order, call.params.requestId);
      const next = { ...order, pendingCustomerRequest: null };
      return orderView(changeOrder(call.world, order, next, { by: personRef(call.user) }));
    },
  }),

  route({
    method: 'POST',
    path: '/orders/:id/messages',
    right: 'staff',
    body: Type.Object({ message: Type.String({ pattern: '\\S', maxLength: 1000 }) }),
    handle(call) {
      const sender = isOwner(call.user) ? 'owner' : 'staff';
      return addMessage(call.world, orderOf(call), sender, call.body.message);
    },
  }),
];

/*
 * Lets staff devices fetch kitchen tickets, agree on which device prints one, and report how it
 * went. A device lists the pending tickets, claims a ticket's dispatch key, prints, and then posts
 * success or failure under the ticket's id. Claims live apart from tickets and are matched by key,
 * so a ticket's status and lines depend on both. A success is also written to the order of a guest
 * ticket, because later add-on tickets may be worked out from what was printed.
 */
import { Type } from '@sinclair/typebox';
import { personRef } from '../accounts/people';
import { type Call, Reply, type RouteDefinition, route } from '../core/route';
import { FilledText } from '../core/schemas';
import { changeOrder } from '../orders/changes';
import { mergedLines } from '../orders/rules';
import { claimKey, freeKey, keepKey } from './claims';
import {
  fixLines,
  isGuestTicket,
  isOpenTicket,
  openTickets,
  ticketLines,
  ticketsToPrint,
  ticketView,
} from './tickets';
import type { PrintJob } from './types';

/** Tickets that wait longer than this need somebody's attention. */
const stuckMs = 60 * 1000;

const Claim = Type.Object({ claimKey: FilledText, deviceId: FilledText });

/**
 * A device's own record of a printout, stored as it was sent. It neither changes a ticket's state
 * nor touches a claim.
 */
const Printed = Type.Object({
  orderKey: FilledText,
  ticketKey: Type.String(),
  kitchen: Type.Optional(Type.String()),
  dishes: Type.Record(Type.String(), Type.Number()),
  isCancelled: Type.Boolean(),
  printedAt: Type.Number(),
  printer: Type.Optional(Type.String()),
  isMarked: Type.Optional(Type.Boolean()),
});

/**
 * Looks the ticket up within the caller's restaurant, by the id in the path.
 */
const jobOf = ({ world, restaurant, params }: Pick<Call, 'world' | 'restaurant' | 'params'>): PrintJob =>
  world.printJobs.get(restaurant._id, params.id);

export const printJobsRoutes: RouteDefinition[] = [
  route({
    method: 'GET',
    path: '/print-jobs/pending',
    right: 'staff',
    query: Type.Object({
      limit: Type.Optional(Type.Integer({ minimum: 1 })),
      dispatchKey: Type.Optional(Type.String()),
      orderId: Type.Optional(Type.String()),
    }),
    // The limit comes after both filters, so it counts matching tickets and keeps the newest. An
    // empty filter text counts as no filter.
    handle({ world, restaurant, query }) {
      const { limit = 50, dispatchKey, orderId } = query;
      return ticketsToPrint(world, restaurant._id)
        .filter((job) => !dispatchKey || job.dispatchKey === dispatchKey)
        .filter((job) => !orderId || job.orderId === orderId)
        .slice(0, limit)
        .map((job) => ticketView(world, job));
    },
  }),
  route({
    method: 'GET',
    path: '/print-jobs/unprinted',
    right: 'staff',
    // Unlike the pending list, this one keeps tickets of orders that ended over half an hour ago.
    // Reading it still closes tickets older than 4 hours.
    handle: ({ world, restaurant }) =>
      openTickets(world, restaurant._id).map((job) => ticketView(world, job)),
  }),
  route({
    method: 'GET',
    path: '/print-jobs/stuck',
    right: 'staff',
    handle({ world, restaurant }) {
      const ageMs = (job: PrintJob) => world.now() - Date.parse(job.createdAt);
      // A ticket of exactly 60 seconds isn't stuck yet. One that a device is printing is listed
      // too, with the status PROCESSING.
      return openTickets(world, restaurant._id)
        .filter((job) => ageMs(job) > stuckMs)
        .map((job) => {
          const { _id, tableName, orderNumber, status, kotType } = ticketView(world, job);
          const waitingSeconds = Math.floor(ageMs(job) / 1000);
          return { id: _id, tableName, orderNumber, waitingSeconds, status, kotType };
        });
    },
  }),

  route({
    method: 'GET',
    path: '/print-jobs/printed',
    right: 'staff',
    query: Type.Object({ orderKey: FilledText }),
    handle: ({ world, restaurant, query }) =>
      world.printedTickets.all(restaurant._id).filter(({ orderKey }) => orderKey === query.orderKey),
  }),
  route({
    method: 'POST',
    path: '/print-jobs/printed',
    right: 'staff',
    body: Printed,
    handle({ world, restaurant, body }) {
      world.printedTickets.insert({ restaurantId: restaurant._id, ...body });
    },
  }),

  // A repeated claim is judged anew: another device may hold the key by now.
  route({
    method: 'POST',
    path: '/print-jobs/claim-key',
    right: 'staff',
    body: Claim,
    remember: false,
    handle({ world, restaurant, body }) {
      const claimed = claimKey(world, restaurant._id, body.claimKey, body.deviceId);
      // Must follow the claim, since the lines are stored on it. A renewed claim keeps the lines
      // it has; a key without a ticket gets none yet.
      if (claimed) fixLines(world, restaurant._id, body.claimKey);
      return new Reply({ claimed });
    },
  }),
  route({
    method: 'POST',
    path: '/print-jobs/release-key',
    right: 'staff',
    body: Claim,
    remember: false,
    // Does nothing when another device holds the key or when its ticket was printed.
    handle: ({ world, restaurant, body }) => freeKey(world, restaurant._id, body.claimKey, body.deviceId),
  }),

  route({
    method: 'POST',
    path: '/print-jobs/:id/success',
    right: 'staff',
    body: Type.Object({ printerChannel: Type.Optional(Type.String()) }),
    handle(call) {
      const { world, restaurant, user } = call;
      const job = jobOf(call);
      const order = world.orders.find(restaurant._id, job.orderId);
      // A repeated report, or one for a closed ticket, changes nothing and gets the ticket as it
      // stands.
      if (!isOpenTicket(job)) return ticketView(world, job);
      // Read before the order changes: once these lines are in `lastPrintedItems`, a ticket worked
      // out from the order would no longer contain them. A CANCEL ticket adds no dishes to what
      // was printed.
      const printed = job.kotType === 'CANCEL' ? [] : ticketLines(world, job);
      world.printJobs.patch(job, { state: 'PRINTED', failureReason: null });
      keepKey(world, restaurant._id, job.dispatchKey);
      // Station tickets leave `lastPrintedItems` alone, and a ticket whose order is gone is still
      // marked as printed.
      if (order && isGuestTicket(job)) {
        const lastPrintedItems = mergedLines(order.lastPrintedItems, printed);
        changeOrder(world, order, { ...order, lastPrintedItems }, { by: personRef(user) });
      }
      return ticketView(world, job);
    },
  }),
  route({
    method: 'POST',
    path: '/print-jobs/:id/fail',
    right: 'staff',
    body: Type.Object({
      retryCount: Type.Optional(Type.Number()),
      failureReason: Type.Optional(Type.String()),
    }),
    handle(call) {
      const { world, restaurant, body } = call;
      const { failureReason = 'UNKNOWN_ERROR' } = body;
      const job = jobOf(call);
      if (!isOpenTicket(job)) return ticketView(world, job);
      // A newer add-on ticket covers these lines, so the ticket is closed for good, with no retry
      // counted and no failure event.
      if (failureReason === 'SUPERSEDED_BY_NEWER_ADD') {
        world.printJobs.patch(job, { state: 'CLOSED', failureReason });
        return ticketView(world, job);
      }
      // Counted here, whatever number the device sends. FAILED is still an open state, so the
      // ticket is offered again.
      const retryCount = job.retryCount + 1;
      world.printJobs.patch(job, { state: 'FAILED', retryCount, failureReason });
      // Without this, other devices would have to wait for the rest of the 180 seconds before they
      // could try.
      freeKey(world, restaurant._id, job.dispatchKey);
      const { orderId, dispatchKey } = job;
      world.events.toRestaurant(restaurant._id, 'kotPrintFailed', { orderId, dispatchKey, failureReason });
      return ticketView(world, job);
    },
  }),
];

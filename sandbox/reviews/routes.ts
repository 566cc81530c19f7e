/*
 * Serves reviews to staff and takes them in from guests. Staff get links for the counter or for a
 * bill, list and count reviews, and set their status; a guest's answer comes in through a control,
 * where the token decides which restaurant and order it belongs to. Reviews leave through
 * `reviewView`, except in the analytics, which return figures only.
 */
import { Type } from '@sinclair/typebox';
import { invalid, notFound } from '../core/errors';
import { type ControlDefinition, control, type RouteDefinition, route } from '../core/route';
import { FilledText, OneOf } from '../core/schemas';
import { newestFirst } from '../core/store';
import { isPositive, reviewAnalytics } from './analytics';
import { billReviewUrl, followReviewLink, renewReviewCode, restaurantReviewCode } from './links';
import type { Review } from './types';

const Status = OneOf('NEW', 'OPEN', 'RESOLVED');

/**
 * Takes out the members that clients don't get, among them the staff's note, and adds
 * `isPositive`, which is worked out from the rating and not stored.
 */
function reviewView(review: Review) {
  const { restaurantId, updatedAt, orderId, note, ...members } = review;
  return { ...members, isPositive: isPositive(review) };
}

/** The restaurant's code has two addresses: older servers know only the second one. */
const codeRoutes = (path: string, onlyWith?: 'reviewQrRoutes'): RouteDefinition[] => [
  route({
    method: 'GET',
    path,
    right: 'staff',
    onlyWith,
    handle: ({ world, restaurant }) => restaurantReviewCode(world, restaurant),
  }),
  route({
    method: 'POST',
    path: `${path}/regenerate`,
    right: 'admin',
    onlyWith,
    // The order matters: the second call reads the token from the same restaurant object, which
    // must carry the new one by then.
    handle({ world, restaurant }) {
      renewReviewCode(world, restaurant);
      return restaurantReviewCode(world, restaurant);
    },
  }),
];

export const reviewsRoutes: RouteDefinition[] = [
  ...codeRoutes('/reviews/restaurant-qr', 'reviewQrRoutes'),
  ...codeRoutes('/restaurant/review-qr'),
  route({
    method: 'POST',
    path: '/reviews/token',
    right: 'staff',
    body: Type.Object({ orderId: FilledText, type: OneOf('BILL_QR_REVIEW') }),
    // The search covers this restaurant's orders only, so the id of another one's order is refused
    // as unknown.
    handle({ world, restaurant, body }) {
      const order = world.orders.find(restaurant._id, body.orderId);
      if (!order) throw invalid('This order is not known.');
      return { url: billReviewUrl(world, order) };
    },
  }),
  route({
    method: 'GET',
    path: '/reviews',
    right: 'admin',
    query: Type.Object({ status: Type.Optional(Status) }),
    // Without a status in the query, every review of the restaurant is listed.
    handle: ({ world, restaurant, query }) =>
      newestFirst(world.reviews.all(restaurant._id))
        .filter((review) => !query.status || review.status === query.status)
        .map(reviewView),
  }),
  route({
    method: 'GET',
    path: '/reviews/analytics',
    right: 'admin',
    handle: ({ world, restaurant }) => reviewAnalytics(world.reviews.all(restaurant._id)),
  }),
  route({
    method: 'PATCH',
    path: '/reviews/:id/status',
    right: 'admin',
    body: Type.Object({ status: Status, note: Type.Optional(Type.String({ maxLength: 1000 })) }),
    // The note is stored if it was sent, but the answer doesn't show it.
    handle({ world, restaurant, params, body }) {
      const review = world.reviews.get(restaurant._id, params.id);
      return reviewView(world.reviews.patch(review, body));
    },
  }),
];

export const reviewsControls: ControlDefinition[] = [
  control({
    method: 'POST',
    path: '/guest/review',
    body: Type.Object({
      token: Type.Optional(Type.String()),
      orderId: Type.Optional(Type.String()),
      rating: Type.Integer({ minimum: 1, maximum: 5 }),
      reviewText: Type.Optional(Type.String({ maxLength: 2000 })),
      tags: Type.Optional(Type.Array(Type.String())),
    }),
    // The restaurant comes from the link and not from the body. `orderId` counts only when `token`
    // is left out. A link that leads to an order makes a bill review with the order's number and
    // table; a counter code leaves both null.
    handle({ world, body }) {
      const { token, orderId, rating, reviewText = '', tags = [] } = body;
      const target = followReviewLink(world, token ?? orderId ?? '');
      if (!target) throw notFound('This link is no longer valid.');
      const { restaurantId, order } = target;
      const review = world.reviews.insert({
        restaurantId,
        rating,
        status: 'NEW',
        reviewText,
        tags,
        source: order ? 'BILL_QR' : 'RESTAURANT_QR',
        orderId: order?._id ?? null,
        order: order && { orderNumber: order.orderNumber },
        table: order?.table ? { tableNumber: order.table.tableNumber } : null,
        googleRedirected: false,
        note: '',
      });
      return reviewView(review);
    },
  }),
];

/*
 * Fills the main restaurant with 60 reviews, dated back from the world's clock. The first six are
 * written out by hand; the rest are made by rule from the sample texts. Orders must be in the
 * world before this runs, since bill reviews look for a fitting completed order there.
 */
import { mainRestaurantId, seedId } from '../core/seeding';
import { dayMs, hourMs, isoTime } from '../core/time';
import type { World } from '../core/world';
import type { Order } from '../orders/types';
import { isPositive } from './analytics';
import { olderReviews } from './sampleTexts';
import type { Review } from './types';

export function seedReviews(world: World): void {
  const now = world.now();
  // Finds the last stored order that fits, or undefined; the review then becomes one from the
  // counter code.
  const paidAt = (isRight: (order: Order) => boolean) =>
    world.orders
      .all(mainRestaurantId)
      .findLast((order) => order.status === 'completed' && order.orderType !== 'pre-order' && isRight(order));
  const review = (
    number: number,
    agoMs: number,
    members: Pick<Review, 'rating' | 'status'> & Partial<Review>,
    bill?: Order,
  ) => {
    // The spread comes after the defaults, so members can replace them, as review 3 does with its
    // table. The id, restaurant and times follow it and can't be replaced.
    const at = isoTime(now - agoMs);
    world.reviews.insert({
      reviewText: '',
      tags: [],
      source: bill ? 'BILL_QR' : 'RESTAURANT_QR',
      orderId: bill?._id ?? null,
      order: bill ? { orderNumber: bill.orderNumber } : null,
      table: bill?.table ? { tableNumber: bill.table.tableNumber } : null,
      googleRedirected: false,
      note: '',
      ...members,
      _id: seedId('reviews', number),
      restaurantId: mainRestaurantId,
      createdAt: at,
      updatedAt: at,
    });
  };

  // Two days is the age of review 4, so its bill is older than the review itself.
  const isOld = (order: Order) => now - Date.parse(order.createdAt) > 2 * dayMs;
  const atCounter = paidAt((order) => isOld(order) && order.table === null);
  const atTable4 = paidAt((order) => isOld(order) && order.table?.tableNumber === '4');
  review(1, 2 * hourMs, { rating: 5, status: 'NEW', reviewText: 'Best dosa in the lane' });
  review(2, dayMs, { rating: 5, status: 'RESOLVED', googleRedirected: true }, atCounter);
  review(3, 26 * hourMs, {
    rating: 4,
    status: 'OPEN',
    reviewText:
      'Lovely garden, and they warmed the milk for our little one without being asked. All that is missing is a fan in the corner by the gate.',
    table: { tableNumber: 'T6' },
  });
  const slow = { reviewText: 'Waited forty minutes', tags: ['Slow service'] };
  review(4, 2 * dayMs, { rating: 2, status: 'NEW', ...slow }, atTable4);
  review(5, 3 * dayMs, { rating: 1, status: 'OPEN', reviewText: 'Naan was cold' });
  review(6, 5 * dayMs, { rating: 3, status: 'RESOLVED', reviewText: 'खाना अच्छा था, पर बिल आने में देर लगी' });

  // One review every 17 hours: number 7 is 5 days and 17 hours old, number 60 a little over 43
  // days.
  for (let number = 7; number <= 60; number += 1) {
    const agoMs = 5 * dayMs + (number - 6) * 17 * hourMs;
    const [rating, reviewText, tags = []] = olderReviews[(number - 7) % olderReviews.length]!;
    // Complaints have been dealt with; praise often stays as it came.
    const status = isPositive({ rating }) && number % 4 === 0 ? 'OPEN' : 'RESOLVED';
    // Only orders made before the review qualify. Even numbers get the bill, odd ones stay counter
    // reviews.
    const bill = paidAt((order) => now - Date.parse(order.createdAt) > agoMs);
    const googleRedirected = rating === 5 && number % 3 === 0;
    const members = { rating, status, reviewText, tags, googleRedirected } as const;
    review(number, agoMs, members, number % 2 === 0 ? bill : undefined);
  }
}

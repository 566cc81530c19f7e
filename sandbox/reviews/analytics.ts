/*
 * Sums up a list of reviews in figures for the dashboard, using one shared rule for what counts as
 * positive. An empty list gives zeros throughout.
 */
import type { Review } from './types';

/**
 * A 3 already counts as negative, and so as a complaint until it is resolved.
 */
export const isPositive = ({ rating }: Pick<Review, 'rating'>): boolean => rating >= 4;

/**
 * Without reviews this is 0 and not NaN; 1 of 3 gives 33.
 */
const percent = (part: number, whole: number) => (whole === 0 ? 0 : Math.round((part / whole) * 100));

export function reviewAnalytics(reviews: Pick<Review, 'rating' | 'status' | 'googleRedirected'>[]) {
  const total = reviews.length;
  const countOf = (rating: number) => reviews.filter((review) => review.rating === rating).length;
  const positive = reviews.filter(isPositive).length;
  const sum = reviews.reduce((all, { rating }) => all + rating, 0);
  return {
    avgRating: total === 0 ? 0 : Math.round((sum / total) * 10) / 10,
    totalReviews: total,
    positiveReviews: positive,
    negativeReviews: total - positive,
    fiveStarPercent: percent(countOf(5), total),
    googleRedirectRate: percent(reviews.filter((review) => review.googleRedirected).length, total),
    pendingComplaints: reviews.filter((review) => !isPositive(review) && review.status !== 'RESOLVED').length,
    ratingDistribution: Object.fromEntries([1, 2, 3, 4, 5].map((rating) => [rating, countOf(rating)])),
  };
}

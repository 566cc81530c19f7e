/*
 * Gives screens the review figures, the review code and the list of reviews through React Query.
 * The keys all begin with 'reviews', and the list has its own entry for each status.
 */
import { useQuery } from '@tanstack/react-query';
import { listOf, membersOf } from '@/utils/serverValues';
import { fetchRestaurantReviewQr, fetchReviewAnalytics, fetchReviews, updateReviewStatus } from './api';
import { type ReviewStatus, readGuestReview } from './guestReview';

export const REVIEW_QR = ['reviews', 'restaurant-qr'];

export const useReviewAnalytics = () =>
  useQuery({ queryKey: ['reviews', 'analytics'], queryFn: fetchReviewAnalytics });

export const useReviewQr = () =>
  useQuery({
    queryKey: REVIEW_QR,
    // Wrapped on purpose: React Query passes its context as the first argument, which would be
    // taken for a truthy `regenerate`.
    queryFn: () => fetchRestaurantReviewQr(),
    retry: 1,
    staleTime: 600_000,
  });

/** Without a status: all of them, the latest first. */
export const useReviews = (status?: ReviewStatus) =>
  useQuery({
    queryKey: ['reviews', 'list', status],
    queryFn: async () =>
      listOf(membersOf(await fetchReviews(status && { status })).data).map(readGuestReview),
  });

export const resolveReview = (id: string): Promise<unknown> => updateReviewStatus(id, 'RESOLVED');

import { useQuery } from '@tanstack/react-query';
import { isRecord } from '@/utils/serverValues';
import { fetchRestaurantReviewQr, fetchReviewAnalytics, fetchReviews, updateReviewStatus } from './api';
import { type GuestReview, type ReviewStatus, readGuestReview } from './guestReview';

export const REVIEW_QR = ['reviews', 'restaurant-qr'];

export const useReviewAnalytics = () =>
  useQuery({ queryKey: ['reviews', 'analytics'], queryFn: fetchReviewAnalytics });

export const useReviewQr = () =>
  useQuery({
    queryKey: REVIEW_QR,
    queryFn: () => fetchRestaurantReviewQr(),
    retry: 1,
    staleTime: 600_000,
  });

/** Without a status: all of them, the latest first. */
export const useReviews = (status?: ReviewStatus) =>
  useQuery({
    queryKey: ['reviews', 'list', status],
    async queryFn(): Promise<GuestReview[]> {
      const body = await fetchReviews(status && { status });
      return isRecord(body) && Array.isArray(body.data) ? body.data.map(readGuestReview) : [];
    },
  });

export const resolveReview = (id: string): Promise<unknown> => updateReviewStatus(id, 'RESOLVED');

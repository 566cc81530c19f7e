import { isAxiosError } from 'axios';
import { apiClient } from '@/server/http/client';
import { getErrorMessage, getHttpStatus, getServerMessage } from '@/server/http/errors';
import { apiPath } from '@/server/http/path';
import { isRecord, membersOf, readText } from '@/utils/serverValues';

/** The code that a restaurant puts up for its guests' reviews. */
export interface RestaurantReviewQr {
  token: string;
  /** What the QR code leads to. */
  url: string;
  restaurant: unknown;
}

const RATINGS = [1, 2, 3, 4, 5] as const;

export interface ReviewAnalytics {
  avgRating: number;
  totalReviews: number;
  positiveReviews: number;
  negativeReviews: number;
  /** Whole percents. */
  googleRedirectRate: number;
  fiveStarPercent: number;
  pendingComplaints: number;
  /** How many reviews gave so many stars. */
  ratingDistribution: Record<(typeof RATINGS)[number], number>;
}

/** The code in use, for which bills wait. `regenerate` only reaches servers that still renew codes this way. */
export const fetchRestaurantReviewQr = (regenerate = false): Promise<RestaurantReviewQr> =>
  askForCode(['/reviews/restaurant-qr', '/restaurant/review-qr'], (path) =>
    apiClient.get(path, { params: regenerate ? { regenerate: 'true' } : undefined, __goesAtOnce: true }),
  );

/** A new code. From then on the old one leads nowhere, so a request that can't be sent now is not kept for later. */
export const regenerateRestaurantReviewQr = (): Promise<RestaurantReviewQr> =>
  askForCode(['/reviews/restaurant-qr/regenerate', '/restaurant/review-qr/regenerate'], (path) =>
    apiClient.post(path, undefined, { __skipOfflineQueue: true }),
  );

type Ask = (path: string) => Promise<{ data: unknown }>;

/** Older servers know only the second path. Rejects with a sentence for the user. */
async function askForCode([path, olderPath]: [string, string], ask: Ask): Promise<RestaurantReviewQr> {
  try {
    const { data: body } = await ask(path).catch((error) => {
      if (getHttpStatus(error) !== 404) throw error;
      return ask(olderPath);
    });
    return readCode(body);
  } catch (error) {
    throw new Error(describeCodeFailure(error), { cause: error });
  }
}

function readCode(body: unknown): RestaurantReviewQr {
  const reply = membersOf(body);
  const { token, url, restaurant } = isRecord(reply.data) && reply.data.url ? reply.data : reply;
  if (!readText(url) || !readText(token)) throw new Error('Review QR response missing url');
  return { token: String(token), url: String(url), restaurant };
}

function describeCodeFailure(error: unknown): string {
  const status = getHttpStatus(error);
  if (status === 404) return 'Review QR API not found. Update the Tavolex server, then tap Retry.';
  if (status === 403) return 'Not allowed to load review QR for this account.';
  const message = getServerMessage(error) || getErrorMessage(error);
  return message || (isAxiosError(error) ? 'Request failed' : 'Could not load review QR');
}

export async function fetchReviewAnalytics(): Promise<ReviewAnalytics> {
  const { data: body } = await apiClient.get('/reviews/analytics');
  return normalizeReviewAnalytics(body?.data);
}

const numberOf = (value: unknown) => (typeof value === 'number' && Number.isFinite(value) ? value : 0);

export function normalizeReviewAnalytics(data: unknown): ReviewAnalytics {
  const sent = membersOf(data);
  const counts = membersOf(sent.ratingDistribution);
  const ratingDistribution = Object.fromEntries(
    RATINGS.map((rating) => [rating, Number(counts[rating]) || 0]),
  ) as ReviewAnalytics['ratingDistribution'];
  const totalReviews = Number(sent.totalReviews) || 0;
  const fiveStars = totalReviews > 0 ? Math.round((ratingDistribution[5] / totalReviews) * 100) : 0;
  return {
    avgRating: numberOf(sent.avgRating) || numberOf(Number.parseFloat(String(sent.averageRating))),
    totalReviews,
    positiveReviews: Number(sent.positiveReviews) || 0,
    negativeReviews: Number(sent.negativeReviews) || 0,
    googleRedirectRate: numberOf(sent.googleRedirectRate),
    fiveStarPercent: typeof sent.fiveStarPercent === 'number' ? sent.fiveStarPercent : fiveStars,
    pendingComplaints: numberOf(sent.pendingComplaints),
    ratingDistribution,
  };
}

/** The reply's body: its `data` is the list. */
export async function fetchReviews(params?: { status?: string }): Promise<unknown> {
  return (await apiClient.get('/reviews', { params })).data;
}

export async function updateReviewStatus(reviewId: string, status: string, note?: string): Promise<unknown> {
  return (await apiClient.patch(apiPath`/reviews/${reviewId}/status`, { status, note })).data;
}

/** A link for the review of one order. The bill is printed now: later the link would be of no use. */
export async function createBillReviewQrUrl(orderId: string): Promise<string> {
  const request = { orderId, type: 'BILL_QR_REVIEW' };
  const { data: body } = await apiClient.post('/reviews/token', request, { __skipOfflineQueue: true });
  const url = readText(body?.url) || readText(body?.data?.url);
  if (!url) throw new Error('Bill review QR missing url');
  return url;
}

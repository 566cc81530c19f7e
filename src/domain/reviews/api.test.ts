/*
 * Checks the calls for a restaurant's review code and the reading of review figures, with spies in
 * place of the client's `get` and `post`. The answers are queued in the order in which the
 * requests should come, so a test can follow the step from the newer path to the older one.
 * `failure` builds an error with the status and message under `response`, as axios does.
 */
import { apiClient } from '@/server/http/client';
import { fetchRestaurantReviewQr, normalizeReviewAnalytics, regenerateRestaurantReviewQr } from './api';

const failure = (status: number, message?: string) =>
  Object.assign(new Error('Request failed with status code'), { response: { status, data: { message } } });

afterEach(() => jest.restoreAllMocks());

test.each<[string, unknown[], string]>([
  [
    'no server knows the code',
    [failure(404), failure(404)],
    'Review QR API not found. Update the Tavolex server, then tap Retry.',
  ],
  ['the account may not see it', [failure(403)], 'Not allowed to load review QR for this account.'],
  ['the server explains itself', [failure(500, 'Busy')], 'Busy'],
  ['the reply lacks the address', [{ data: { data: { token: 't' } } }], 'Review QR response missing url'],
])('when %s, the user reads why', async (_case, replies, message) => {
  const get = jest.spyOn(apiClient, 'get');
  // Only a 404 leads to a second request, so the number of queued replies is also the number of
  // expected calls.
  for (const reply of replies) {
    if (reply instanceof Error) get.mockRejectedValueOnce(reply);
    else get.mockResolvedValueOnce(reply);
  }
  await expect(fetchRestaurantReviewQr()).rejects.toThrow(message);
  expect(get).toHaveBeenCalledTimes(replies.length);
});

test('an older server renews the code under its own address, and never later than now', async () => {
  const post = jest.spyOn(apiClient, 'post').mockRejectedValueOnce(failure(404));
  // This body has no inner `data`, so the code is read from the body itself.
  post.mockResolvedValueOnce({ data: { token: 't', url: 'u' } });
  expect(await regenerateRestaurantReviewQr()).toEqual({ token: 't', url: 'u' });
  expect(post.mock.calls.map(([path, , options]) => [path, options?.__skipOfflineQueue])).toEqual([
    ['/reviews/restaurant-qr/regenerate', true],
    ['/restaurant/review-qr/regenerate', true],
  ]);
});

test('figures that a server leaves out are worked out or 0', () => {
  expect(normalizeReviewAnalytics(null)).toMatchObject({ avgRating: 0, ratingDistribution: { 1: 0, 5: 0 } });
  // The average comes from the text under the other name, '4.5'. The share of five stars is worked
  // out as 2 of 3, which is 66.7 and rounds to 67.
  expect(
    normalizeReviewAnalytics({ averageRating: '4.5', totalReviews: 3, ratingDistribution: { 5: 2 } }),
  ).toMatchObject({ avgRating: 4.5, fiveStarPercent: 67, googleRedirectRate: 0 });
});

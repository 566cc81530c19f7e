/*
 * Checks that a read somebody is waiting for overtakes lists that are queued already. Each case
 * names the path it expects and the call that should cause it. The app is started with a stored
 * session and a transport that answers nothing; lists then fill the line, and the log shows what
 * is sent next.
 */
import { sandbox } from '@/platform/sandbox';
import { launchApp, MINUTE, storeSession, tokenFor } from '@/testing/launchApp';
import type { SentRequest } from '@/testing/transport';

const ID = 'a'.repeat(24);

interface Reads {
  tables: typeof import('@/domain/tables/runningOrder');
  bills: typeof import('@/domain/checkout/billNumbers');
  restaurant: typeof import('@/domain/restaurant/billing');
  reviews: typeof import('@/domain/reviews/api');
  customers: typeof import('@/domain/customers/api');
  online: typeof import('@/domain/onlineOrders/changes');
}

/** On a slow line lists take all turns. Whoever waits for one of these gives up after a few seconds. */
it.each<[string, string, (reads: Reads) => unknown]>([
  ['before a payment', `/orders/${ID}`, ({ tables }) => tables.fetchOrder(ID)],
  ['for a table’s bill', `/orders/table/${ID}?scope=open`, ({ tables }) => tables.fetchRunningTableOrder(ID)],
  ['for the number on a bill', `/orders/${ID}`, ({ bills }) => bills.fetchOrderBillNumber(ID)],
  [
    'for the taxes on a bill',
    '/restaurant',
    ({ restaurant }) => restaurant.ensureRestaurantBillingFreshForPrint(),
  ],
  ['for the code on a bill', '/reviews/restaurant-qr', ({ reviews }) => reviews.fetchRestaurantReviewQr()],
  [
    'for a guest’s name',
    '/crm/customer-by-phone/9',
    ({ customers }) => customers.crmAPI.getCustomerByPhone('9'),
  ],
  [
    'before a rejection',
    `/orders/${ID}`,
    ({ online }) => online.changeOnlineOrder({ _id: ID }, 'reject', 'k'),
  ],
])('reads at once %s', async (_, path, read) => {
  jest.useFakeTimers();
  sandbox.reset();
  storeSession({ accessToken: tokenFor(15 * MINUTE), refreshToken: 'r', generation: 1, user: { _id: ID } });
  const log: SentRequest[] = [];
  // Without answers no turn becomes free, so whatever goes out later didn't simply wait for its
  // turn.
  const app = launchApp(() => 'silent', log);
  await app.session.hydrate();
  // The types above load nothing, so this file loads these modules only now, after the app has
  // been launched.
  const reads: Reads = {
    tables: require('@/domain/tables/runningOrder'),
    bills: require('@/domain/checkout/billNumbers'),
    restaurant: require('@/domain/restaurant/billing'),
    reviews: require('@/domain/reviews/api'),
    customers: require('@/domain/customers/api'),
    online: require('@/domain/onlineOrders/changes'),
  };
  // Four lists are asked for but only three go out; the fourth has to wait.
  for (const list of ['/menu', '/tables', '/orders/list', '/customers']) void app.apiClient.get(list);
  await jest.advanceTimersByTimeAsync(0);
  expect(log).toHaveLength(3);
  // Not awaited, as the answer never comes.
  void read(reads);
  await jest.advanceTimersByTimeAsync(100);
  // The first three entries are the lists. The fourth must be the awaited read and the only new
  // one: the waiting list may not slip out with it.
  expect(log.slice(3).map((request) => request.path)).toEqual([path]);
});

/*
 * Checks the kinds that tell the app what a waiting write means. The first test calls the API
 * objects offline and asks `kindOf` about what was queued. The table then lays single writes over
 * cached answers with `withChange`, and the last test looks at which refused writes may be queued
 * again.
 */
import '@/app/startup/connectParts';
import { sandbox } from '@/platform/sandbox';
import { withChange } from '@/server/cache/overlay';
import { listPendingMutations } from '@/server/offline/mutationStore';
import {
  keepFailures,
  listRefusedMutations,
  requeueDeadLetterMutations,
} from '@/server/offline/refusedMutations';
import { kindOf } from '@/server/offline/writeKinds';
import { currentAccountStamp } from '@/server/session/accountStamp';
import { setCachedUserJson } from '@/server/session/cachedUser';
import { crewApi } from './crew/api';
import { crmAPI } from './customers/api';
import { rawMaterialAPI } from './inventory/api';
import { inventoryMastersAPI } from './inventory/masters/api';
import { menuAPI } from './menu/api';
import { purchaseAPI, purchaseEntryAPI, vendorAPI } from './procurement/api';

/** Whose changes wait under the names of their kinds. */
const APIS = {
  crewApi,
  crmAPI,
  rawMaterialAPI,
  inventoryMastersAPI,
  menuAPI,
  purchaseAPI,
  purchaseEntryAPI,
  vendorAPI,
};

test('each change that may wait on the device has its kind', async () => {
  sandbox.set('network.state', { isConnected: false });
  setCachedUserJson(JSON.stringify({ _id: 'owner', restaurant_id: 'r1' }));
  for (const api of Object.values(APIS)) {
    // The methods take different arguments, so the cast lets them all be called with plain
    // strings.
    for (const call of Object.values(api) as ((...args: string[]) => Promise<unknown>)[]) {
      // Calls reject here, reads among them. Only what they leave in the queue matters, so the
      // rejection is dropped.
      await call('a1', 'b2', 'c3', 'd4').catch(() => undefined);
    }
  }
  const waiting = await listPendingMutations();
  // With an empty queue the check below would pass without having looked at a single write.
  expect(waiting.length).toBeGreaterThan(9);
  // Keeps method and address, so that a failure names the write that has no kind.
  const unknown = waiting.filter((write) => !kindOf(write)).map(({ method, url }) => `${method} ${url}`);
  expect(unknown).toEqual([]);
});

// Each row holds a title, the waiting write, the query key, the cached answer and what should be
// shown. The order has no data: its address alone turns 'draft' into 'sent', inside a paged
// answer. In the tax group the JSON text "12.50" becomes the number 12.5 and the emptied field
// becomes undefined. The plain entry 'Drinks' has no id and passes through unchanged.
test.each([
  [
    'an order counts as sent',
    { method: 'post', url: '/purchases/o1/send' },
    ['inventory', 'purchases'],
    { pages: [{ items: [{ _id: 'o1', status: 'draft' }] }] },
    { pages: [{ items: [{ _id: 'o1', status: 'sent' }] }] },
  ],
  [
    'a vendor has his new number, and what was cleared is empty',
    { method: 'put', url: '/vendors/v1', data: { phone: '98200 22222', address: '' } },
    ['inventory', 'vendors', 'v1'],
    { _id: 'v1', name: 'Greenbasket', phone: '1', address: 'Pune' },
    { _id: 'v1', name: 'Greenbasket', phone: '98200 22222', address: '' },
  ],
  [
    'a record is read by its kind',
    {
      method: 'put',
      url: '/inventory-masters/tax-groups/t1',
      data: '{"taxPercent":"12.50","cgstPercent":""}',
    },
    ['inventory', 'masters', 'tax-groups'],
    [{ _id: 't1', name: 'GST', taxPercent: 12, cgstPercent: 6 }],
    [{ _id: 't1', name: 'GST', taxPercent: 12.5, cgstPercent: undefined }],
  ],
  [
    'a renamed category has its new name',
    { method: 'put', url: '/menu/categories/c1', data: { name: 'Starters' } },
    ['categories', 'r1'],
    [{ _id: 'c1', name: 'Startes' }, 'Drinks'],
    [{ _id: 'c1', name: 'Starters' }, 'Drinks'],
  ],
])('while it waits, %s', (_what, write, key, answer, shown) => {
  expect(withChange(key, answer as unknown, write as never)).toEqual(shown);
});

test('what the stock of the day didn’t allow isn’t sent again by itself', async () => {
  // The first test left the network off and writes waiting.
  sandbox.reset();
  const urls = ['/raw-materials/7/adjust-stock', '/purchase-entries', '/crm/customer'];
  const refused = urls.map((url) => ({
    ...{ id: url, dedupeKey: url, url, method: 'post', data: '{}', account: currentAccountStamp() },
    ...{ enqueuedAt: 1, retries: 1, lastError: null, failedAt: 1, reason: 'Not enough.' },
  }));
  await keepFailures(refused, []);
  // Of the three only the customer goes back to the queue. The stock adjustment and the purchase
  // entry stay refused, even with `isOwnTurn`.
  expect(await requeueDeadLetterMutations({ isOwnTurn: true })).toBe(1);
  // Both sides are sorted because the order of the list is not under test.
  expect((await listRefusedMutations()).map(({ url }) => url).sort()).toEqual(urls.slice(0, 2).sort());
});

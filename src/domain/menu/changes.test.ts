/*
 * Saves twice through one form's saver, the second time with a new price and no network, and reads
 * from the spied `post` calls which key each attempt carried.
 */
import { sandbox } from '@/platform/sandbox';
import { apiClient } from '@/server/http';
import { newMenuItemSaver } from './changes';

const post = jest.spyOn(apiClient, 'post');
const dish = {
  name: 'Tea',
  price: 20,
  category: 'Drinks',
  prepTime: 15,
  isVeg: true,
  isAvailable: true,
  sortOrder: 100,
};
/** The key of each attempt, and whether it may wait on the device. */
const attempts = () =>
  post.mock.calls.map(([, , config]) => [
    config?.headers?.['Idempotency-Key'],
    config?.__skipOfflineQueue !== true,
  ]);

beforeEach(() => {
  sandbox.reset();
  post.mockReset().mockRejectedValue(new Error('Network Error'));
});

test.each([
  ['whose first save may have arrived fails, or its new price would be taken for a repetition', true],
  ['of which nothing has been sent is kept for later', false],
])('without a network, a new dish %s', async (_, isConnected) => {
  const device = (connected: boolean) => sandbox.set('network.state', { isConnected: connected });
  device(isConnected);
  // Both saves need this one saver: it remembers the first attempt made while connected.
  const save = newMenuItemSaver('r1');
  await expect(save(dish, null, 'k1')).rejects.toThrow();
  device(false);
  await expect(save({ ...dish, price: 25 }, null, 'k2')).rejects.toThrow();
  // Connected at first, `k1` is remembered, so the changed dish goes out under `k1` and may not
  // wait. Otherwise nothing is remembered, and `k2` may.
  expect(attempts()).toEqual([['k1', true], isConnected ? ['k1', false] : ['k2', true]]);
});

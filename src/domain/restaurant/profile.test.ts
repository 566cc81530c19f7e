/*
 * Checks how the signed-in user's copy of the restaurant's settings holds up when replies cross or
 * the clock jumps. The client's `get` and `put` are replaced by spies, so each test decides what
 * the server answers and when. The auth store is filled afresh with 'premium' before each test,
 * and `shown` reads the setting back from there.
 */
import { apiClient } from '@/server/http/client';
import { useAuthStore } from '@/server/session/authStore';
import { restaurantOf } from '@/server/session/authUser';
import {
  ensureRestaurantBillingFreshForPrint,
  refreshRestaurantBillingFromApi,
  saveBillMessagePreset,
} from './billing';
import { fetchRestaurant } from './profile';

const get = jest.spyOn(apiClient, 'get');
const put = jest.spyOn(apiClient, 'put');
const replyWith = (billMessagePreset: string) => ({
  data: { data: { _id: 'r1', settings: { billMessagePreset } } },
});
const shown = () => restaurantOf(useAuthStore.getState().user)?.settings?.billMessagePreset;
const refused = new Error('Not now');
const queued = Object.assign(new Error('OfflineError'), { code: 'ERR_OFFLINE' });

beforeEach(() =>
  useAuthStore.setState({
    user: { _id: 'u1', restaurant: { _id: 'r1', settings: { billMessagePreset: 'premium' } } },
  }),
);

test.each([
  ['was saved', async () => replyWith('none'), 'none'],
  ['waits for the network', () => Promise.reject(queued), 'none'],
  ['was refused', () => Promise.reject(refused), 'premium'],
])('a reply from before a choice leaves it as it is when it %s', async (_, answer, preset) => {
  // Filled with the promise's own resolver below, so the read stays open while the save starts and
  // ends.
  let reply = (_: ReturnType<typeof replyWith>) => {};
  get.mockReturnValue(new Promise((resolve) => (reply = resolve)));
  put.mockImplementation(answer as never);
  const reading = fetchRestaurant();
  const saving = saveBillMessagePreset('none', 'key').catch(() => undefined);
  expect(shown()).toBe('none');
  await saving;
  expect(shown()).toBe(preset);
  // The late reply still says 'premium'. After a save that succeeded or waits, 'none' must win
  // over it.
  reply(replyWith('premium'));
  await reading;
  expect(shown()).toBe(preset);
});

test('once a tablet’s clock was set back, bills go on asking for the newest taxes', async () => {
  get.mockResolvedValue(replyWith('none'));
  // The refresh takes place under a clock 24 hours ahead, so after `mockRestore` it seems to lie
  // in the future and its age would be negative.
  const now = jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 24 * 3_600_000);
  await refreshRestaurantBillingFromApi();
  now.mockRestore();
  get.mockClear();
  await ensureRestaurantBillingFreshForPrint();
  expect(get).toHaveBeenCalledTimes(1);
});

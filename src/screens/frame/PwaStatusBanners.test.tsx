/*
 * Checks when the offline strip appears and when it asks for a sync. The two schedulers are
 * replaced by spies, so the tests count requests and no sync runs. Network state comes from the
 * sandbox, queued writes from a mocked list, and time from fake timers that the tests move on by
 * hand.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { useOfflineStore } from '@/domain/checkout/offlineStore';
import * as recovery from '@/domain/sync/connectivityRecovery';
import * as dineIn from '@/domain/tables/dineIn/dineInBackgroundSync';
import { events } from '@/platform/events';
import { sandbox } from '@/platform/sandbox';
import * as queue from '@/server/offline/mutationStore';
import { currentAccountStamp } from '@/server/session/accountStamp';
import { setCachedUserJson } from '@/server/session/cachedUser';
import { renderInApp } from '@/testing/renderInApp';
import { PwaStatusBanners } from './PwaStatusBanners';

const scheduleRecovery = jest.spyOn(recovery, 'scheduleOnlineRecovery').mockImplementation(() => {});
const scheduleDineIn = jest.spyOn(dineIn, 'scheduleDineInBackgroundSync').mockImplementation(() => {});
const pending = jest.spyOn(queue, 'listPendingMutations');
/**
 * Sets how many writes the queue reports from now on. The entries hold just a few fields, hence
 * the cast.
 */
const note = (count: number) =>
  pending.mockResolvedValue(
    Array.from({ length: count }, (_, id) => ({ id: String(id), url: '/tables', method: 'POST' }) as never),
  );

const isOffline = () => screen.queryByText(/^You’re offline/) !== null;
const button = () => screen.queryByRole('button', { name: 'Retry sync now' });

/** The banner waits three seconds, because it isn't shown for a short gap. */
const afterThreeSeconds = () => act(async () => jest.advanceTimersByTime(3000));

beforeEach(() => {
  jest.useFakeTimers();
  // Clears the recorded calls but keeps the empty implementations of the schedulers.
  jest.clearAllMocks();
  sandbox.reset();
  // The second argument replaces the whole state instead of merging, so no order or recovery phase
  // is left from the test before.
  useOfflineStore.setState(useOfflineStore.getInitialState(), true);
  note(0);
});
afterEach(() => jest.useRealTimers());

test('offline it says so, offers to sync once there is something, and syncs when the network is back', async () => {
  sandbox.set('network.state', { isConnected: false });
  await renderInApp(<PwaStatusBanners />);
  expect(isOffline()).toBe(false);
  await afterThreeSeconds();
  expect(isOffline()).toBe(true);
  expect(button()).toBeNull();

  note(1);
  // Changing the mocked list alone tells the component nothing; the event makes it read the queue
  // again.
  await act(async () => events.emit(queue.OFFLINE_MUTATION_QUEUE_CHANGED));
  fireEvent.press(button()!);
  // The button asks with a delay of 100, the returning network below with 300, which tells the two
  // triggers apart.
  expect(scheduleDineIn).toHaveBeenLastCalledWith(100);
  expect(scheduleRecovery).toHaveBeenCalledTimes(1);

  await act(async () => sandbox.set('network.state', { isConnected: true }));
  // Only the appearance is delayed: the strip goes without any timer being moved on.
  expect(isOffline()).toBe(false);
  expect(scheduleDineIn).toHaveBeenLastCalledWith(300);
  expect(scheduleRecovery).toHaveBeenCalledTimes(2);
});

test.each([
  ['a refused sale asks', 'ours', 1],
  ['one of another restaurant doesn’t ask', 'theirs', 0],
])('a recovery that found no network shows too, and %s for another', async (_name, restaurantId, asked) => {
  setCachedUserJson('{"_id":"u1","restaurant_id":"ours"}');
  // The order belongs to another user than the one signed in, so the two cases differ by
  // restaurant alone: "ours" leads to one request, "theirs" to none.
  const account = { ...currentAccountStamp(), userId: 'u2', restaurantId };
  const offlineOrders = [{ id: 'a', status: 'failed', account }] as never;
  useOfflineStore.setState({ recoveryPhase: 'offline', offlineOrders });
  await renderInApp(<PwaStatusBanners />);
  await afterThreeSeconds();
  expect(isOffline()).toBe(true);
  expect(scheduleRecovery).toHaveBeenCalledTimes(asked);
});

test('a write that each pass tries and the server refuses each time starts no further pass', async () => {
  note(1);
  await renderInApp(<PwaStatusBanners />);
  // This one request comes from mounting with a network and one waiting write.
  expect(scheduleRecovery).toHaveBeenCalledTimes(1);
  // Each 0 stands for a pass that has taken the write up, each 1 for its return after a refusal.
  // The count of requests must stay at the one from mounting.
  for (const count of [0, 1, 0, 1]) {
    note(count);
    await act(async () => events.emit(queue.OFFLINE_MUTATION_QUEUE_CHANGED));
  }
  expect(scheduleRecovery).toHaveBeenCalledTimes(1);
});

/*
 * Checks over requests and live events that a notification reaches the right users, with read
 * marks kept for each, and that a push token follows whoever registered it last. Every test opens
 * its own bench and closes it afterwards, so the expected counts build on the seeded data alone.
 */
import { seedId } from '../core/seeding';
import { type Heard, type LiveBench, openLiveBench } from '../testing/device';

let bench: LiveBench;
beforeEach(async () => {
  bench = await openLiveBench();
});
afterEach(() => bench.close());

const inbox = async (person: number) => (await bench.as(person).get('/notifications')).body;

test('a stored notification reaches those whom it concerns, and each reads it for himself', async () => {
  const [owner, waiter] = [await bench.device(1), await bench.device(6)];
  const store = (body: object) => bench.nobody.post('/__sandbox/data/notifications', body);
  // Neither a restaurant nor a user is given, so it becomes a broadcast in the main restaurant.
  const { data: toAll } = (await store({ title: 'Closed on Monday' })).body;
  await store({ title: 'For you', userId: seedId('users', 6) });
  const titles = (events: Heard[]) =>
    events.filter(([name]) => name === 'newNotification').map(([, { title }]) => title);
  expect(titles(await owner.events())).toEqual(['Closed on Monday']);
  expect(titles(await waiter.events())).toEqual(['Closed on Monday', 'For you']);

  // The third unread one is the seeded broadcast; the other seeded ones are the owner's.
  expect(await inbox(6)).toMatchObject({
    unreadCount: 3,
    data: [
      { title: 'For you', restaurantBroadcast: false },
      { title: 'Closed on Monday', restaurantBroadcast: true, isRead: false },
      { title: 'Staff meeting' },
    ],
  });
  expect((await bench.as(6).put(`/notifications/${toAll._id}/read`)).body.data).toEqual({ unreadCount: 2 });
  // The waiter's reading changes nothing for the owner, who has "Closed on Monday", "Staff
  // meeting" and "Low stock" unread.
  expect((await inbox(1)).unreadCount).toBe(3);
  await bench.as(1).put('/notifications/read-all');
  // The waiter still has "For you" and "Staff meeting" unread.
  expect([(await inbox(1)).unreadCount, (await inbox(6)).unreadCount]).toEqual([0, 2]);
});

test('a push token belongs to the last one who signed in with it, until he signs out', async () => {
  /** How many devices it reaches. */
  const push = async (restaurantId: string) => {
    // Messages of earlier pushes stay in the store, so only the difference tells what this one
    // sent.
    const before = bench.world.pushMessages.everything().length;
    await bench.nobody.post('/__sandbox/push', { data: { type: 'TEST' }, restaurantId });
    return bench.world.pushMessages.everything().length - before;
  };
  const [first, second] = [seedId('restaurants', 1), seedId('restaurants', 2)];
  await bench.as(6).post('/devices/register', { token: 'token-1', platform: 'android' });
  expect([await push(first), await push(second)]).toEqual([1, 0]);
  const other = bench.as(10);
  await other.post('/devices/register', { token: 'token-1', platform: 'android' });
  // The same token now counts for the second restaurant only; registering it again moved it
  // instead of adding a device.
  expect([await push(first), await push(second)]).toEqual([0, 1]);
  await other.post('/auth/logout');
  expect([await push(first), await push(second)]).toEqual([0, 0]);
});

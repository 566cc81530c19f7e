/*
 * Follows reviews through the API from both ends: staff fetch a link, a guest answers through the
 * sandbox's controls, and staff see the result. Both tests use the seeded data and share `bench`,
 * which is opened anew before each test, so a renewed code or a switched option doesn't leak into
 * the next one.
 */
import { seedId } from '../core/seeding';
import { type Bench, openBench } from '../testing/bench';

let bench: Bench;
beforeEach(async () => {
  bench = await openBench();
});

const review = async (body: object) => (await bench.nobody.post('/__sandbox/guest/review', body)).status;

test('a renewed code kills the old one, and its second address always answers', async () => {
  const code = async (path = '/reviews/restaurant-qr') => (await bench.as(6).get(path)).body.data;
  const { token: old } = await code();
  expect(await code()).toMatchObject({ token: old, restaurant: { name: 'Chandanvela Rasoi' } });
  expect(await review({ token: old, rating: 5 })).toBe(200);
  const { data: fresh } = (await bench.as(4).post('/reviews/restaurant-qr/regenerate')).body;
  // The two calls run in order: the old token is refused before the fresh one is tried.
  expect([await review({ token: old, rating: 1 }), await review({ token: fresh.token, rating: 4 })]).toEqual([
    404, 200,
  ]);
  // With the option off, the first address gives no data, while the second still does.
  await bench.nobody.patch('/__sandbox/options', { reviewQrRoutes: false });
  expect(await code()).toBeUndefined();
  expect(await code('/restaurant/review-qr')).toEqual(fresh);
});

test('the link on a bill leads to its order, and a complaint waits until it is dealt with', async () => {
  const orderId = seedId('orders', 1045);
  const ask = async () =>
    (await bench.as(6).post('/reviews/token', { orderId, type: 'BILL_QR_REVIEW' })).body;
  const { url } = (await ask()).data;
  expect((await ask()).data.url).toBe(url);
  expect(await review({ token: url.split('/').at(-1), rating: 2, reviewText: 'Cold' })).toBe(200);
  const manager = bench.as(4);
  const [newest] = (await manager.get('/reviews?status=NEW')).body.data;
  expect(newest).toMatchObject({
    reviewText: 'Cold',
    source: 'BILL_QR',
    order: { orderNumber: '1045' },
    table: { tableNumber: '4' },
    isPositive: false,
  });
  const pending = async () => (await manager.get('/reviews/analytics')).body.data.pendingComplaints;
  // Two seeded complaints are unresolved, reviews 4 and 5; the one just sent makes three.
  expect(await pending()).toBe(3);
  await manager.patch(`/reviews/${newest._id}/status`, { status: 'RESOLVED' });
  expect(await pending()).toBe(2);
});

/*
 * Checks the rules for parked carts over HTTP and reads the outcome straight from `world.holds`.
 * The steps build on each other: later times count from the first answer, and the clock moves
 * last, because that ends the time for which deleted carts are remembered.
 */
import { hourMs } from '../core/time';
import { openBench } from '../testing/bench';

test('a parked cart: the newest change wins, and a late copy never brings a deleted one back', async () => {
  const { world, as, nobody } = await openBench();
  const park = (change: object) => {
    const cart = {
      id: 'cart-1',
      name: 'Table by the door',
      items: [{ quantity: 1 }],
      updatedAt: world.now(),
    };
    return as(6).post('/hold-orders', { ...cart, ...change });
  };
  const names = () =>
    world.holds
      .everything()
      .filter(({ cart, deletedAtMs }) => cart.id === 'cart-1' && deletedAtMs === null)
      .map(({ cart }) => cart.name);

  const first = (await park({})).body.data;
  expect(first.createdAt).toBeLessThanOrEqual(world.now());
  // One millisecond older than the stored cart, so the stored one stays: the server compares the
  // devices' times, not the order of arrival.
  await park({ name: 'Older', updatedAt: first.updatedAt - 1 });
  expect(names()).toEqual(['Table by the door']);
  const newer = (await park({ name: 'Newer', updatedAt: first.updatedAt + 1 })).body.data;
  expect([names(), newer.createdAt]).toEqual([['Newer'], first.createdAt]);

  expect((await as(6).delete('/hold-orders/cart-1')).status).toBe(200);
  expect((await as(6).delete('/hold-orders/never-arrived')).status).toBe(200);
  expect((await park({ updatedAt: first.updatedAt + 2 })).status).toBe(200);
  await park({ id: 'never-arrived' });
  expect(world.holds.everything().filter(({ deletedAtMs }) => deletedAtMs !== null)).toHaveLength(2);
  expect(names()).toEqual([]);

  await nobody.post('/__sandbox/clock', { advanceMs: 25 * hourMs });
  // Looking for cart-2 first clears out holds more than a day old, so both deleted ones go.
  await park({ id: 'cart-2' });
  expect(world.holds.everything().map(({ cart }) => cart.id)).toEqual(['cart-2']);
});

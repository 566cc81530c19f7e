/*
 * Checks that a write repeated under the same `Idempotency-Key` takes effect once and gets the
 * same answer. Each entry of `writes` names a request and a number in the world that grows by one
 * when it succeeds; the five tests run for every entry. Faults set through the sandbox controls
 * lose or delay replies, and the world is reset before each test, so the entries share one server
 * but no data.
 */
import type { AddressInfo } from 'node:net';
import type { Method } from './core/route';
import { mainRestaurantId, seedId } from './core/seeding';
import { dayMs } from './core/time';
import type { World } from './core/world';
import { type Bench, openBench } from './testing/bench';

/** Writes that may never happen twice, each with what it leaves behind when it does. */
const writes: {
  what: string;
  method: Method;
  path: string;
  body: object;
  /**
   * Has to grow by exactly one for each time the write happens, as the tests expect `times()` to
   * be 0 or 1. So the bodies below add one line or a quantity of 1.
   */
  traces(world: World): number;
}[] = [
  {
    what: 'a new order',
    method: 'POST',
    path: '/orders',
    body: {
      clientOrderId: 'sale-1',
      orderType: 'counter',
      items: [{ menuItem: seedId('dishes', 26), quantity: 2, name: 'Cola Can', price: 40 }],
      paymentMethod: 'cash',
      paymentStatus: 'paid',
      totalAmount: 84,
    },
    // The two cans are one line of one order, so the count of orders grows by one.
    traces: (world) => world.orders.all(mainRestaurantId).length,
  },
  {
    what: 'added lines',
    method: 'POST',
    path: `/orders/${seedId('orders', 1044)}/add-items`,
    body: { items: [{ menuItem: seedId('dishes', 12), quantity: 1 }] },
    traces: (world) => world.orders.get(mainRestaurantId, seedId('orders', 1044)).items.length,
  },
  {
    what: 'a payment',
    method: 'PUT',
    path: `/orders/${seedId('orders', 1046)}/mark-paid`,
    body: { paymentMethod: 'upi' },
    // Paying a table's order uses up a bill number, which shows how often it was paid.
    traces: (world) => world.restaurants.get(mainRestaurantId, mainRestaurantId).lastBillSequence,
  },
  {
    what: 'a new dish',
    method: 'POST',
    path: '/menu',
    body: { name: 'Poha', price: 60 },
    traces: (world) => world.dishes.all(mainRestaurantId).length,
  },
  {
    what: 'a stock adjustment',
    method: 'POST',
    path: `/raw-materials/${seedId('materials', 2)}/adjust-stock`,
    body: { quantity: 1, type: 'add' },
    traces: (world) => world.materials.get(mainRestaurantId, seedId('materials', 2)).currentStock,
  },
  {
    what: 'a purchase receipt',
    method: 'POST',
    path: `/purchases/${seedId('purchases', 1)}/receive`,
    body: {
      items: [{ ingredientId: seedId('materials', 3), receivedQuantity: 1, purchasePricePerUnit: 45 }],
    },
    // Receiving the purchase puts its quantity into stock, here 1.
    traces: (world) => world.materials.get(mainRestaurantId, seedId('materials', 3)).currentStock,
  },
];

describe.each(writes)('$what, sent again under the same key', ({ method, path, body, traces }) => {
  let bench: Bench;
  let url: string;
  let authorization: string;
  let before: number;
  let events: string[];

  beforeAll(async () => {
    // One bench for all tests of a write; `beforeEach` brings its data back to the start.
    bench = await openBench();
    // A real connection, so that a reply can really get lost.
    await bench.app.listen({ port: 0, host: '127.0.0.1' });
    url = `http://127.0.0.1:${(bench.app.server.address() as AddressInfo).port}/api${path}`;
  });
  afterAll(() => bench.app.close());

  const control = (name: string, value: object) => bench.nobody.post(`/__sandbox/${name}`, value);
  const signIn = () => {
    const user = bench.world.users.get(mainRestaurantId, seedId('users', 1));
    // Needed after each reset and each jump of the clock, because `send` uses whatever token was
    // set last.
    authorization = `Bearer ${bench.world.sessions.start(user, 900).accessToken}`;
  };
  // Every call without an argument uses the same key, which is what makes it a repeat.
  const send = async (key = 'intent-1') => {
    const headers = {
      'Content-Type': 'application/json',
      Authorization: authorization,
      'Idempotency-Key': key,
    };
    const response = await fetch(url, {
      method,
      headers,
      body: JSON.stringify(body),
    });
    // Status and body in one text, so that comparing two answers compares both.
    return `${response.status} ${await response.text()}`;
  };
  /** How often the write has left its trace. */
  const times = () => traces(bench.world) - before;

  beforeEach(async () => {
    await control('reset', {});
    signIn();
    // Read after the reset, since the seed already has orders, dishes and stock.
    before = traces(bench.world);
    events = [];
    // Only `toRestaurant` is replaced: it notes the event's name instead of sending it.
    bench.world.events = {
      ...bench.world.events,
      toRestaurant: (_id, event) => events.push(event),
    };
  });

  test('counts once when the first reply was lost', async () => {
    // The write is carried out and the connection drops before the reply, so `fetch` rejects
    // although the trace is there.
    await control('faults', { method, path, drop: 'after' });
    await expect(send()).rejects.toThrow();
    expect(times()).toBe(1);
    // A copy, because `events` itself would grow with the repeat and then equal itself.
    const told = [...events];
    expect(await send()).toMatch(/^200 /);
    expect(times()).toBe(1);
    // The repeat is answered without telling the restaurant a second time.
    expect(events).toEqual(told);
  });

  test('happens at the repeat when the first never arrived', async () => {
    // Here the request is lost before the write, so the key must not count as used.
    await control('faults', { method, path, drop: 'before' });
    await expect(send()).rejects.toThrow();
    expect(times()).toBe(0);
    expect(await send()).toMatch(/^200 /);
    expect(times()).toBe(1);
  });

  test('counts once when the repeat comes while the first still runs', async () => {
    await control('faults', { method, path, delayMs: 80 });
    const first = send();
    await new Promise((resolve) => setTimeout(resolve, 30));
    // After 30 of the 80 ms nothing is written yet, so the second request really meets one that is
    // still running.
    expect(times()).toBe(0);
    const second = send();
    // The second waits for the first one's result instead of being refused or running itself.
    expect(await second).toBe(await first);
    expect(times()).toBe(1);
  });

  test('counts once in 50 repeats at the same time', async () => {
    const answers = await Promise.all(Array.from({ length: 50 }, () => send()));
    // All 50 answers are the same text, so no request got an error in place of the result.
    expect(new Set(answers).size).toBe(1);
    expect(times()).toBe(1);
  });

  test('counts once four weeks later', async () => {
    const first = await send();
    await control('clock', { advanceMs: 28 * dayMs });
    // The repeat comes with a new access token; the stored answer must not depend on the old one.
    signIn();
    expect(await send()).toBe(first);
    expect(times()).toBe(1);
  });
});

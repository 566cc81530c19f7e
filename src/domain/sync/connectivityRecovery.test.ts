/*
 * Tests the recovery against a simulated server whose requests stay open until the test answers
 * them. Time moves only through `around`, so a test can stop in the middle of a pass, change the
 * network and look at the phase. Before each test the recovery is installed and its first pass is
 * run to the end.
 */
import { openBench } from '@sandbox/testing/bench';
import { Surroundings } from '@/testing/devices/surroundings';
import { WaiterTablet } from '@/testing/devices/waiterTablet';

let around: Surroundings;
let tablet: WaiterTablet;
let stop: () => void;

const phase = () => tablet.app.sales.getState().recoveryPhase;
/** Each pass begins with the business day. */
const begun = () => around.steps.filter(({ name }) => name === 'GET /business-day/current').length;

/**
 * Moves the clock and rings the timers, but leaves the requests unanswered, so a pass that starts
 * here is still running afterwards.
 */
async function pass(ms: number): Promise<void> {
  around.nowMs += ms;
  around.ring();
  await around.settle();
}

beforeEach(async () => {
  around = new Surroundings(await openBench(), () => 0.3);
  tablet = new WaiterTablet('A', around);
  await tablet.startWork();
  stop = tablet.app.installConnectivityAndRecovery();
  // Uses up the pass that installing schedules; otherwise its request would be counted in the
  // tests.
  await pass(200);
  await around.calm();
});

test('a burst of reasons starts one pass, and the phase ends as the network is then', async () => {
  tablet.setOnline(false);
  expect(phase()).toBe('offline');
  for (const reason of ['network.state', 'appState.current', 'network.state']) {
    tablet.app.device.set(reason, reason === 'network.state' ? {} : 'active');
    // Each reason restarts the delay of 200 ms. With 150 ms between them none runs out, and the
    // pass begins 50 ms after the last wait.
    await pass(150);
  }
  expect([begun(), phase()]).toEqual([0, 'offline']);
  await pass(50);
  expect([begun(), phase()]).toEqual([1, 'syncing']);
  // Joins the running pass, so there is still one request for the day.
  void tablet.app.runOnlineRecovery();
  expect(begun()).toBe(1);
  tablet.setOnline(false);
  await around.calm();
  expect(phase()).toBe('offline');
  stop();
  tablet.app.device.set('appState.current', 'active');
  await pass(1_000);
  expect(begun()).toBe(0);
});

test('a queue that the device can’t read any more keeps no counter sale from being sent', async () => {
  stop();
  tablet.end();
  // JSON that breaks off. It is written between the end and the new start, so that the app finds
  // it when it starts.
  tablet.storage.set('@tavolex/offline_mutations_v2', '{"items":[');
  await tablet.start();
  void tablet.app.sales.getState().addOrder({
    orderType: 'counter',
    items: [],
    paymentMethod: 'cash',
    paymentStatus: 'paid',
    skipStockDeduction: true,
  });
  void tablet.app.runOnlineRecovery();
  expect(await around.until(tablet, 'POST /orders')).toBeDefined();
});

test('a day that can’t be read keeps nothing else from being sent', async () => {
  tablet.app.device.set('appState.current', 'active');
  void tablet.app.sales.getState().addOrder({
    orderType: 'counter',
    items: [],
    paymentMethod: 'cash',
    paymentStatus: 'paid',
    skipStockDeduction: true,
  });
  await pass(200);
  // The day is the first step of a pass; its failure may not end the steps behind it.
  await around.steps[0]?.go('broken');
  expect(await around.until(tablet, 'POST /orders')).toBeDefined();
});

test('what is made in the second of two short gaps is sent, though the recovery after the first still runs', async () => {
  const { world } = around.bench;
  world.orders.replaceAll([]);
  const settle = async (ms: number) => {
    await around.advance(ms);
    await around.calm();
  };
  tablet.setOnline(false);
  tablet.setOnline(true);
  await around.advance(200);
  // The sales have had their turn.
  const slow = await around.until(tablet, 'GET /auth/me');
  tablet.setOnline(false);
  await tablet.app.sales.getState().addOrder({
    orderType: 'counter',
    items: [{ menuItem: 'custom-tea', name: 'Tea', price: 10, quantity: 1, notes: '' }],
    paymentMethod: 'cash',
    paymentStatus: 'paid',
    skipStockDeduction: true,
  });
  // The second return only joins the pass that hangs at `/auth/me`, behind its step for the sales.
  // This sale therefore can't go with that pass.
  tablet.app.syncSalesSoon();
  await around.advance(1_000);
  tablet.setOnline(true);
  await around.advance(1_000);
  await slow.go();
  await settle(0);
  expect(phase()).toBe('online');
  await settle(31_000);
  // Exactly one: the sale is neither lost nor sent twice.
  expect(world.orders.everything()).toHaveLength(1);
});

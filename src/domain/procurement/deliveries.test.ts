/* Each test is a delivery that went wrong when one rule was missing. */
import { seedId } from '@sandbox/core/seeding';
import type { Purchase } from '@sandbox/procurement/types';
import { type Bench, openBench } from '@sandbox/testing/bench';
import type { PurchaseOrder } from '@/domain/procurement/types';
import { isOfflineQueuedError } from '@/server/http/errors';
import { billOf, booksOf, deliveryOf, emptyStoreroom, Storeroom } from '@/testing/devices/storeroom';
import { Surroundings } from '@/testing/devices/surroundings';

const HOUR = 3_600_000;

let bench: Bench;
let samples: Purchase[];
let around: Surroundings;
let a: Storeroom;
let b: Storeroom;
let order: Purchase;
/** What the people at the devices were told, in turn. */
let told: string[];

beforeAll(async () => {
  // `bench` is opened once for all tests, while `samples` is a deep copy that changes to the
  // bench's own purchases don't reach.
  bench = await openBench();
  // 10 kg of tomatoes, nothing received yet.
  samples = structuredClone(
    bench.world.purchases.everything().filter(({ _id }) => _id === seedId('purchases', 1)),
  );
});

beforeEach(async () => {
  // `order` is the server's live record: receipts show in it, and tests edit it to play the
  // office. A test that needs an old screen clones it first.
  order = emptyStoreroom(bench, samples)[0]!;
  around = new Surroundings(bench, () => 0.3);
  told = [];
  [a, b] = [new Storeroom('A', around), new Storeroom('B', around)];
  for (const device of [a, b]) await device.startWork();
});

/**
 * Counts on across the tests, so that each tap has its own key. `keep` takes an equal key for the
 * same save repeated.
 */
let taps = 0;

/** Saves what has arrived, as the order looks on the screen now, or looked then. */
function save(
  device: Storeroom,
  quantity: number,
  bill = '',
  shown: Purchase = order,
  key = `tap-${++taps}`,
) {
  const delivery = deliveryOf(shown, quantity, bill ? billOf(bill, quantity) : null);
  // Not awaited: the promise settles only when a run answers the tap, and the test has yet to let
  // the requests through. A refusal adds its full message to `told`.
  device.app.saveDelivery(delivery, key).then(
    () => told.push('saved'),
    (error) => told.push(isOfflineQueuedError(error) ? 'waits' : error.message),
  );
}

const openKg = () => order.items[0]!.orderedQuantity - order.items[0]!.receivedQuantity;

async function recover(...devices: Storeroom[]): Promise<void> {
  for (const device of devices) {
    device.setOnline(true);
    // Awaiting the run here would block, since its requests move on only through `around`. The
    // devices take turns, so their order in the call decides whose goods come first.
    void device.app.sendDeliveries();
    await around.calm();
  }
}

async function restart(device: Storeroom): Promise<void> {
  device.end();
  await device.start();
  await around.calm();
}

test('goods and bill come into the books, and the app forgets them', async () => {
  save(a, 4, 'FF-1');
  await around.calm();
  expect(told).toEqual(['saved']);
  expect(booksOf(bench)).toEqual({ goods: [4], bills: ['FF-1'] });
  // 10 kg ordered less 4 received leaves 6. Nothing is kept, because `send` dismisses the delivery
  // once the bill is in.
  expect([openKg(), a.kept()]).toEqual([6, []]);
});

test('goods that are on their way aren’t sent once more beside that', async () => {
  save(a, 4);
  const request = await around.until(a, 'POST /purchases');
  // Joins the run whose request is still held, so no second step may turn up beside it.
  void a.app.sendDeliveries();
  await around.settle();
  expect(around.steps).toEqual([request]);
});

test('a change of the stock waits for goods that the server doesn’t have yet, and for no others', async () => {
  bench.world.faults.add({ method: 'POST', path: '/purchases/*/receive', status: 500, times: 1 });
  const stocks = [order.items[0]!.ingredient._id, 'other'].map((id) => `/raw-materials/${id}/adjust-stock`);
  const waiting = async () => {
    const sending = a.app.sendDeliveriesFirst();
    await around.calm();
    const hasToWait = await sending;
    return stocks.map((url) => hasToWait({ url }));
  };
  a.setOnline(false);
  save(a, 4);
  await around.calm();
  a.setOnline(true);
  // The first run uses up the fault: the goods stay out, and only their own ingredient has to
  // wait. The second run brings them in, which leaves nothing to wait for.
  expect(await waiting()).toEqual([true, false]);
  expect(await waiting()).toEqual([false, false]);
});

test('an app that ends between goods and bill still brings the bill', async () => {
  save(a, 4, 'FF-1');
  // By now `goodsInAt` is stored, as `send` notes it before it asks for the bill. The restarted
  // app reads it and skips the goods.
  await around.until(a, 'POST /purchase-entries');
  await restart(a);
  expect(booksOf(bench)).toEqual({ goods: [4], bills: ['FF-1'] });
});

test('goods that two people have saved come in once', async () => {
  // Both devices must start from 0 kg received. When A gets through, the order says 4 against its
  // 0, and the request without goods under A's id is refused. Otherwise 8 kg would be in the
  // books.
  const shown = structuredClone(order);
  a.setOnline(false);
  save(a, 4, 'FF-1', shown);
  await around.calm();
  save(b, 4, 'FF-1', shown);
  await around.calm();
  await recover(a);
  // A's tap was already answered with "waits", so the later refusal is found in the kept delivery
  // and not here.
  expect(told).toEqual(['waits', 'saved']);
  expect(booksOf(bench)).toEqual({ goods: [4], bills: ['FF-1'] });
  expect(a.kept()[0]!.refused).toMatch(/Somebody else .* Nothing was added/);
});

test('a delivery that waits is not replaced by the next one for its order', async () => {
  a.setOnline(false);
  save(a, 4);
  await around.calm();
  save(a, 3);
  await around.calm();
  await recover(a);
  // The second tap has another key while the first delivery is unrefused, so `keep` throws
  // `StillWaiting` and stores nothing of the 3 kg.
  expect(told).toEqual(['waits', expect.stringMatching(/wait/)]);
  expect(booksOf(bench).goods).toEqual([4]);
});

test('what was given back is counted anew once a colleague has saved it', async () => {
  const shown = structuredClone(order);
  a.setOnline(false);
  save(a, 3, '', shown);
  await around.calm();
  save(b, 4, '', shown);
  await around.calm();
  await recover(a);
  const back = a.kept()[0]!;
  const haveMoreCome = () => a.app.haveGoodsCome(order as unknown as PurchaseOrder, back);
  // The refusal stored the order's figures as they were then, so `seen` went from 0 to 4.
  // Comparing 4 with 4 finds nothing new; after B's 3 kg it is 7 against 4.
  expect([back.refused, haveMoreCome()]).toEqual([expect.stringMatching(/Somebody else/), false]);
  // She saves the other 3 kg for him, while his phone is in his pocket.
  save(b, 3);
  await around.calm();
  expect(haveMoreCome()).toBe(true);
});

test('the office takes a line off the order while goods wait: nobody has received anything', async () => {
  const salt = { ...order.items[0]!, receivedQuantity: 2 };
  // The spread copies only the top level, so the salt needs an ingredient object of its own, or
  // the tomatoes would be renamed too.
  salt.ingredient = { _id: 'salt', name: 'Salt', name_en: '', unit: 'kg' };
  order.items.push(salt);
  a.setOnline(false);
  save(a, 4);
  await around.calm();
  // The delivery has seen tomatoes 0 and salt 2. Only ingredients still on the order are compared,
  // so the missing salt doesn't count as a change.
  order.items.pop();
  await recover(a);
  expect(booksOf(bench).goods).toEqual([4]);
});

test('a server that always fails is named, and the delivery can be taken back', async () => {
  bench.world.faults.add({ method: 'POST', path: '/purchases/*/receive', status: 500, times: 0 });
  save(a, 4);
  await around.calm();
  // One fault so far. The two recoveries below make it three, the least that `canTakeBack` asks
  // for.
  expect(a.app.canTakeBack(a.kept()[0]!)).toBe(false);
  for (const _ of [1, 2]) await recover(a);
  expect(a.app.canTakeBack(a.kept()[0]!)).toBe(true);
  void a.app.takeBackDelivery(a.kept()[0]!);
  await around.calm();
  // `seen` is taken from the order as read just now: still 0, since each receipt failed.
  expect(a.kept()[0]).toMatchObject({ refused: expect.stringMatching(/may be in stock/), seen: [0] });
  bench.world.faults.clear();
  await recover(a);
  expect(booksOf(bench).goods).toEqual([]);
});

test('goods that come in while their delivery is taken back are not said to be missing, nor sent again', async () => {
  // Three faults allow taking back, and the fourth receipt succeeds. The bill fails until the
  // faults are cleared.
  bench.world.faults.add({ path: '/purchases/*/receive', status: 500, times: 3 });
  bench.world.faults.add({ path: '/purchase-entries', status: 500, times: 0 });
  save(a, 4, 'FF-1');
  await around.calm();
  for (const _ of [1, 2]) await recover(a);
  void a.app.sendDeliveries();
  // The run is held at its first request, so taking back has to wait for it. That run brings the
  // goods in, and `goodsInAt` then decides what the user is told.
  await around.until(a, 'GET /purchases');
  void a.app.takeBackDelivery(a.kept()[0]!);
  await around.calm();
  expect(a.kept()[0]!.refused).toMatch(/^The goods are in stock/);
  // Only its bill goes out, and the network is what it waits for.
  a.setOnline(false);
  save(a, 4, 'FF-1');
  await around.calm();
  // Saving again set `faults` back to 0, and being offline adds none.
  expect(a.app.canTakeBack(a.kept()[0]!)).toBe(false);
  bench.world.faults.clear();
  await recover(a);
  expect(booksOf(bench)).toEqual({ goods: [4], bills: ['FF-1'] });
});

test('a delivery that could not be taken back is sent again by itself', async () => {
  bench.world.faults.add({ path: '/purchases/*/receive', status: 500, times: 3 });
  save(a, 4);
  await around.calm();
  for (const _ of [1, 2]) await recover(a);
  a.app.takeBackDelivery(a.kept()[0]!).catch(() => told.push('not taken back'));
  const look = await around.until(a, 'GET /purchases');
  // This run passes over the delivery that is being taken back, but still sets the timer for the
  // next run because something waits.
  void a.app.sendDeliveries();
  await around.settle();
  // The failed read rejects `takeBackDelivery`, whose `finally` frees the delivery for sending
  // again.
  await look.go('lost');
  await around.calm();
  expect([told, booksOf(bench).goods]).toEqual([['waits', 'not taken back'], []]);
  await around.advance(1);
  // Matches `AGAIN_AFTER_MS`, the pause before a run repeats by itself.
  around.nowMs += 2 * 60_000;
  around.ring();
  await around.calm();
  expect(booksOf(bench).goods).toEqual([4]);
});

test('after a lost reply the own goods are not taken for a colleague’s', async () => {
  save(a, 4, 'FF-1');
  await (await around.until(a, 'reply to POST /purchases')).go('lost');
  await around.calm();
  save(b, 3);
  await around.calm();
  // Nor when the line fails once more while the server is asked whose they are.
  void a.app.sendDeliveries();
  // This is the request without goods: the order shows 7 kg against the 0 that A had seen. Its
  // loss proves nothing, so the delivery must stay unrefused.
  await (await around.until(a, 'POST /purchases')).go('lost');
  await around.calm();
  await recover(a);
  expect(told).toEqual(['waits', 'saved']);
  expect(booksOf(bench)).toEqual({ goods: [4, 3], bills: ['FF-1'] });
});

test('what was refused is told, kept and not sent again by itself', async () => {
  save(a, 40, 'FF-1');
  await around.calm();
  expect(told).toEqual([expect.stringMatching(/^Only 10 kg of Tomato are still open\. Nothing was added/)]);
  // Now the server would accept the 40 kg, so empty books show that the refused delivery was
  // really not sent.
  order.items[0]!.orderedQuantity = 50;
  await restart(a);
  await recover(a);
  expect(booksOf(bench)).toEqual({ goods: [], bills: [] });
  save(a, 50, 'FF-1');
  await around.calm();
  expect(booksOf(bench)).toEqual({ goods: [50], bills: ['FF-1'] });
  expect(a.kept()).toEqual([]);
});

test('a refusal that can’t be stored is none yet', async () => {
  save(a, 40);
  await (await around.until(a, 'reply to POST /purchases')).go();
  // `send` tries twice to store a refusal. When both fail, the delivery still counts as waiting,
  // and the next run hears the refusal again.
  for (const _ of [1, 2]) await (await around.until(a, 'save')).go('lost');
  await around.calm();
  expect(told).toEqual(['waits']);
  await recover(a);
  expect(a.kept()[0]!.refused).toMatch(/still open/);
  // Nobody waits on the screen any more, so `sendAll` shows the reason as a toast.
  expect(a.app.useToastStore.getState().queue.at(-1)?.subtitle).toMatch(/still open/);
});

test('a bill that was refused is saved anew without its goods', async () => {
  bench.world.faults.add({ path: '/purchase-entries', status: 400, body: { message: 'No' } });
  save(a, 10, 'FF-1');
  await around.calm();
  expect(told).toEqual(['No. The goods are in stock, but their bill is not saved.']);
  // `keep` finds the goods already in and swaps only the bill, under the earlier id. The 10 kg
  // typed again are ignored.
  save(a, 10, 'FF-2');
  await around.calm();
  expect(booksOf(bench)).toEqual({ goods: [10], bills: ['FF-2'] });
  expect(told.at(-1)).toBe('saved');
});

test('nobody sends what another user has saved', async () => {
  save(a, 4, 'FF-1');
  await (await around.until(a, 'reply to POST /purchases')).go();
  await around.until(a, 'save');
  // The goods are in but the bill is not yet sent. `ask` checks the account before each request
  // and stops here.
  await a.signIn(2);
  await around.calm();
  await recover(a);
  const senders = bench.world.log.list({ method: 'POST' }).filter(({ path }) => /purchase/.test(path));
  expect(new Set(senders.map(({ user }) => user))).toEqual(new Set([seedId('users', 1)]));
  // The return of the first user starts a run that sends the bill left behind.
  await a.signIn(1);
  await around.calm();
  expect(booksOf(bench)).toEqual({ goods: [4], bills: ['FF-1'] });
});

test('a right that is missing today refuses nothing', async () => {
  save(a, 4, 'FF-1');
  await (await around.until(a, 'reply to POST /purchases')).go('lost');
  await around.calm();
  // The goods are in, though the device doesn't know it. Taking the 403 for a refusal would tell
  // the user that nothing was added.
  bench.world.faults.add({ path: '/purchases/*', status: 403, body: { message: 'Not you.' } });
  await recover(a);
  expect(a.kept()[0]!.refused).toBeNull();
  await recover(a);
  expect(booksOf(bench)).toEqual({ goods: [4], bills: ['FF-1'] });
});

test('a bill without an answer is not sent again after the server has forgotten it', async () => {
  save(a, 4, 'FF-1');
  await (await around.until(a, 'reply to POST /purchase-entries')).go('lost');
  await around.calm();
  a.end();
  // Beyond the 47 hours of `LONGEST_REPEAT_MS`, so `saveBill` refuses without asking the server,
  // and the bill stays in the books once.
  around.nowMs += 49 * HOUR;
  await restart(a);
  expect(booksOf(bench)).toEqual({ goods: [4], bills: ['FF-1'] });
  expect(a.kept()[0]!.refused).toMatch(/Look for it among the bills/);
});

test('goods of which the server can’t tell any more are neither sent again nor said to be missing', async () => {
  save(a, 4);
  await (await around.until(a, 'reply to POST /purchases')).go('lost');
  await around.calm();
  a.end();
  // The server no longer knows the id and refuses the request without goods, just as it would for
  // a colleague's receipt. The age of the delivery tells `bringGoodsIn` to claim neither.
  around.nowMs += 31 * 24 * HOUR;
  await restart(a);
  expect(booksOf(bench).goods).toEqual([4]);
  // The pattern reaches to the end of the text: no sentence on where the goods are may follow.
  expect(a.kept()[0]!.refused).toMatch(/^Goods of this order have come .* before you save again\.$/);
});

test('a device that can’t store it saves nothing', async () => {
  save(a, 4);
  // `saveDelivery` stores at most twice and sends only after that, so the server hears nothing.
  for (const _ of [1, 2]) await (await around.until(a, 'save')).go('lost');
  await around.calm();
  expect(told).toEqual([expect.stringContaining('fails')]);
  expect(booksOf(bench)).toEqual({ goods: [], bills: [] });
});

test('a server that was away is asked again without anybody’s help', async () => {
  save(a, 4);
  await (await around.until(a, 'GET /purchases')).go('broken');
  await around.calm();
  expect(told).toEqual(['waits']);
  await around.advance(1);
  // Neither `recover` nor a restart helps here: only the timer that the failed run has set brings
  // the goods in.
  around.nowMs += 2 * 60_000;
  around.ring();
  await around.calm();
  expect(booksOf(bench).goods).toEqual([4]);
});

import { fixedRandom, mainRestaurantId, otherRestaurantId } from '@sandbox/core/seeding';
import { localDate } from '@sandbox/core/time';
import { type Bench, emptyBooks, openBench } from '@sandbox/testing/bench';
import type { SaleChoices } from '@/domain/checkout/types';
import { printedDueTime } from '@/domain/printing/printItems';
import { type Fate, Surroundings } from '@/testing/devices/surroundings';
import { Till } from '@/testing/devices/till';

let bench: Bench;
let around: Surroundings;
let till: Till;

beforeAll(async () => {
  bench = await openBench();
});

beforeEach(async () => {
  emptyBooks(bench.world);
  around = new Surroundings(bench, fixedRandom(1));
  till = new Till(around);
  till.keepSession('ours');
  await start();
});

async function start(): Promise<void> {
  await till.start();
  await around.calm();
}

async function restart(): Promise<void> {
  till.end();
  await start();
}

const CHOICES: SaleChoices = {
  paymentMethod: 'cash',
  printBill: true,
  printKot: true,
  sendReceipt: false,
  deliveryMode: 'device_share',
};

const cart = () => till.app.useCartStore.getState();
const holds = () => till.app.useHoldOrderStore.getState();
const type = (name: string) => cart().addItem({ _id: `custom-${name}`, name, price: 10 });
const names = (lines: readonly { menuItem: { name?: string } }[]) => lines.map((line) => line.menuItem.name);
const inCart = () => names(cart().items);
const held = () => holds().holdOrders.map(({ items }) => names(items));
const waiting = () => till.app.useOfflineStore.getState().offlineOrders.map(({ status }) => status);
const books = () =>
  bench.world.orders.everything().map(({ items }) => items.map((line) => line.snapshotName).join());
const papers = () => [around.tickets.length, around.bills.length];
const dialogs = () => till.dialogs();

function sell(...dishes: string[]) {
  for (const dish of dishes) type(dish);
  return till.app.startSale(CHOICES)!;
}

/** Lets everything else go well until the till comes to this step. */
async function meanwhile(step: string, how: Fate): Promise<void> {
  await (await around.until(till, step)).go(how);
  await around.settle();
}

async function rest(): Promise<void> {
  await around.calm();
  for (let second = 0; second < 12; second++) {
    await around.advance(1_000);
    await around.calm();
  }
}

async function recover(): Promise<void> {
  void till.app.runOnlineRecovery();
  await rest();
}

const refuse = (body: object, times = 1) =>
  bench.world.faults.add({ method: 'POST', path: '/orders', status: 422, body, times });

test('a sale with its discount is in the books, on paper and in words', async () => {
  type('Tea');
  type('Toast');
  cart().setOrderDiscountAmount(500);
  cart().setCustomer({ name: 'Walk-in', phone: '+91 98765 43210' });
  cart().setOrderNotes('Peanut allergy');
  cart().setTable({ name: '4' });
  till.app.startSale(CHOICES);
  expect(till.app.startSale(CHOICES)).toBeNull();
  await rest();
  const [order, ...others] = bench.world.orders.everything();
  expect(others).toEqual([]);
  expect(order).toMatchObject({
    totalAmount: 0,
    discountAmount: 20,
    customerName: 'Walk-in',
    customerPhone: '9876543210',
    customerNotes: 'Table 4\nPeanut allergy',
  });
  expect(around.tickets).toMatchObject([{ customerNotes: 'Table 4\nPeanut allergy', items: [{}, {}] }]);
  expect(around.tickets[0]).not.toHaveProperty('customerName');
  expect(around.bills).toMatchObject([{ billNumber: order?.billNumber, discountAmount: 20, totalAmount: 0 }]);
  expect(till.told).toContain(`Invoice ${order?.billNumber}: Printed on bill`);
  expect([waiting(), till.app.useOfflineStore.getState().unfinished]).toEqual([[], []]);
  expect([...till.storage.keys()].filter((key) => /offline_orders|unfinished/.test(key))).toEqual([]);
});

test('the kitchen has the ticket before the bill has its number', async () => {
  bench.world.options.billNumberAfterReads = 3;
  const ticketsAtReads: number[] = [];
  around.onServed = ({ method, url }) => {
    if (/get/i.test(String(method)) && /^\/orders\/\w{24}$/.test(String(url))) {
      ticketsAtReads.push(around.tickets.length);
    }
  };
  sell('Tea');
  await rest();
  bench.world.options.billNumberAfterReads = 0;
  expect([ticketsAtReads.at(-1), papers()]).toEqual([1, [1, 1]]);
});

test('of a sale without a line the server hears later that its ticket is on paper', async () => {
  till.setOnline(false);
  sell('Tea');
  await rest();
  await restart();
  await around.advance(31 * 60_000);
  till.setOnline(true);
  await recover();
  const [order] = bench.world.orders.everything();
  expect(order?.offBoard).toEqual({ [order!.items[0]!._id]: 'oncePaid' });
});

test('behind a router that swallows requests the first guest waits 8 seconds, the next one doesn’t', async () => {
  // The till's own steps go on, and no request arrives.
  around.onStep = (step) => void (/^(GET|POST|PUT) /.test(step.name) || step.go());
  sell('Tea');
  await around.advance(7_900);
  expect(papers()).toEqual([0, 0]);
  await around.advance(200);
  expect(papers()).toEqual([1, 0]);
  await around.advance(2_000);
  sell('Coffee');
  await around.advance(600);
  expect(papers()).toEqual([2, 0]);
  await around.advance(15_000);
  expect([papers(), waiting()]).toEqual([
    [2, 2],
    ['pending', 'pending'],
  ]);
  await recover();
  expect([books(), waiting(), papers()]).toEqual([['Tea', 'Coffee'], [], [2, 2]]);
});

test('the ticket of a pre-order says for when it is, and what is to be known of it', async () => {
  const scheduledAt = new Date(around.nowMs + 26 * 3_600_000).toISOString();
  cart().setOrderType('pre-order');
  cart().setScheduledAt(scheduledAt);
  cart().setPreOrderFulfillmentDetails({ fulfillmentNotes: 'Peanut allergy' });
  cart().setPreOrderSetupComplete(true);
  sell('Cake');
  await rest();
  const dueAt = printedDueTime(scheduledAt);
  expect(around.tickets).toMatchObject([{ tableName: 'Pre-order', dueAt, customerNotes: 'Peanut allergy' }]);
});

test.each([
  { gstEnabled: true, gstMode: 'exclusive' },
  { gstEnabled: true, gstMode: 'inclusive' },
  { gstEnabled: false, gstMode: 'no_tax' },
] as const)('books, paper and sheet agree to the paisa with tax as in %j', async (tax) => {
  const { restaurants } = bench.world;
  const restaurant = restaurants.get(mainRestaurantId, mainRestaurantId);
  const before = restaurant.settings;
  restaurants.patch(restaurant, { settings: { ...before, ...tax } });
  till.keepSession('ours');
  await restart();

  cart().addItem({ _id: 'custom-a', name: 'Tea', price: 33.33 }, 3);
  till.app.holdCart();
  cart().addItem({ _id: 'custom-b', name: 'Toast', price: 20.05 });
  till.app.mergeHoldIntoCart(holds().holdOrders[0]!.id);
  cart().setOrderDiscountAmount(7.77);
  const { sale } = till.app.startSale(CHOICES)!;
  await rest();
  restaurants.patch(restaurant, { settings: before });

  const { subtotal, discountAmount, taxAmount, grandTotal: totalAmount } = sale.billing;
  const amounts = { subtotal, discountAmount, taxAmount, totalAmount };
  expect(discountAmount).toBe(7.77);
  expect(taxAmount > 0).toBe(tax.gstEnabled);
  expect(bench.world.orders.everything()).toMatchObject([amounts]);
  expect(around.bills).toMatchObject([amounts]);
});

test.each<[string, [step: string, how: Fate][], number]>([
  ['before the device has stored the sale', [['save', 'lost']], 0],
  ['before the server has heard of it', [['save', 'well']], 0],
  ['when the server has booked it', [['POST /orders', 'well']], 1],
  ['between the ticket and the bill', [['print KOT', 'well']], 1],
])('an app that ends %s sells nothing twice and loses nothing', async (_when, steps, booked) => {
  type('Tea');
  await around.calm();
  till.app.startSale(CHOICES);
  for (const [step, how] of steps) await meanwhile(step, how);
  expect(books()).toHaveLength(booked);
  await restart();
  // What the device had not stored is back in the cart, and the server has never heard of it.
  expect([...inCart(), ...(waiting().length > 0 || booked ? ['sold'] : [])]).toHaveLength(1);
  if (inCart().length > 0) sell();
  else till.answer('Print');
  await recover();
  expect([books(), inCart(), waiting()]).toEqual([['Tea'], [], []]);
});

test('a write that failed goes with the next one: no held order gets lost', async () => {
  type('Tea');
  await around.calm();
  till.app.holdCart();
  await meanwhile('save', 'lost');
  type('Toast');
  await around.calm();
  await restart();
  expect([inCart(), held()]).toEqual([['Toast'], [['Tea']]]);
});

test('a held order that was stored incomplete keeps nothing else from being stored', async () => {
  till.end();
  const cake = { menuItem: { _id: 'cake', name: 'Cake' }, quantity: 2, notes: 7 };
  const odd = { id: 'odd', status: 'active', items: [null, { quantity: 1 }, cake] };
  till.keepSettings({
    'tavolex-hold-orders-v1': { holdOrders: [{ id: 'old', status: 'active' }, null, odd] },
  });
  await start();
  type('Tea');
  till.app.holdCart();
  await around.calm();
  await restart();
  expect(held()).toEqual([['Tea'], [], ['Cake']]);
  expect(holds().restoreHoldOrder('odd')?.items).toMatchObject([{ quantity: 2, notes: '' }]);
});

test('staff hear of a sale that neither the server nor the device has', async () => {
  till.setOnline(false);
  around.onStep = (step) => void (step.name.startsWith('save') && step.go('lost'));
  sell('Tea');
  await rest();
  expect(dialogs()).toHaveLength(1);
});

test('no recovery touches a sale whose checkout waits for the server', async () => {
  sell('Tea');
  const request = await around.until(till, 'POST /orders');
  void till.app.runOnlineRecovery();
  await around.settle();
  for (const step of around.steps.filter((one) => one !== request)) await step.go();
  await around.settle();
  expect(around.steps.filter(({ name }) => name === 'POST /orders')).toEqual([request]);
  refuse({ message: 'Tea is not available', code: 'ITEM_UNAVAILABLE' });
  await request.go();
  await recover();
  expect([books(), inCart(), waiting(), papers()]).toEqual([[], ['Tea'], [], [0, 0]]);
  expect(dialogs()).toEqual([['Order failed', '• Tea — out of stock']]);
});

test.each<[string, Fate, string[], number]>([
  ['has the sale', 'well', [], 1],
  ['can’t be asked', 'lost', ['pending'], 1],
])('after a lost reply a refusal means nothing when the server %s', async (_what, how, left, booked) => {
  const { answered } = sell('Tea');
  await meanwhile('POST /orders', 'well');
  await meanwhile('reply to POST /orders', 'lost');
  refuse({ message: 'Order closed' });
  await around.advance(1_500);
  await meanwhile('GET /orders/client', how);
  await around.calm();
  expect(await answered).toBeNull();
  expect([books(), inCart(), waiting()]).toEqual([Array(booked).fill('Tea'), [], left]);
  await recover();
  expect([books(), waiting(), papers()]).toEqual([['Tea'], [], [1, 1]]);
});

test('a sale stays with its restaurant, whoever signs in between two attempts', async () => {
  sell('Tea');
  await meanwhile('POST /orders', 'broken');
  await till.signIn('theirs');
  await rest();
  expect([books(), inCart(), waiting()]).toEqual([[], [], ['pending']]);
  await till.signIn('ours');
  await recover();
  expect([books(), waiting()]).toEqual([['Tea'], []]);
  expect(bench.world.orders.all(otherRestaurantId)).toEqual([]);
});

test('a refused sale leaves the next guest’s order alone', async () => {
  type('Tea');
  till.app.holdCart();
  cart().applyHoldSnapshot(holds().restoreHoldOrder(holds().holdOrders[0]!.id)!);
  const { id } = holds().holdOrders[0]!;
  cart().setOrderNotes('Peanut allergy');
  cart().setOrderDiscountAmount(5);
  const { answered } = sell('Toast');
  // It is being sold.
  expect(holds().restoreHoldOrder(id)).toBeNull();
  type('Cake');
  refuse({ message: 'Order closed' });
  await rest();
  expect(await answered).toEqual({ stockError: null });
  expect([inCart(), held(), books()]).toEqual([['Cake'], [['Tea', 'Toast']], []]);
  const lacking = 'Add again when you resume it:\n“Peanut allergy”\n−₹5';
  expect(dialogs()).toEqual([['Order failed', `Order closed\n\nSaved to held orders. ${lacking}`]]);
});

test('a held order whose sale is refused stays held until it is sold, and nobody is asked to print it', async () => {
  type('Tea');
  till.app.holdCart();
  cart().applyHoldSnapshot(holds().restoreHoldOrder(holds().holdOrders[0]!.id)!);
  refuse({ message: 'Order closed' });
  sell();
  await rest();
  await restart();
  expect([inCart(), held(), dialogs().map(([title]) => title)]).toEqual([['Tea'], [['Tea']], []]);
  sell();
  await rest();
  expect([books(), held()]).toEqual([['Tea'], []]);
});

test('another restaurant finds an empty till, also after a start', async () => {
  type('Tea');
  till.app.holdCart();
  type('Toast');
  await around.calm();
  await till.signIn('theirs');
  expect([inCart(), held()]).toEqual([[], []]);
  // Before the device has stored that.
  for (const step of around.steps.filter(({ name }) => name.startsWith('save'))) around.drop(step);
  await restart();
  expect([inCart(), held()]).toEqual([[], []]);
});

test('staff are asked about the papers of an ended app, not about those that are printing', async () => {
  sell('Tea');
  await meanwhile('print KOT', 'well');
  await till.signIn('ours');
  await rest();
  expect([papers(), dialogs()]).toEqual([[1, 1], []]);

  sell('Toast');
  await meanwhile('reply to print KOT', 'well');
  await meanwhile('save', 'well');
  await restart();
  expect(dialogs()).toEqual([
    [
      'Order saved',
      '₹10.5 was saved when the app closed. Tap Print if its bill or kitchen ticket did not come out.',
    ],
  ]);
  till.answer('Print');
  await rest();
  // The ticket is known to be out.
  expect([papers(), books()]).toEqual([
    [2, 2],
    ['Tea', 'Toast'],
  ]);
});

test.each([
  ['again, if they signed out without an answer', {}, 2],
  ['nothing, if the sale was to have none', { printBill: false, printKot: false }, 0],
])('about the papers of an ended app staff are asked %s', async (_when, papersWanted, times) => {
  type('Tea');
  till.app.startSale({ ...CHOICES, ...papersWanted });
  await around.until(till, 'POST /orders');
  await restart();
  void till.app.useAuthStore.getState().logoutLocal();
  await around.settle();
  // An open question closes with the session, as if it was cancelled.
  till.answer('Skip');
  await till.signIn('ours');
  await around.calm();
  expect(dialogs()).toHaveLength(times);
});

test('nobody is told that a refused sale is on its way', async () => {
  till.setOnline(false);
  sell('Tea');
  const paper = await around.until(till, 'print KOT');
  till.setOnline(true);
  refuse({ message: 'Validation failed' });
  void till.app.runOnlineRecovery();
  for (const step of around.steps.filter((one) => one !== paper)) await step.go();
  await (await around.until(till, 'GET /orders/client')).go();
  await around.settle();
  for (
    let step = around.steps.find((one) => one !== paper);
    step;
    step = around.steps.find((one) => one !== paper)
  ) {
    await step.go();
    await around.settle();
  }
  expect(waiting()).toEqual(['failed']);
  await rest();
  expect(papers()).toEqual([1, 1]);
  expect(till.told.join()).not.toContain('syncing');
});

test('money for a sale that was refused while staff took it is not said to be on its way', async () => {
  till.setOnline(false);
  type('Tea');
  const { sale } = till.app.startSale({ ...CHOICES, paymentMethod: 'pay_later' })!;
  await rest();
  refuse({ message: 'Validation failed' });
  till.setOnline(true);
  await recover();
  till.told.length = 0;
  const collected = { from: 'Tea', amount: sale.billing.grandTotal };
  void till.app.payWaitingSale(sale.id, { paymentMethod: 'cash', collected });
  await rest();
  const refusal = ['Order not accepted by the server', expect.stringContaining('Validation failed')];
  expect([till.told, dialogs()]).toEqual([[], [refusal, refusal]]);
});

test.each([
  ['the same evening', 1],
  ['the next day', 24],
])('a guest who pays a waiting sale on %s is in the takings of that day, once', async (_, hoursLater) => {
  till.setOnline(false);
  type('Tea');
  const { sale } = till.app.startSale({ ...CHOICES, paymentMethod: 'pay_later' })!;
  await rest();
  const paidAtMs = around.nowMs + hoursLater * 3_600_000;
  around.nowMs = paidAtMs;
  const pay = (paymentMethod: 'upi' | 'cash') =>
    void till.app.payWaitingSale(sale.id, { paymentMethod, collected: { from: 'Tea', amount: 10 } });
  pay('upi');
  await around.calm();
  await restart();
  // Another screen still offers to collect it.
  pay('cash');
  await around.calm();

  around.nowMs += 30 * 3_600_000;
  till.setOnline(true);
  void till.app.runOnlineRecovery();
  // The server has the sale, but the till doesn't hear of it.
  await meanwhile('reply to POST /orders', 'lost');
  while (waiting().length > 0) await rest();
  await rest();
  const orders = bench.world.orders.everything();
  expect(orders.map(({ paymentMethod, payment }) => [paymentMethod, localDate(payment?.at ?? 0)])).toEqual([
    ['upi', localDate(paidAtMs)],
  ]);
  expect(waiting()).toEqual([]);
});

test('after somebody has set a tablet’s wrong clock right, sales count on the day on which they are made', async () => {
  const today = around.nowMs;
  around.nowMs += 48 * 3_600_000;
  bench.world.setClock(today);
  await restart();
  await till.signIn('ours');
  await around.calm();
  around.nowMs = today;
  bench.world.setClock(today);
  sell('Tea');
  await rest();
  const [order] = bench.world.orders.everything();
  const day = localDate(today);
  expect([localDate(order!.createdAt), localDate(order!.payment!.at)]).toEqual([day, day]);
  expect(around.bills[0]?.dateTime).toMatch(/^5\/3\/2026/);
});

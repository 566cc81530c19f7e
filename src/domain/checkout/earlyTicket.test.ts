import { fixedRandom } from '@sandbox/core/seeding';
import { type Bench, emptyBooks, openBench } from '@sandbox/testing/bench';
import type { SaleChoices } from '@/domain/checkout/types';
import { Surroundings } from '@/testing/devices/surroundings';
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
  await till.start();
  await around.calm();
});

const CHOICES: SaleChoices = {
  paymentMethod: 'cash',
  printBill: false,
  printKot: true,
  sendReceipt: false,
  deliveryMode: 'device_share',
};

const cart = () => till.app.useCartStore.getState();
const type = (name: string) => cart().addItem({ _id: `custom-${name}`, name, price: 10 });
const drop = (name: string) => cart().removeItem(`custom-${name}`);

async function rest(): Promise<void> {
  await around.calm();
  for (let second = 0; second < 12; second++) {
    await around.advance(1_000);
    await around.calm();
  }
}

async function printEarly(): Promise<void> {
  void till.app.printDraftKot(cart().items, cart().selectedTable, () => undefined);
  await rest();
}

async function pay(): Promise<string> {
  till.app.startSale(CHOICES);
  await rest();
  return lastTicket();
}

function lastTicket(): string {
  const { notice, tableName, customerNotes, items } = around.tickets.at(-1)!;
  const dishes = items.map((one) => `${one.quantity} ${one.name}`);
  return [tableName, notice, customerNotes, ...dishes].filter(Boolean).join(' | ');
}

test.each<[string, () => void, string]>([
  [
    'another dish is added, then the only one taken off',
    () => {
      type('Paneer');
      drop('Dosa');
    },
    'Counter | REPLACES THE EARLIER TICKET | 1 Paneer',
  ],
  [
    'the only dish is taken off, then another one added',
    () => {
      drop('Dosa');
      type('Paneer');
    },
    'Counter | REPLACES THE EARLIER TICKET | 1 Paneer',
  ],
  [
    'all is cleared, and the next guest wants the same',
    () => {
      cart().clearLineItems();
      type('Dosa');
    },
    'Counter | REPLACES THE EARLIER TICKET | 1 Dosa',
  ],
  [
    'a pre-order is begun in its place, and given up',
    () => {
      cart().setOrderType('pre-order');
      cart().clearLineItems();
      cart().setOrderType('counter');
      type('Dosa');
    },
    'Counter | REPLACES THE EARLIER TICKET | 1 Dosa',
  ],
  [
    'it becomes a parcel',
    () => cart().setOrderType('takeaway'),
    'Parcel | REPLACES THE EARLIER TICKET | 1 Dosa',
  ],
  [
    'the guest sits down',
    () => cart().setTable({ name: '4' }),
    'Counter | REPLACES THE EARLIER TICKET | Table 4 | 1 Dosa',
  ],
  ['a coffee is added', () => type('Coffee'), 'Counter | 1 Coffee'],
  ['nothing changes', () => undefined, 'Counter | PRINTED AGAIN | 1 Dosa'],
])('the kitchen has its ticket before the guest pays, and %s', async (_how, change, ticket) => {
  type('Dosa');
  await printEarly();
  change();
  expect(await pay()).toBe(ticket);
  expect(new Set(around.tickets.map(({ tokenNumber }) => tokenNumber)).size).toBe(1);
});

test.each<[string, () => void, string]>([
  ['a coffee is added', () => type('Coffee'), 'Counter | Table 4\nNo nuts | 1 Coffee'],
  ['its note gets lost', () => cart().setOrderNotes(''), 'Counter | PRINTED AGAIN | Table 4 | 1 Dosa'],
])('the early ticket has named table and note, and %s', async (_how, change, ticket) => {
  cart().setTable({ name: '4' });
  cart().setOrderNotes('No nuts');
  type('Dosa');
  await printEarly();
  change();
  expect(await pay()).toBe(ticket);
});

test('the held order that is resumed after all was cleared replaces the ticket, too', async () => {
  type('Tea');
  till.app.holdCart();
  type('Dosa');
  await printEarly();
  cart().clearLineItems();
  const { holdOrders, restoreHoldOrder } = till.app.useHoldOrderStore.getState();
  cart().applyHoldSnapshot(restoreHoldOrder(holdOrders[0]!.id)!);
  expect(await pay()).toBe('Counter | REPLACES THE EARLIER TICKET | 1 Tea');
  type('Dosa');
  expect(await pay()).toBe('Counter | 1 Dosa');
});

test('a held order that is resumed in place of another one leaves that one’s ticket alone', async () => {
  for (const name of ['Tea', 'Dosa']) {
    type(name);
    till.app.holdCart();
  }
  const [dosa, tea] = till.app.useHoldOrderStore.getState().holdOrders;
  const resume = ({ id }: { id: string }) =>
    cart().applyHoldSnapshot(till.app.useHoldOrderStore.getState().restoreHoldOrder(id)!);
  resume(dosa!);
  await printEarly();
  resume(tea!);
  expect(await pay()).toBe('Counter | 1 Tea');
});

test('all is cleared while the ticket is still being printed: the next one replaces it all the same', async () => {
  type('Dosa');
  void till.app.printDraftKot(cart().items, cart().selectedTable, () => undefined);
  const printing = await around.until(till, 'print KOT');
  around.drop(printing);
  cart().clearLineItems();
  type('Paneer');
  till.app.startSale(CHOICES);
  await around.calm();
  around.steps.push(printing);
  await rest();
  expect(lastTicket()).toBe('Counter | REPLACES THE EARLIER TICKET | 1 Paneer');
});

test('a replacement that the printer takes at the second try only is still one', async () => {
  type('Dosa');
  await printEarly();
  cart().setOrderType('takeaway');
  till.answer('Retry');
  till.app.startSale(CHOICES);
  await (await around.until(till, 'print KOT')).go('lost');
  await rest();
  expect(lastTicket()).toBe('Parcel | REPLACES THE EARLIER TICKET | 1 Dosa');
});

test('the next morning’s first ticket replaces nothing', async () => {
  type('Dosa');
  await printEarly();
  cart().clearLineItems();
  await around.advance(13 * 3_600_000);
  type('Dosa');
  expect(await pay()).toBe('Counter | 1 Dosa');
});

test('after a split bill the next guest’s ticket doesn’t replace the one that has the first bill’s dishes', async () => {
  type('Dosa');
  type('Tea');
  await printEarly();
  till.app.splitCart(new Set([till.app.dineInLineKey(cart().items[0]!)]));
  cart().clearLineItems();
  type('Coffee');
  expect(await pay()).toBe('Counter | 1 Coffee');
});

test.each(['before it was held', 'after it was resumed'])(
  'a held order keeps the ticket that was printed %s, when its dishes are dropped for another guest',
  async (when) => {
    const holds = till.app.useHoldOrderStore.getState;
    const resume = () => cart().applyHoldSnapshot(holds().restoreHoldOrder(holds().holdOrders[0]!.id)!);
    type('Dosa');
    if (when === 'before it was held') await printEarly();
    till.app.holdCart();
    resume();
    if (when === 'after it was resumed') await printEarly();
    drop('Dosa');
    type('Paneer');
    expect(await pay()).toBe('Counter | 1 Paneer');
    resume();
    expect(await pay()).toBe('Counter | PRINTED AGAIN | 1 Dosa');
  },
);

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
});

test('what a guest adds whose early ticket has named his table comes alone', async () => {
  cart().setTable({ name: '4' });
  type('Dosa');
  await printEarly();
  type('Coffee');
  expect(await pay()).toBe('Counter | Table 4 | 1 Coffee');
});

test('a held order keeps its ticket when its dishes are dropped for another guest', async () => {
  type('Dosa');
  await printEarly();
  till.app.holdCart();
  const holds = till.app.useHoldOrderStore.getState;
  const resume = () => cart().applyHoldSnapshot(holds().restoreHoldOrder(holds().holdOrders[0]!.id)!);
  resume();
  drop('Dosa');
  type('Paneer');
  expect(await pay()).toBe('Counter | 1 Paneer');
  resume();
  expect(await pay()).toBe('Counter | PRINTED AGAIN | 1 Dosa');
});

import assert from 'node:assert/strict';
import { seedId } from '@sandbox/core/seeding';
import type { Order } from '@sandbox/orders/types';
import { type App, eventually, inSheet, journey, type Sandbox } from '../harness';
import { signInElsewhere } from '../harness/people';

/**
 * When the guest pays. "ahead": with the order. "first": before it is cooked. "last": when it is fetched, or at the table.
 * "never": the order is cancelled.
 */
type Paid = 'ahead' | 'first' | 'last' | 'never';
type By = 'guest' | 'staff';
type Way = readonly [ordered: string, by: By, order: object, paid: readonly Paid[]];

const scheduledAt = new Date(Date.now() + 5 * 60_000).toISOString();
const forLater = { orderType: 'pre-order', scheduledAt, preOrderFulfillmentType: 'pickup' };

/** All that can be ordered, and when it can be paid. */
const ways: readonly Way[] = [
  ['Takeaway', 'guest', { via: 'store', orderType: 'takeaway' }, ['ahead', 'first', 'last', 'never']],
  ['Delivery', 'guest', { via: 'store', orderType: 'delivery' }, ['ahead', 'last']],
  ['Counter code', 'guest', { via: 'counter', orderType: 'counter' }, ['ahead', 'last']],
  ['By name', 'guest', { via: 'store', orderType: 'dine-in' }, ['ahead', 'last']],
  ['For later', 'guest', { via: 'store', ...forLater }, ['ahead', 'last']],
  ['Table 1', 'guest', { via: 'table', tableNumber: '1' }, ['ahead']],
  ['Table 2', 'guest', { via: 'table', tableNumber: '2' }, ['last']],
  ['Table 3', 'staff', { orderType: 'dine-in', tableId: seedId('tables', 3) }, ['last']],
  ['Till', 'staff', { orderType: 'counter' }, ['ahead', 'last', 'never']],
  ['By phone', 'staff', forLater, ['ahead', 'first', 'never']],
];

const printsForGuests = {
  'tavolex-online-orders-prefs-v1': '{"state":{"autoPrintKot":true},"version":0}',
};

interface Placed {
  by: By;
  paid: Paid;
  /** The guest's name, by which staff find the order. */
  name: string;
  order: Order;
}

async function placeAll(sandbox: Sandbox): Promise<Placed[]> {
  const waiter = await signInElsewhere(sandbox, 'waiter');
  const items = [{ menuItem: seedId('dishes', 5), quantity: 1 }];
  const place = async (by: By, way: object, customerName: string, isPaid: boolean): Promise<Order> => {
    const order = { ...way, customerName, items };
    if (by === 'guest') return sandbox.control<Order>('POST', 'guest/order', { ...order, paid: isPaid });
    const payment = isPaid ? { paymentStatus: 'paid', paymentMethod: 'cash' } : {};
    return (await waiter<{ data: Order }>('POST', '/orders', { ...order, ...payment })).data;
  };
  const placed: Placed[] = [];
  for (const [ordered, by, way, times] of ways) {
    for (const paid of times) {
      const name = `${ordered} ${paid}`;
      placed.push({ by, paid, name, order: await place(by, way, name, paid === 'ahead') });
    }
  }
  return placed;
}

async function openFromMenu(till: App, screen: 'Online Orders' | 'Pre-orders'): Promise<void> {
  await till.tap('Billing');
  await till.tap('Menu');
  await till.tap(screen);
}

const openOrders = (till: App) => till.page.getByRole('button', { name: 'Orders', exact: true }).click();

/** Presses a button of the only card that is left in the list. */
async function pressOnCard(till: App, { name }: Placed, button: string): Promise<void> {
  const search = till.page.getByPlaceholder(/^Search order/).last();
  await search.fill(name);
  const buttons = till.page.getByRole('button', { name: button, exact: true });
  await eventually(async () => assert.equal(await buttons.filter({ visible: true }).count(), 1));
  await till.rest();
  await buttons.filter({ visible: true }).click();
}

async function callOff(till: App, placed: Placed, button: string): Promise<void> {
  await pressOnCard(till, placed, button);
  await inSheet(till, button).click();
}

async function collect(till: App, placed: Placed): Promise<void> {
  await pressOnCard(till, placed, 'Collect payment');
  await inSheet(till, 'Confirm payment').click();
  await till.see('Payment collected');
}

async function collectAtTable(till: App, { order }: Placed): Promise<void> {
  await till.page.getByRole('button', { name: /^Outlet, / }).click();
  await inSheet(till, 'Dine-In').click();
  await inSheet(till, `T${order.table!.tableNumber}`).click();
  await inSheet(till, 'Generate bill').click();
  await till.see(/^Collect ₹/);
  await till.rest();
  await till.page.getByText(/^Collect ₹/).click();
  await till.see('Collection complete');
}

async function cook(board: App, { order }: Placed): Promise<void> {
  const card = board.page.getByRole('article', { name: `Order #${order.orderNumber}`, exact: true });
  for (const step of ['Accept', 'Ready']) {
    const button = card.getByRole('button', { name: step, exact: true });
    await button.waitFor();
    await board.rest();
    await button.click();
  }
  await card.waitFor({ state: 'detached' });
}

journey(
  'whatever is ordered, however it is paid: cooked, in the takings once, and in no list for ever',
  async ({ sandbox, openApp }) => {
    await sandbox.control('PUT', 'data/orders', []);
    const placed = await placeAll(sandbox);
    const those = (paid: Paid, by?: By) =>
      placed.filter((one) => one.paid === paid && (!by || one.by === by));
    const sold = placed.filter(({ paid }) => paid !== 'never');
    const [till, board] = await Promise.all([
      openApp({ as: 'cashier', size: 'tablet', printers: { kitchen: 9101 }, storage: printsForGuests }),
      openApp({ as: 'cook', size: 'tablet' }),
    ]);

    await openFromMenu(till, 'Online Orders');
    await till.see(/^Accept all \d+ new$/);
    await till.rest();
    await till.page.getByText(/^Accept all \d+ new$/).click();
    await till.see('All pending orders accepted');
    for (const one of those('never', 'guest')) await callOff(till, one, 'Reject');
    await till.tap('Go back');
    await openOrders(till);
    for (const one of those('never', 'staff')) await callOff(till, one, 'Cancel order');
    await eventually(async () => {
      const papers = (await sandbox.receipts(9101)).filter(({ text }) => text.includes('CANCELLED'));
      assert.equal(papers.length, those('never').length);
    }, 30_000);
    for (const one of those('first')) await collect(till, one);

    await board.tap('KDS');
    for (const one of sold) await cook(board, one);
    assert.equal(await board.page.getByRole('article').count(), 0);

    for (const one of those('last')) if (!one.order.table) await collect(till, one);
    await till.tap('Billing');
    for (const one of those('last')) if (one.order.table) await collectAtTable(till, one);
    await openFromMenu(till, 'Pre-orders');
    for (const { order } of sold) {
      if (order.orderType !== 'pre-order') continue;
      await till.rest();
      await till.page.getByText('Complete pre-order', { exact: true }).first().click();
      await inSheet(till, 'Complete pre-order').click();
      await till.see('Pre-order completed');
    }

    await till.see('No pre-orders yet');
    await till.tap('Go back');
    await openOrders(till);
    await till.page.getByPlaceholder(/^Search order/).fill('');
    await till.see(/^0 Orders in view/);
    const books = await sandbox.orders();
    const stateOf = ({ order }: Placed) => {
      const { status, paymentStatus } = books.find(({ _id }) => _id === order._id)!;
      return status === 'cancelled' ? 'never' : paymentStatus;
    };
    assert.deepEqual(
      placed.map((one) => [one.name, stateOf(one)]),
      placed.map((one) => [one.name, one.paid === 'never' ? 'never' : 'paid']),
    );
    const owner = await signInElsewhere(sandbox, 'owner');
    type Report = { data: { summary: { totalRevenue: number; orderCount: number } } };
    const { data } = await owner<Report>('GET', '/reports/dashboard?scope=today');
    const revenue = sold.reduce((sum, { order }) => sum + order.totalAmount, 0);
    assert.deepEqual(
      [data.summary.orderCount, Math.round(data.summary.totalRevenue)],
      [sold.length, Math.round(revenue)],
    );
  },
  { limitMs: 600_000 },
);

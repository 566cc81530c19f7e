import assert from 'node:assert/strict';
import type { Order } from '@sandbox/orders/types';
import {
  type App,
  addDish,
  addToTable,
  eventually,
  inSheet,
  journey,
  reviewOrder,
  type Sandbox,
  sendToKitchen,
  takeTable,
} from '../harness';

const HOURS_MS = 3_600_000;

/** What was sold on this day: dishes, amount and way of paying. */
const DAY = [
  ['Malai Kulfi', 75, 'upi'],
  ['Paneer Tikka (Half)', 140, 'cash'],
  ['Filter Coffee', 37.28, 'cash'],
  ['Malai Kulfi', 78.75, 'cash'],
];

const booked = async (sandbox: Sandbox) =>
  (await sandbox.orders())
    .filter(({ clientOrderId }) => clientOrderId)
    .sort((a, b) => a.createdAt.localeCompare(b.createdAt));

/** Leaves out the ticket that the sample restaurant has waiting for a guest at another table. */
async function kitchenTickets(sandbox: Sandbox) {
  return (await sandbox.receipts(9101)).filter(({ text }) => /^(Counter|Table T1) /m.test(text));
}

async function passHours(sandbox: Sandbox, hours: number, ...apps: App[]): Promise<void> {
  const now = Date.now() + hours * HOURS_MS;
  await sandbox.control('POST', 'clock', { now: new Date(now).toISOString() });
  for (const app of apps) await app.page.context().clock.setSystemTime(now);
}

async function serveAt(app: App, place: 'Counter' | 'Dine-In'): Promise<void> {
  await app.page.getByRole('button', { name: /^Outlet, / }).click();
  await inSheet(app, place).click();
}

/** A party orders, eats and pays. */
async function serveTable(app: App, dish: string, size: string | undefined, pay: string[]): Promise<void> {
  await takeTable(app, 'T1');
  await addDish(app, dish, size);
  await sendToKitchen(app);
  await inSheet(app, 'T1').click();
  await inSheet(app, 'Generate bill').click();
  await app.rest();
  for (const button of pay) await app.tap(button);
  await app.see('Collection complete');
}

type Outage = 'off' | 'broken' | 'silent';

const dayWithout = (state: Outage): Parameters<typeof journey> => [
  `after a day without internet (${state}) all is as if the line had never been away`,
  async ({ sandbox, openApp }) => {
    await sandbox.control('PUT', 'data/orders', []);
    // A clock that is set only later would start the page's own time anew.
    const nowMs = Date.now();
    const [app, cook] = await Promise.all([
      openApp({ as: 'cashier', size: 'tablet', printers: { billing: 9100, kitchen: 9101 }, nowMs }),
      openApp({ as: 'cook', size: 'tablet', nowMs }),
    ]);
    await cook.tap('KDS');

    await serveAt(app, 'Dine-In');
    await app.see('T1');
    await app.internet(state);
    await serveTable(app, 'Malai Kulfi', undefined, ['UPI', 'Collect ₹75']);
    await serveAt(app, 'Dine-In');
    await serveTable(app, 'Paneer Tikka', 'Half · ₹140', ['Cash', 'Collect ₹140']);
    await serveAt(app, 'Counter');
    await app.type('Search items or SKU…', 'coffee');
    await app.seeNo('QUICK PICKS');
    await addDish(app, 'Filter Coffee');
    await reviewOrder(app);
    await app.tap('Pay later');
    await app.tap('Create bill · ₹37.28');
    await eventually(async () => assert.equal((await sandbox.receipts(9100)).length, 3), 15_000);
    await app.page.waitForTimeout(1000);
    await app.restart();
    // The guest pays for the coffee, of which the server knows nothing yet.
    await app.tap('Orders');
    await app.see(/^You’re offline/);
    await app.tap('Collect payment');
    await app.tap('Confirm payment');
    await app.see(/^0 Orders in view/);
    await app.page.getByText(/^Completed/).click();
    await app.see('PAID');
    await app.tap('Print bill');
    await eventually(async () => assert.equal((await sandbox.receipts(9100)).length, 4));
    await app.tap('Billing');

    await passHours(sandbox, 3, app, cook);
    // The kitchen's board has asked for its orders again and again all the time.
    await cook.background(false);
    await cook.settle();

    // Without internet the next cashier can't sign in. It comes back for a moment, which is enough.
    const logOut = async () => {
      await app.page.getByRole('button', { name: 'Menu', exact: true }).click();
      await app.tap('Log out');
    };
    await logOut();
    await app.see('No internet: nobody can sign in here until it is back.');
    await app.tap('Cancel');
    await app.internet('on');
    await logOut();
    await app.signIn('waiter');

    // The device believes that it has internet, but every request gets lost.
    await app.internet('silent');
    await app.restart();
    await addDish(app, 'Malai Kulfi');
    await reviewOrder(app);
    await app.tap('Collect ₹78.75');
    await eventually(async () => assert.equal((await kitchenTickets(sandbox)).length, 4), 12_000);
    assert.equal((await booked(sandbox)).length < DAY.length, true);
    await eventually(async () => assert.equal((await sandbox.receipts(9100)).length, 5), 15_000);
    await app.page.waitForTimeout(1000);

    await app.internet('on');
    await app.restart();
    await eventually(async () => {
      const orders = await booked(sandbox);
      const lines = orders.map((order) => [
        order.items[0]?.snapshotName,
        order.totalAmount,
        order.paymentMethod,
      ]);
      assert.deepEqual(lines, DAY);
    }, 60_000);
    const bills = (await sandbox.receipts(9100)).map(({ text }) => [
      Number(/TOTAL +Rs\.([\d.]+)/.exec(text)?.[1]),
      /NOT PAID YET|\bPAID\b/.exec(text)?.[0],
    ]);
    assert.deepEqual(bills, [
      [75, undefined],
      [140, undefined],
      [37.28, 'NOT PAID YET'],
      [37.28, 'PAID'],
      [78.75, undefined],
    ]);
    assert.equal((await kitchenTickets(sandbox)).length, 4);
    // Only the last sale is not cooked yet.
    await cook.see(/Timer/);
    await eventually(async () => assert.equal(await cook.page.getByRole('article').count(), 1));
    await eventually(async () => {
      assert.equal((await cook.device.calls('speech.speak')).length, 1);
    });
  },
  { limitMs: 180_000 },
];

for (const state of ['off', 'broken', 'silent'] as const) journey(...dayWithout(state));

journey(
  'a device that starts anew without internet shows what it last knew',
  async ({ sandbox, openApp }) => {
    await sandbox.control('PUT', 'data/orders', []);
    const nowMs = Date.parse(`${new Date().toISOString().slice(0, 10)}T20:00:00+05:30`);
    await sandbox.control('POST', 'clock', { now: new Date(nowMs).toISOString() });
    const preOrder = await sandbox.control<Order>('POST', 'guest/order', {
      via: 'store',
      orderType: 'pre-order',
      customerName: 'Asha Kulkarni',
      customerPhone: '9876543210',
      scheduledAt: nowMs + HOURS_MS,
      items: [{ name: 'Filter Coffee', quantity: 2 }],
    });
    await sandbox.control('PATCH', `data/orders/${preOrder._id}`, { status: 'confirmed' });
    const [app, cook] = await Promise.all([
      openApp({ as: 'cashier', size: 'tablet', printers: { billing: 9100, kitchen: 9101 }, nowMs }),
      openApp({ as: 'cook', size: 'tablet', nowMs }),
    ]);
    await cook.tap('KDS');
    await serveAt(app, 'Dine-In');
    await takeTable(app, 'T1');
    await addDish(app, 'Malai Kulfi');
    await sendToKitchen(app);
    await cook.see('Malai Kulfi');
    // Android takes the memory of apps in the background.
    for (const one of [app, cook]) {
      await one.background(true);
      await one.page.waitForTimeout(1_000);
      await one.internet('silent');
      await one.restart();
    }

    await cook.tap('KDS');
    await cook.see('Malai Kulfi');
    await cook.see(/^No connection\. As of Today, 8:0\d pm/);

    await serveAt(app, 'Dine-In');
    await app.see(/^No connection\. As of Today, 8:0\d pm/);
    await addToTable(app, 'T1');
    await addDish(app, 'Filter Coffee');
    await sendToKitchen(app);
    await inSheet(app, 'T1').click();
    await inSheet(app, 'Generate bill').click();
    await app.rest();
    await app.tap('UPI');
    await app.tap('Collect ₹110.5');
    await app.see('Collection complete');
    await eventually(async () => {
      const [bill] = await sandbox.receipts(9100);
      assert.match(bill?.text ?? '', /Malai Kulfi +1 +75.00\nFilter Coffee +1 +35.50\n-+\nTOTAL +Rs.110.50/);
    }, 15_000);

    // What was paid here stays paid, though the kept lists are older. From now on requests fail at once.
    await app.internet('broken');
    await app.restart();
    await app.tap('Orders');
    await app.see(/^No connection\. As of Today, 8:0\d pm/);
    await app.see(/^1 Order · ₹75 /);
    await app.tap('Settings');
    await app.tap('Pending sync');
    await app.see(/^Payment of ₹110.5 at table 1/);
    await app.tap('Go back');
    await app.tap('Billing');
    await app.tap('Menu');
    await app.tap('Pre-orders');
    await app.see('PLACED PRE-ORDERS');
    await app.see(/^No connection\. As of Today, 8:0\d pm/);
    await app.rest();
    await app.tap('Collect payment');
    await app.tap('Cash');
    await app.tap('Confirm payment');
    await app.tap('Complete pre-order');
    await app.page.getByRole('dialog').getByText('Complete pre-order', { exact: true }).click();
    await app.see('No pre-orders yet');

    for (const one of [app, cook]) await one.internet('on');
    await eventually(async () => {
      const [atTable] = await booked(sandbox);
      const orders = (await sandbox.orders()).filter(
        ({ restaurantId }) => restaurantId === atTable?.restaurantId,
      );
      const facts = orders.map((order) => [
        order.items.map(({ snapshotName }) => snapshotName).join(),
        order.totalAmount,
        order.paymentMethod,
        order.status,
      ]);
      assert.deepEqual(facts, [
        ['Filter Coffee', 74.55, 'cash', 'completed'],
        ['Malai Kulfi,Filter Coffee', 110.5, 'upi', 'completed'],
      ]);
    }, 60_000);
    await app.seeNo(/^No connection/);
    await cook.seeNo(/^No connection/);
    assert.equal((await kitchenTickets(sandbox)).length, 2);
  },
  { limitMs: 180_000 },
);

journey('guests who paid just before the app crashed aren’t asked again', async ({ sandbox, openApp }) => {
  await sandbox.control('PUT', 'data/orders', []);
  const app = await openApp({ as: 'cashier', size: 'tablet', printers: { billing: 9100, kitchen: 9101 } });
  await serveAt(app, 'Dine-In');
  await takeTable(app, 'T1');
  await addDish(app, 'Malai Kulfi');
  await sendToKitchen(app);
  await app.see('5 tables · 4 avail · 0 pend · 1 busy');
  // The device stores the table as occupied.
  await app.background(true);
  await app.page.waitForTimeout(1_000);
  await app.background(false);
  await inSheet(app, 'T1').click();
  await inSheet(app, 'Generate bill').click();
  await app.rest();
  await app.tap('UPI');
  await app.tap('Collect ₹75');
  await app.see('Collection complete');
  await app.page.waitForTimeout(6_000);

  await app.internet('broken');
  await app.restart();
  await serveAt(app, 'Dine-In');
  await app.see(/^No connection/);
  await app.see('5 tables · 5 avail · 0 pend · 0 busy');
});

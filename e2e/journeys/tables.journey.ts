import assert from 'node:assert/strict';
import { mainRestaurantId } from '@sandbox/core/seeding';
import type { Order } from '@sandbox/orders/types';
import { type App, eventually, inSheet, journey, type Stage } from '../harness';
import { payElsewhere } from '../harness/people';

async function openTables({ openApp }: Stage, size: 'phone' | 'tablet' = 'tablet'): Promise<App> {
  const app = await openApp({ as: size === 'tablet' ? 'cashier' : 'waiter', size });
  await app.tap('Outlet, Counter');
  await app.tap('Dine-In');
  await app.see('Select table');
  return app;
}

/** The tile of a table, with all that is written on it. */
const tile = (app: App, name: string) =>
  app.page.locator('[aria-pressed]').filter({ has: app.page.getByText(name, { exact: true }) });

const tileSays = async (app: App, name: string, words: RegExp) =>
  eventually(async () => assert.match(await tile(app, name).innerText(), words));

/** A guest orders with a phone of his own. */
const guestOrders = ({ sandbox }: Stage, tableNumber: string, customerName: string, dish: string) =>
  sandbox.control<Order>('POST', 'guest/order', {
    via: 'table',
    tableNumber,
    customerName,
    items: [{ name: dish, quantity: 2 }],
  });

const orderInBooks = async ({ sandbox }: Stage, id: string): Promise<Order> => {
  const orders = await sandbox.orders();
  return orders.find(({ _id }) => _id === id)!;
};

/** From the order that was opened back to all tables. */
async function backToTables(app: App): Promise<void> {
  await eventually(async () => {
    await app.page.keyboard.press('Escape');
    await app.page
      .locator('[aria-label^="Tables"], [aria-label="Choose table"]')
      .first()
      .click({ timeout: 2000 });
  });
  await app.see('Select table');
}

async function accept(app: App): Promise<void> {
  await app.rest();
  await app.tap('Accept order');
  await app.see('Order accepted');
}

async function reject(app: App): Promise<void> {
  await app.rest();
  await app.tap('Reject order');
  await app.tap('Kitchen is busy — can’t take this order now');
  await app.see('Order rejected');
}

journey('what happens at a table shows on the other device, and looking changes nothing', async (stage) => {
  await stage.sandbox.control('PUT', 'data/orders', []);
  const [till, waiter] = await Promise.all([openTables(stage), openTables(stage, 'phone')]);
  const both = [till, waiter];
  const showsOnBoth = (name: string, words: RegExp) =>
    Promise.all(both.map((app) => tileSays(app, name, words)));

  const { _id } = await guestOrders(stage, '2', 'Meera', 'Masala Dosa');
  await showsOnBoth('T2', /Pending.*Meera/s);
  await tile(waiter, 'T2').click();
  await waiter.see('T2 · Pending');
  await waiter.page.keyboard.press('Escape');
  await waiter.seeNo('T2 · Pending');
  assert.equal((await orderInBooks(stage, _id)).status, 'pending');

  await tile(till, 'T2').click();
  await accept(till);
  await tileSays(waiter, 'T2', /Occupied/);
  await backToTables(till);
  assert.equal((await orderInBooks(stage, _id)).status, 'confirmed');

  await guestOrders(stage, '2', 'Meera', 'Filter Coffee');
  await showsOnBoth('T2', /Pending/);
  await tile(waiter, 'T2').click();
  await waiter.see('A guest wants to add dishes');
  await reject(waiter);
  await showsOnBoth('T2', /Occupied/);
  const { items } = await orderInBooks(stage, _id);
  assert.deepEqual(
    items.map(({ snapshotName }) => snapshotName),
    ['Masala Dosa'],
  );

  await payElsewhere(stage.sandbox, _id);
  await showsOnBoth('T2', /Available/);

  const refused = await guestOrders(stage, '3', 'Arjun', 'Masala Dosa');
  await showsOnBoth('T3', /Pending/);
  // The waiter has this order open while the till refuses it. His sheet must close: its buttons would act on the next
  // guests' order.
  await tile(waiter, 'T3').click();
  await waiter.see('T3 · Pending');
  await tile(till, 'T3').click();
  await reject(till);
  await waiter.seeNo('T3 · Pending');
  await showsOnBoth('T3', /Available/);
  assert.equal((await orderInBooks(stage, refused._id)).status, 'cancelled');

  await guestOrders(stage, '5', 'Ravi', 'Masala Dosa');
  await tileSays(waiter, 'T5', /Pending/);
  await tile(waiter, 'T5').click();
  await accept(waiter);
  await backToTables(waiter);
  await tileSays(till, 'T5', /Occupied/);
  await tile(till, 'T5').click();
  await till.page.getByRole('button', { name: 'Free table' }).click();
  await till.page.getByText('Free this table?').waitFor();
  await till.page.getByText('Free table', { exact: true }).last().click();
  await showsOnBoth('T5', /Available/);

  await tile(till, 'T1').click();
  await till.see('Confirm — T1 · 2 seats · Main Hall');
  await guestOrders(stage, '1', 'Zoya', 'Masala Dosa');
  await till.see('Select a table to continue');
  await tile(till, 'T4').click();
  await till.tap('Confirm — T4 · 6 seats · Main Hall');
  await till.seeNo('Select table');
  await till.see('T4');
});

journey('each guest of a shared table keeps an order of his own', async (stage) => {
  await stage.sandbox.control('PUT', 'data/orders', []);
  const settings = { qrOrderMode: 'SHARED_SEATING' };
  await stage.sandbox.control('PATCH', `data/restaurants/${mainRestaurantId}`, { settings });
  const [till, waiter] = await Promise.all([openTables(stage), openTables(stage, 'phone')]);

  const [meera, arjun] = [
    await guestOrders(stage, '2', 'Meera', 'Masala Dosa'),
    await guestOrders(stage, '2', 'Arjun', 'Filter Coffee'),
  ];
  await tileSays(till, 'T2', /Pending.*Arjun.*Meera/s);
  await tileSays(waiter, 'T2', /Pending.*Arjun.*Meera/s);

  await tile(waiter, 'T2').click();
  await waiter.see('2 active orders');
  await waiter.page.getByRole('button', { name: /^Arjun #/ }).click();
  await waiter.see(/T2 · Pending/);
  await waiter.see(/Open order · .*Arjun/);
  await accept(waiter);
  assert.equal((await orderInBooks(stage, arjun._id)).status, 'confirmed');
  assert.equal((await orderInBooks(stage, meera._id)).status, 'pending');

  await tile(till, 'T2').click();
  await till.page.getByRole('button', { name: /^Meera #/ }).click();
  await till.see(/Open order · .*Meera/);
  await reject(till);
  await tileSays(till, 'T2', /Occupied.*Arjun/s);
  assert.equal((await orderInBooks(stage, meera._id)).status, 'cancelled');

  await payElsewhere(stage.sandbox, arjun._id);
  await tileSays(till, 'T2', /Available/);
});

journey('a table whose food was packed on a dead line still gets its bill', async (stage) => {
  const { sandbox, openApp } = stage;
  await sandbox.control('PUT', 'data/orders', []);
  const { _id } = await guestOrders(stage, '2', 'Meera', 'Masala Dosa');
  const cooking = { status: 'preparing', fulfillmentStage: 'cooking', sendToKitchen: true };
  await sandbox.control('PATCH', `data/orders/${_id}`, cooking);
  const app = await openApp({ as: 'cashier', size: 'tablet', printers: { billing: 9100 } });
  await app.tap('Outlet, Counter');
  await app.tap('Dine-In');
  await tileSays(app, 'T2', /Occupied/);
  await app.page.keyboard.press('Escape');
  await app.tap('Menu');
  await app.tap('Online Orders');
  await app.see('Meera');
  await app.internet('silent');
  await app.rest();
  await app.find('Packed').last().click();
  await app.see(/Changes will sync/);

  await app.tap('Go back');
  await app.tap('Billing');
  await app.tap('Outlet, Dine-In');
  await inSheet(app, 'Dine-In').click();
  await app.see('Select table');
  await tile(app, 'T2').click();
  await inSheet(app, 'Generate bill').click();
  await app.rest();
  await app.tap('Cash');
  await app.tap('Collect ₹240');
  await app.see('Collection complete');
  await app.internet('on');
  await eventually(async () => {
    const order = await orderInBooks(stage, _id);
    assert.deepEqual([order.status, order.paymentMethod], ['completed', 'cash']);
  }, 60_000);
});

journey('a guest’s order that can’t be accepted is called neither accepted nor ended', async (stage) => {
  await stage.sandbox.control('PUT', 'data/orders', []);
  const app = await openTables(stage);
  await guestOrders(stage, '2', 'Meera', 'Masala Dosa');
  await tileSays(app, 'T2', /Pending/);
  await stage.sandbox.fault({ path: '/orders/*/status', status: 500, delayMs: 1_500 });
  await tile(app, 'T2').click();
  await accept(app);
  await app.see('Running order');
  await app.see('Could not accept');
  for (const word of ['Order accepted', 'Order has ended']) {
    assert.equal(await app.page.getByText(word).isVisible(), false, word);
  }
  await app.tap('OK');
  await app.page.waitForTimeout(500);
  assert.equal(await app.page.getByText('Order has ended').isVisible(), false);
  await app.tap('Outlet, Dine-In');
  await inSheet(app, 'Dine-In').click();
  await tileSays(app, 'T2', /Pending/);
});

journey('a guest orders, adds a dish and pays while a gateway hides the server’s answers', async (stage) => {
  const { sandbox } = stage;
  await sandbox.control('PUT', 'data/orders', []);
  const app = await openTables(stage);
  const body = '<html><h1>502 Bad Gateway</h1></html>';
  const hideAnswers = () => sandbox.fault({ path: '/*', times: 0, status: 502, body, afterWork: true });
  const seeNoFailure = () => app.seeNo(/could not|failed|not recorded|has ended/i);
  const { _id } = await guestOrders(stage, '2', 'Meera', 'Masala Dosa');
  await tileSays(app, 'T2', /Pending/);
  await hideAnswers();
  await tile(app, 'T2').click();
  await accept(app);
  await app.see('Running order');
  await seeNoFailure();

  await sandbox.control('DELETE', 'faults');
  const items = [{ name: 'Masala Chai', quantity: 1 }];
  await sandbox.control('POST', 'guest/add-on', { orderId: _id, items });
  await backToTables(app);
  await tileSays(app, 'T2', /Pending/);
  await hideAnswers();
  await tile(app, 'T2').click();
  await accept(app);
  await inSheet(app, 'Generate bill').click();
  await app.rest();
  await app.tap('Cash');
  await app.tap('Collect ₹270');
  await app.see(/Saved locally/);
  await seeNoFailure();
  await sandbox.control('DELETE', 'faults');
  await eventually(async () => {
    const { paymentStatus, totalAmount } = await orderInBooks(stage, _id);
    assert.deepEqual([paymentStatus, totalAmount], ['paid', 270]);
  }, 60_000);
  await seeNoFailure();
});

journey('a double tap on a table opens what staff can do there, and does none of it', async (stage) => {
  const app = await openTables(stage);
  // After the first tap, "Print KOT" lies under the finger.
  await tile(app, 'T10').dblclick({ position: { x: 100, y: 165 } });
  await app.see('Repeat voice');
  await app.page.waitForTimeout(1_000);
  assert.match(await app.page.getByRole('dialog').innerText(), /^T10 · Occupied/);
});

journey('what guests may do by QR code is said as it is, also without network', async (stage) => {
  const app = await stage.openApp({ as: 'owner' });
  await app.tap('Outlet, Counter');
  await app.tap('Dine-In');
  await app.tap('QR order settings');
  const isOn = (label: string) =>
    app.page.getByRole('switch', { name: label }).getAttribute('aria-checked', { timeout: 1000 });
  const settings = async () => {
    const [restaurant] = await stage.sandbox.control<
      { settings: Record<string, unknown>; store: { settings: Record<string, unknown> } }[]
    >('GET', `data/restaurants?restaurantId=${mainRestaurantId}`);
    return { ...restaurant!.store.settings, ...restaurant!.settings };
  };

  await app.tap('Shared seating');
  await eventually(async () => assert.equal((await settings()).qrOrderMode, 'SHARED_SEATING'));

  await app.offline(true);
  await app.tap('Auto-accept QR orders');
  await app.see('Could not save');
  await app.tap('OK');
  assert.equal(await isOn('Auto-accept QR orders'), 'false');
  await app.tap('Dine-in by name only');
  await eventually(async () => assert.equal(await isOn('Dine-in by name only'), 'true'));

  await app.offline(false);
  await eventually(async () => assert.equal((await settings()).allowDineInWithoutTable, true), 30_000);
  assert.notEqual((await settings()).autoAcceptTableQrOrders, true);
});

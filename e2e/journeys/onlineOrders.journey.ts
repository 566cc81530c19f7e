import assert from 'node:assert/strict';
import type { Order } from '@sandbox/orders/types';
import { eventually, journey } from '../harness';
import type { App } from '../harness/app';
import { payElsewhere, signInElsewhere } from '../harness/people';
import type { Sandbox } from '../harness/sandbox';

const printers = { kitchen: 9101 } as const;
const storage = { 'tavolex-online-orders-prefs-v1': '{"state":{"autoPrintKot":true},"version":0}' };

const order = (sandbox: Sandbox, customerName: string) =>
  sandbox.control<Order>('POST', 'guest/order', {
    via: 'store',
    orderType: 'delivery',
    customerName,
    customerPhone: '9800000001',
    deliveryAddress: '4 Lake Road',
    items: [{ name: 'Masala Dosa', quantity: 2 }],
  });

const ordersNow = async (sandbox: Sandbox) =>
  new Map((await sandbox.orders()).map((one) => [one._id, one.status]));

async function openOnlineOrders(app: App): Promise<void> {
  await app.tap('Menu');
  await app.tap('Online Orders');
}

journey('an online order goes from new to delivered, one step for each tap', async ({ sandbox, openApp }) => {
  await sandbox.control('PUT', 'data/orders', []);
  const app = await openApp({ as: 'cashier', printers, storage });
  await openOnlineOrders(app);
  await app.see('No online orders');

  const { _id } = await order(sandbox, 'Meera');
  await app.see('Online Orders (1)');
  await app.see('Meera');
  await app.rest();
  // After the first tap, the button of the next step lies at the same place: the second tap must not press it.
  await app.find('Accept').dblclick();
  await app.see('Start Cooking');
  assert.equal((await ordersNow(sandbox)).get(_id), 'confirmed');

  await app.rest();
  await app.tap('Start Cooking');
  await eventually(async () => assert.equal((await ordersNow(sandbox)).get(_id), 'preparing'));
  await app.see('COOKING');
  await app.rest();
  await app.find('Packed').last().click();
  await app.see('PACKED');
  await eventually(async () => assert.equal((await ordersNow(sandbox)).get(_id), 'completed'));
  assert.equal((await sandbox.requests({ method: 'POST', path: '/online-orders/*/*' })).length, 3);

  const tickets = async () =>
    (await sandbox.receipts(9101)).filter(({ text }) => /Delivery/.test(text) && /Masala Dosa/.test(text));
  // The ticket was printed by itself, once. The button prints another one.
  assert.equal((await tickets()).length, 1);
  await app.tap('Print KOT');
  await eventually(async () => assert.equal((await tickets()).length, 2));

  await app.tap('Meera');
  await app.see('Masala Dosa');
  await app.tap('Done');
});

journey(
  'many orders are rejected after one question, without a network none',
  async ({ sandbox, openApp }) => {
    await sandbox.control('PUT', 'data/orders', []);
    const placed: string[] = [];
    for (const name of ['Asha', 'Bela', 'Chitra']) placed.push((await order(sandbox, name))._id);
    const app = await openApp({ as: 'cashier', size: 'tablet', printers, storage });
    await openOnlineOrders(app);
    await app.see('Online Orders (3)');
    await app.tap('Select orders');
    const boxes = app.page.getByRole('checkbox');
    for (const place of [0, 1]) await boxes.nth(place).click();
    await app.see('2 selected');
    // The bar has just come up where a box may have been, so it takes no taps for a moment.
    await app.rest();
    const reject = () => app.page.getByText('2 selected').locator('xpath=..').getByText('Reject').click();

    await app.offline(true);
    await reject();
    await app.see('Reject 2 orders?');
    await app.page.getByRole('dialog').getByText('Reject', { exact: true }).click();
    await app.see('Bulk update failed');
    await app.tap('OK');
    await app.see('2 selected');

    await app.offline(false);
    await reject();
    await app.page.getByRole('dialog').getByText('Reject', { exact: true }).click();
    await app.see('Online Orders (1)');
    const statuses = await ordersNow(sandbox);
    assert.deepEqual(placed.map((id) => statuses.get(id)).sort(), ['cancelled', 'cancelled', 'pending']);
  },
);

journey('what another tablet has accepted meanwhile is not rejected', async ({ sandbox, openApp }) => {
  await sandbox.control('PUT', 'data/orders', []);
  const app = await openApp({ as: 'cashier', printers, storage });
  await openOnlineOrders(app);
  const { _id } = await order(sandbox, 'Meera');
  await app.see('Online Orders (1)');
  await app.rest();
  await app.tap('Reject');
  await app.see('Reject order?');
  const accept = await signInElsewhere(sandbox, 'subadmin');
  await accept('POST', `/online-orders/${_id}/accept`, {});
  await app.page.getByRole('dialog').getByText('Reject', { exact: true }).click();
  await app.see('Somebody has changed this order meanwhile. Please look at it again.');
  await app.tap('OK');
  assert.equal((await ordersNow(sandbox)).get(_id), 'confirmed');
  await app.see('Start Cooking');
});

journey('money taken offline for an order that another till was paid for is told', async (stage) => {
  const { sandbox } = stage;
  await sandbox.control('PUT', 'data/orders', []);
  const app = await stage.openApp({ as: 'cashier', printers, storage });
  await openOnlineOrders(app);
  const { _id } = await order(sandbox, 'Meera');
  await app.see('Online Orders (1)');
  await app.rest();
  await app.tap('Accept');
  await app.tap('Collect payment');
  await app.offline(true);
  await app.page.getByRole('dialog').getByText('UPI', { exact: true }).click();
  await app.tap('Confirm payment');
  await app.see('Changes will sync');
  // After a restart no list tells any more whose payment it was.
  await app.restart();
  await payElsewhere(sandbox, _id);
  await app.offline(false);
  await app.see(/#A001 · Meera: ₹282 was collected here \(UPI\), but the order is booked with ₹282 \(Cash\)/);
});

journey('a delivery costs the same for its guest, its cook, its payment and the reports', async (stage) => {
  const { sandbox } = stage;
  await sandbox.control('PUT', 'data/orders', []);
  const app = await stage.openApp({ as: 'cashier', printers: { billing: 9100, kitchen: 9101 }, storage });
  await openOnlineOrders(app);
  const { _id, totalAmount } = await order(sandbox, 'Meera');
  assert.equal(totalAmount, 282);
  await app.see('Meera');
  await app.rest();
  await app.tap('Accept');
  await app.tap('Print Bill');
  await eventually(async () => {
    const [bill] = await sandbox.receipts(9100);
    assert.match(bill!.text, /Subtotal +240.00\n.*6.00\n.*6.00\nDelivery +30.00\n=+\nTOTAL +Rs.282.00/);
  });
  await app.tap('Collect payment');
  await app.see(/Meera · ₹282$/);
  await app.tap('Confirm payment');
  await eventually(async () => {
    const sold = (await sandbox.orders()).find((one) => one._id === _id);
    assert.equal(sold?.payment?.amount, 282);
  });
  const owner = await signInElsewhere(sandbox, 'owner');
  const { data: report } = await owner<{ data: { summary: object } }>(
    'GET',
    '/reports/dashboard?scope=today',
  );
  assert.deepEqual(report.summary, { totalRevenue: 282, orderCount: 1, averageOrderValue: 282 });
  const { data: online } = await owner<{ data: { today: object } }>('GET', '/online-orders/summary');
  assert.deepEqual(online.today, { orders: 1, revenue: 282, averageTicket: 282 });
});

journey('a takeaway that is packed and never fetched can be ended without money', async (stage) => {
  const { sandbox } = stage;
  await sandbox.control('PUT', 'data/orders', []);
  const app = await stage.openApp({ as: 'cashier', printers, storage });
  const items = [{ name: 'Masala Dosa', quantity: 2 }];
  const takeaway = { via: 'store', orderType: 'takeaway', customerName: 'Nisha', items };
  const { _id } = await sandbox.control<Order>('POST', 'guest/order', takeaway);
  const other = await signInElsewhere(sandbox, 'waiter');
  for (const step of ['start-cooking', 'packed']) await other('POST', `/online-orders/${_id}/${step}`, {});
  await app.tap('Orders');
  await app.tap('Cancel order');
  await app.see(/Nisha\s+The food is ready already/);
  await app.page.getByRole('dialog').getByText('Cancel order', { exact: true }).click();
  await eventually(async () => assert.equal((await ordersNow(sandbox)).get(_id), 'cancelled'));
  await app.tap('Completed 1');
  await app.see('CANCELLED');
  await app.seeNo('Collect payment');
});

journey('settings that could not be loaded are not offered', async ({ sandbox, openApp }) => {
  const dashboard = { path: '/online-ordering/dashboard', times: 0 };
  await sandbox.fault({ ...dashboard, status: 500 });
  const app = await openApp({ as: 'owner', printers, storage });
  await openOnlineOrders(app);
  await app.page.getByText('QR order settings').click();
  await app.see('Could not load this');
  await app.seeNo('Dine-in by name only');
  await sandbox.control('DELETE', 'faults');
  await app.tap('Retry');
  await app.page.getByRole('switch', { name: 'Dine-in by name only' }).click();
  await eventually(async () => {
    const [saved] = await sandbox.requests({ method: 'PATCH', path: '/online-ordering/settings' });
    assert.deepEqual(saved?.body, { allowDineInWithoutTable: true });
  });
});

journey('the owner reads why the server refuses the online store', async ({ sandbox, openApp }) => {
  const message = 'Online ordering is not part of your plan.';
  const body = { success: false, code: 'FORBIDDEN', message };
  await sandbox.fault({ path: '/online-ordering/dashboard', times: 0, status: 403, body });
  const app = await openApp({ as: 'owner' });
  await app.tap('Settings');
  await app.tap('Global QR & settings');
  await app.see(message);
});

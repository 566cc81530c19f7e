import assert from 'node:assert/strict';
import type { Order } from '@sandbox/orders/types';
import { type App, addDish, eventually, journey, type Sandbox } from '../harness';

const HALF_AN_HOUR_MS = 30 * 60_000;

async function ashasOrder(sandbox: Sandbox): Promise<Order> {
  const orders = await sandbox.orders();
  const [order, ...others] = orders.filter(({ customerName }) => customerName === 'Asha Kulkarni');
  assert.ok(order);
  assert.deepEqual(others, []);
  return order;
}

async function openList(app: App): Promise<void> {
  await app.tap('Menu');
  await app.tap('Pre-orders');
  await app.see('PLACED PRE-ORDERS');
}

async function setUpForTomorrow(app: App): Promise<void> {
  // The second tap must not press "Continue" in the next step, where nothing is typed yet.
  await app.find('Continue').dblclick();
  await app.see('Who is this order for?');
  await app.type('Mobile number *', '+91 98765 43210');
  await app.type('Customer name *', 'Asha Kulkarni');
  // After a tap that came too early, the button takes no taps for half a second.
  await app.page.waitForTimeout(500);
  await app.tap('Continue');
  await app.tap('Set date & time');
  for (const part of ['Tomorrow', '08', '00', 'PM', 'Done']) await app.tap(part);
  await app.find('Save & add items').dblclick();
}

journey(
  'a pre-order is taken today, and paid and handed over on its day',
  async ({ sandbox, openApp }) => {
    const app = await openApp({ as: 'cashier' });
    await app.tap('Outlet, Counter');
    await app.tap('Pre-order');
    await setUpForTomorrow(app);
    await app.restart();
    await app.tap('Quick add Malai Kulfi');
    await app.tap('Review order and bill');
    await app.tap('Edit pre-order details');
    await app.see('What type of pre-order?');
    await app.tap('Back');
    await app.see(/Pickup · \w+, \d+ \w+, 8:00 pm/);
    await app.page
      .getByText(/₹78\.75$/)
      .last()
      .click();
    await app.see('Pre-order placed');
    await app.tap('Done');
    const { _id, scheduledAt } = await ashasOrder(sandbox);

    // It is the next evening: another business day has begun, and the device was switched off meanwhile.
    const advanceMs = Date.parse(scheduledAt!) - Date.now() - HALF_AN_HOUR_MS;
    await sandbox.passTime(advanceMs);
    await app.page.context().clock.install({ time: Date.now() + advanceMs });
    await app.restart();
    await openList(app);
    await app.see('Today');
    const tapOnCard = (button: string) =>
      app.page
        .getByText('Asha Kulkarni')
        .locator(`xpath=ancestor::*[.//*[text()="${button}"]][1]`)
        .getByText(button, { exact: true })
        .click();
    const pay = async () => {
      await tapOnCard('Collect payment');
      await app.tap('UPI');
      await app.tap('Confirm payment');
    };
    await sandbox.fault({ method: 'PUT', path: `/orders/${_id}/mark-paid`, status: 500 });
    await pay();
    await app.tap('OK');
    await app.offline(true);
    await pay();
    await app.see('Payment will sync when you are back online.');
    await app.restart();
    await app.offline(false);
    await eventually(async () => assert.equal((await ashasOrder(sandbox)).paymentStatus, 'paid'), 20_000);
    const payments = await sandbox.requests({ method: 'PUT', path: `/orders/${_id}/mark-paid` });
    const keys = payments.map(({ body }) => (body as { clientPaymentId: string }).clientPaymentId);
    assert.equal(new Set(keys).size, 1);

    await openList(app);
    await tapOnCard('Complete pre-order');
    await app.see(/^#\S+ · Asha Kulkarni · \w+, \d+ \w+, 08:00 pm · Pickup\nMark this/);
    await app.page.getByRole('dialog').getByText('Complete pre-order', { exact: true }).click();
    await app.seeNo('Asha Kulkarni');
    await eventually(async () => assert.equal((await ashasOrder(sandbox)).preOrderStatus, 'COMPLETED'));
  },
  { limitMs: 180_000 },
);

journey('a pre-order that was paid ahead without a line is listed at once', async ({ sandbox, openApp }) => {
  await sandbox.control('PUT', 'data/orders', []);
  const app = await openApp({ as: 'cashier' });
  await app.tap('Outlet, Counter');
  await app.tap('Pre-order');
  await setUpForTomorrow(app);
  await app.type('Search items or SKU…', 'kulfi');
  await addDish(app, 'Malai Kulfi');
  await app.offline(true);
  await app.tap('Review order and bill');
  await app.tap('Cash');
  await app.tap('Collect ₹78.75');
  await app.see('No items yet');
  await openList(app);
  await app.see('Asha Kulkarni');
  await app.see('You are offline. Changes will sync when connected.');
  await app.seeNo('Complete pre-order');

  await app.offline(false);
  await app.see('Complete pre-order');
  assert.equal((await ashasOrder(sandbox)).paymentStatus, 'paid');
});

journey('a pre-order’s ticket comes once more when it’s time to cook, and says so', async (stage) => {
  const { sandbox, openApp } = stage;
  const [app] = await Promise.all([
    openApp({ as: 'cashier', printers: { billing: 9100, kitchen: 9101 } }),
    openApp({ as: 'cook', size: 'tablet', printers: { kitchen: 9101 } }),
  ]);
  const tickets = async () =>
    (await sandbox.receipts(9101)).map(({ text }) => text).filter((text) => text.includes('Asha Kulkarni'));
  await app.tap('Outlet, Counter');
  await app.tap('Pre-order');
  await setUpForTomorrow(app);
  await app.tap('Quick add Malai Kulfi');
  await app.tap('Review order and bill');
  await app.page
    .getByText(/₹78\.75$/)
    .last()
    .click();
  await app.see('Pre-order placed');
  await eventually(async () => assert.equal((await tickets()).length, 1));

  const { scheduledAt } = await ashasOrder(sandbox);
  await sandbox.passTime(Date.parse(scheduledAt!) - Date.now());
  await eventually(async () => {
    const [first = '', second = ''] = await tickets();
    assert.doesNotMatch(first, /COOK ONCE|PRINTED AGAIN/);
    assert.match(second, /PRE-ORDER DUE NOW - COOK ONCE[\s\S]*1 x Malai Kulfi/);
  }, 30_000);
});

journey('a pre-order waits as a draft while another one is taken', async ({ openApp }) => {
  const app = await openApp({ as: 'cashier' });
  await app.tap('Outlet, Counter');
  await app.tap('Pre-order');
  await setUpForTomorrow(app);
  await app.tap('Quick add Malai Kulfi');
  // Between two calls a table is served.
  await app.tap('Outlet, Asha Kulkarni');
  await app.tap('Dine-In');
  await app.see('Select table');
  await app.tap('Close');
  await openList(app);
  await app.tap('Resume');
  await app.see('Outlet, Asha Kulkarni');

  await openList(app);
  await app.find('New pre-order').dblclick();
  await app.tap('Save draft');
  await app.see('What type of pre-order?');
  await app.tap('Back');
  await app.seeNo('Asha Kulkarni');

  await openList(app);
  await app.see(/Draft · 1 items · .* 8:00 pm/);
  await app.find('Resume').dblclick();
  await app.see('Outlet, Asha Kulkarni');
  await app.see('Review order and bill');

  await openList(app);
  await app.find('Delete').dblclick();
  await app.page.getByRole('dialog').getByText('Delete', { exact: true }).click();
  await app.seeNo('DRAFT PRE-ORDERS');
});

import assert from 'node:assert/strict';
import type { BusinessDay } from '@sandbox/businessDay/types';
import { type App, addDish, eventually, inSheet, journey, sendToKitchen, takeTable } from '../harness';

const DAY_MS = 86_400_000;

const bill = async (app: App) => {
  await inSheet(app, 'T1').click();
  await app.tap('View running order');
  await inSheet(app, /^(Generate|Open) bill$/).click();
};

journey('tables wait while the day is closed, and pay the next morning', async ({ sandbox, openApp }) => {
  await sandbox.control('PUT', 'data/orders', []);
  const app = await openApp({ as: 'cashier', printers: { billing: 9100, kitchen: 9101 } });
  await app.tap('Outlet, Counter');
  await app.tap('Dine-In');
  await takeTable(app, 'T1');

  // The owner closes the day in the portal, which tells the till nothing.
  const days = () => sandbox.control<BusinessDay[]>('GET', 'data/businessDays');
  const today = (await days()).find(({ status }) => status === 'open');
  const closed = { status: 'closed', closedAt: new Date().toISOString() };
  await sandbox.control('PATCH', `data/businessDays/${today?._id}`, closed);
  await addDish(app, 'Malai Kulfi');
  await sendToKitchen(app);
  await bill(app);
  await app.see('Open a shift from the owner portal');

  await sandbox.passTime(DAY_MS);
  await app.page.context().clock.install({ time: Date.now() + DAY_MS });
  await app.restart();
  await app.page
    .getByLabel(/^Tables/)
    .first()
    .click();
  await bill(app);
  await app.tap('Collect ₹75');
  await eventually(async () => {
    const open = (await days()).find(({ status }) => status === 'open');
    const order = (await sandbox.orders()).find(({ clientOrderId }) => clientOrderId);
    assert.deepEqual([order?.paymentStatus, order?.totalAmount], ['paid', 75]);
    assert.equal(order?.businessDayId, open?._id);
  }, 20_000);
});

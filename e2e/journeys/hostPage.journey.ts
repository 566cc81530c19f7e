/*
 * Sells one dish while the sandbox answers with an HTML page, and checks that the order is booked
 * after normal answers return, and booked once.
 */
import assert from 'node:assert/strict';
import { eventually, journey } from '../harness';
import { addDish, reviewOrder } from '../harness/cashier';

journey('what is sold while the host shows a page in place of answers is not lost', async (stage) => {
  const { sandbox } = stage;
  const app = await stage.openApp({ as: 'cashier', size: 'tablet' });
  await app.see(/quick picks/i);
  const known = (await sandbox.orders()).length;
  const page = '<!doctype html><title>We are back soon</title>';
  // With status 200 the page passes for a success, so only its body can tell the app that the
  // order was not stored.
  await sandbox.fault({ path: '/*', times: 0, status: 200, body: page });

  await addDish(app, 'Malai Kulfi');
  await reviewOrder(app);
  await app.page.getByRole('button', { name: /^Collect ₹/ }).click();
  await app.see('Search items or SKU…');
  await eventually(async () => {
    assert.ok((await sandbox.requests({ method: 'POST', path: '/orders' })).length > 0);
  });
  assert.equal((await sandbox.orders()).length, known);

  await sandbox.control('DELETE', 'faults');
  // Leaving and returning gives the app an occasion to send the order again. The restart below
  // must not add a second one.
  await app.background(true);
  await app.background(false);
  await eventually(async () => assert.equal((await sandbox.orders()).length, known + 1));
  await app.restart();
  await app.see(/quick picks/i);
  assert.equal((await sandbox.orders()).length, known + 1);
});

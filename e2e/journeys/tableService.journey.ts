import assert from 'node:assert/strict';
import type { Order } from '@sandbox/orders/types';
import {
  type App,
  addDish,
  addToTable,
  eventually,
  inSheet,
  journey,
  type Sandbox,
  sendToKitchen,
  takeTable,
} from '../harness';

const printers = { billing: 9100, kitchen: 9101 } as const;

/** Only orders made by staff have this id: the others are guests' orders from the sample. */
async function booked(sandbox: Sandbox): Promise<Order[]> {
  const orders = await sandbox.orders();
  return orders.filter(({ clientOrderId }) => clientOrderId);
}

const dishesOf = ({ items }: Order) =>
  items.map(({ snapshotName, quantity }) => `${quantity} x ${snapshotName}`).sort();

const addHalfPaneer = (app: App) => addDish(app, 'Paneer Tikka', 'Half · ₹140');

/** The dishes on each ticket of the table. */
async function tickets(sandbox: Sandbox) {
  const papers = await sandbox.receipts(9101);
  return papers
    .filter(({ text }) => /Table T1 /.test(text))
    .map(({ text }) => text.match(/\d+ x .+/g)?.map((line) => line.trim()));
}

for (const size of ['phone', 'tablet'] as const) {
  journey(`three tickets make one bill, whatever the line does (${size})`, async ({ sandbox, openApp }) => {
    await sandbox.control('PUT', 'data/orders', []);
    const app = await openApp({ as: 'cashier', size, printers });
    await app.tap('Outlet, Counter');
    await app.tap('Dine-In');
    await takeTable(app, 'T1');
    await addDish(app, 'Malai Kulfi');
    await addHalfPaneer(app);
    await sendToKitchen(app);
    await eventually(async () => assert.equal((await booked(sandbox))[0]?.totalAmount, 215));

    // The Wi-Fi is there, but the server can't be reached. Then the tablet's battery is empty.
    await sandbox.fault({ path: '/*', times: 0, drop: 'before' });
    await addToTable(app, 'T1');
    await addDish(app, 'Malai Kulfi');
    await sendToKitchen(app);
    await eventually(async () => assert.equal((await tickets(sandbox)).length, 2));
    await app.kill();
    await sandbox.control('DELETE', 'faults');
    await app.start();
    await eventually(async () => assert.equal((await booked(sandbox))[0]?.totalAmount, 290), 60_000);

    await app.page
      .getByLabel(/^Tables/)
      .first()
      .click();
    await addToTable(app, 'T1');
    await addHalfPaneer(app);
    await sendToKitchen(app);
    await eventually(async () =>
      assert.deepEqual(await tickets(sandbox), [
        ['1 x Malai Kulfi', '1 x Paneer Tikka (Half)'],
        ['1 x Malai Kulfi'],
        ['1 x Paneer Tikka (Half)'],
      ]),
    );

    await inSheet(app, 'T1').click();
    await app.tap('View running order');
    // After the first tap, the button that collects lies at the same place: the second tap must not press it.
    await inSheet(app, 'Generate bill').dblclick();
    await app.see('₹140 × 2');
    await app.see('₹75 × 2');
    const bill = await eventually(async () => {
      const [paper] = await sandbox.receipts(9100);
      assert.match(paper?.text ?? '', /TOTAL +Rs\.430\.00/);
      return paper;
    });
    assert.match(bill?.text ?? '', /GSTIN 27AAAAA0000A1Z5[\s\S]* RECEIPT\n/);
    assert.match(bill?.text ?? '', /Malai Kulfi +2 +150\.00[\s\S]*Paneer Tikka \(Half\) +2 +280\.00/);

    await app.offline(true);
    await app.tap('UPI');
    await app.page.getByText('Collect ₹430').dblclick();
    await app.see('Collection complete');
    await app.restart();
    await app.offline(false);
    await eventually(async () => {
      const [order, ...others] = await booked(sandbox);
      assert.deepEqual(others, []);
      assert.deepEqual(
        [order?.totalAmount, order?.paymentStatus, order?.paymentMethod],
        [430, 'paid', 'upi'],
      );
      const [kulfi, paneer] = ['1 x Malai Kulfi', '1 x Paneer Tikka (Half)'];
      assert.deepEqual(dishesOf(order!), [kulfi, kulfi, paneer, paneer]);
    }, 60_000);
    assert.equal((await sandbox.receipts(9100)).length, 1);
  });
}

journey('an open bill follows the guest’s wishes and the other till', async ({ sandbox, openApp }) => {
  const open = async (as: 'cashier' | 'owner') => {
    const app = await openApp({ as, printers });
    await app.tap('Outlet, Counter');
    await app.tap('Dine-In');
    return app;
  };
  const [till, other] = await Promise.all([open('cashier'), open('owner')]);
  const order = (await sandbox.orders()).find(
    ({ status, table }) => status !== 'completed' && table?.name === 'Table 10',
  );
  const changes = [{ name: 'Sweet Lassi', quantity: 3 }];
  await sandbox.control('POST', 'guest/request', { orderId: order?._id, type: 'modify', changes });

  for (const app of [till, other]) {
    await inSheet(app, 'T10').click();
    await inSheet(app, 'Generate bill').last().click();
    await app.see('Sweet Lassi: 2 → 3');
  }
  await till.rest();
  await till.page.getByText('Accept', { exact: true }).dblclick();
  await till.see('Collect ₹630');
  await other.see('Collect ₹630');
  await other.tap('Collect ₹630');
  await till.see('It was paid or cancelled on another device.');
  await till.seeNo('Amount due');
  const answers = await sandbox.requests({ method: 'POST', path: '/orders/*/requests/*/accept' });
  assert.equal(answers.length, 1);
});

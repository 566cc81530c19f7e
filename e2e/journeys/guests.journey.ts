import assert from 'node:assert/strict';
import type { Order } from '@sandbox/orders/types';
import type { PrintJob } from '@sandbox/printJobs/types';
import {
  type App,
  addDish,
  eventually,
  inSheet,
  journey,
  reviewOrder,
  type Sandbox,
  sendToKitchen,
} from '../harness';
import { signInElsewhere } from '../harness/people';

const guestOrders = (sandbox: Sandbox, body: object) =>
  sandbox.control<Order>('POST', 'guest/order', {
    ...{ via: 'table', tableNumber: '2', customerName: 'Meera' },
    items: [{ name: 'Masala Dosa', quantity: 1 }],
    ...body,
  });

async function openTables(app: App): Promise<void> {
  await app.tap('Outlet, Counter');
  await app.tap('Dine-In');
  await app.see('Select table');
}

const tile = (app: App, name: string) =>
  app.page.locator('[aria-pressed]').filter({ has: app.page.getByText(name, { exact: true }) });

const tileSays = (app: App, name: string, words: RegExp) =>
  eventually(async () => assert.match(await tile(app, name).innerText(), words));

journey(
  'a waiter without a printer serves a table, and the paper comes out in the kitchen',
  async (stage) => {
    const { sandbox, openApp } = stage;
    for (const books of ['orders', 'printJobs']) await sandbox.control('PUT', `data/${books}`, []);
    const [waiter, till] = await Promise.all([
      openApp({ as: 'waiter', size: 'phone' }),
      openApp({ as: 'cashier', size: 'tablet', printers: { billing: 9100, kitchen: 9101 } }),
      openApp({ as: 'cook', size: 'tablet', printers: { kitchen: 9102 } }),
    ]);
    const paperSays = (port: 9101 | 9102, words: RegExp) =>
      eventually(async () =>
        assert.match((await sandbox.receipts(port)).map(({ text }) => text).join('\n'), words),
      );
    await openTables(waiter);
    await guestOrders(sandbox, {});
    await tileSays(waiter, 'T2', /Pending/);
    await tile(waiter, 'T2').click();
    await waiter.rest();
    await waiter.tap('Accept order');
    await waiter.see('Order accepted');
    await paperSays(9101, /1 x Masala Dosa/);

    // The order opens by itself.
    await inSheet(waiter, 'Masala Dosa').first().waitFor();
    const isSaid = (words: RegExp) =>
      inSheet(waiter, words).evaluate((element) => !element.closest('[aria-hidden=true]'));
    const late = /^The kitchen gets this note with the next dishes/;
    assert.equal(await isSaid(late), false);
    await waiter.type('KOT note (dine-in)', 'Nut allergy');
    await eventually(async () => assert.equal(await isSaid(late), true));
    await waiter.page.keyboard.press('Escape');
    await inSheet(waiter, 'Masala Dosa').first().waitFor({ state: 'detached' });
    await addDish(waiter, 'Malai Kulfi');
    // On a slow line the phone waits longer for the server's answer than for news of the ticket after it.
    await sandbox.fault({ method: 'POST', path: '/orders/*', delayMs: 6_000 });
    await sendToKitchen(waiter);
    await paperSays(9102, /Nut allergy[\s\S]*1 x Malai Kulfi/);
    await waiter.page.waitForTimeout(10_500);
    await waiter.seeNo(/may not have printed/);

    // The till has a printer: the kitchen waits for its paper, though another one comes out at the station.
    await sandbox.control('PUT', 'printers/9101', { mode: 'off' });
    await openTables(till);
    await tile(till, 'T1').click();
    await till.page.getByText(/^Confirm — T1/).click();
    await addDish(till, 'Malai Kulfi');
    await sendToKitchen(till);
    await till.see(/may not have printed/);
  },
);

journey('a guest’s order that waits is printed without internet, too', async ({ sandbox, openApp }) => {
  for (const books of ['orders', 'printJobs']) await sandbox.control('PUT', `data/${books}`, []);
  const till = await openApp({ as: 'cashier', size: 'tablet', printers: { kitchen: 9101 } });
  await guestOrders(sandbox, {});
  await openTables(till);
  await tileSays(till, 'T2', /Pending/);
  await till.internet('silent');
  await tile(till, 'T2').click();
  await till.tap('Print KOT now');
  await till.tap('Full order KOT');
  await eventually(async () => {
    const papers = (await sandbox.receipts(9101)).map(({ text }) => text);
    assert.equal(papers.length, 1);
    assert.match(papers[0]!, /MAY BE PRINTED TWICE - COOK ONCE[\s\S]*1 x Masala Dosa/);
  });
  await till.seeNo('Check printer connection');
});

for (const what of ['order', 'addition']) {
  journey(`a guest’s ${what} that is accepted without internet is printed at once`, async (stage) => {
    const { sandbox, openApp } = stage;
    for (const books of ['orders', 'printJobs']) await sandbox.control('PUT', `data/${books}`, []);
    const till = await openApp({ as: 'cashier', size: 'tablet', printers: { kitchen: 9101 } });
    const { _id: orderId } = await guestOrders(sandbox, {});
    const papers = async () => (await sandbox.receipts(9101)).map(({ text }) => text);
    await openTables(till);
    if (what === 'addition') {
      const waiter = await signInElsewhere(sandbox, 'waiter');
      await waiter('PUT', `/orders/${orderId}/status`, { status: 'confirmed' });
      await tileSays(till, 'T2', /Occupied/);
      await eventually(async () => assert.equal((await papers()).length, 1));
      const items = [{ name: 'Malai Kulfi', quantity: 1 }];
      await sandbox.control('POST', 'guest/add-on', { orderId, items });
    }
    await tileSays(till, 'T2', /Pending/);
    const before = (await papers()).length;
    await till.internet('off');
    await tile(till, 'T2').click();
    await till.rest();
    await till.tap('Accept & print KOT');
    await till.see('Order accepted');
    const dish = what === 'order' ? 'Masala Dosa' : 'Malai Kulfi';
    const paper = new RegExp(`MAY BE PRINTED TWICE - COOK ONCE[\\s\\S]*1 x ${dish}`);
    await eventually(async () => assert.match((await papers())[before] ?? '', paper));

    await till.internet('on');
    // The server makes out a ticket of its own, which counts as printed.
    await eventually(async () => {
      const jobs = await sandbox.control<PrintJob[]>('GET', 'data/printJobs');
      assert.deepEqual(
        jobs.map(({ state }) => state),
        Array(before + 1).fill('PRINTED'),
      );
    });
    const [order] = await sandbox.orders();
    assert.deepEqual([order!.status, order!.guestQrAddOnPending], ['confirmed', false]);
    assert.equal((await papers()).length, before + 1);
  });
}

journey(
  'staff accept a guest’s order without its ticket, and those of counter sales go on to print',
  async ({ sandbox, openApp }) => {
    for (const books of ['orders', 'printJobs']) await sandbox.control('PUT', `data/${books}`, []);
    const till = await openApp({ as: 'cashier', size: 'tablet', printers: { kitchen: 9101 } });
    await guestOrders(sandbox, {});
    await openTables(till);
    await tileSays(till, 'T2', /Pending/);
    await tile(till, 'T2').click();
    await till.rest();
    await till.tap('Print KOT on acceptance');
    await till.tap('Accept order');
    await till.see('Order accepted');
    await till.restart();
    await till.tap('Outlet, Dine-In');
    await till.tap('Counter');
    await addDish(till, 'Malai Kulfi');
    await reviewOrder(till);
    await till.tap('Collect ₹78.75');
    await eventually(async () => {
      const papers = (await sandbox.receipts(9101)).map(({ text }) => text).join();
      assert.match(papers, /1 x Malai Kulfi/);
      assert.doesNotMatch(papers, /Masala Dosa/);
    });
  },
);

journey(
  'a guest who wants to cancel is heard on every device, until somebody has answered',
  async (stage) => {
    const { sandbox, openApp } = stage;
    await sandbox.control('PUT', 'data/orders', []);
    const { _id: orderId } = await guestOrders(sandbox, {});
    const [till, waiter] = await Promise.all([
      openApp({ as: 'cashier', size: 'tablet' }),
      openApp({ as: 'waiter', size: 'phone' }),
    ]);
    await Promise.all([till, waiter].map(openTables));
    await tile(till, 'T2').click();
    await till.rest();
    await till.tap('Accept order');
    await tileSays(waiter, 'T2', /Occupied/);

    await sandbox.control('POST', 'guest/request', { orderId, type: 'cancel' });
    await waiter.see('T2 · Meera · Customer wants to cancel order');
    await tileSays(waiter, 'T2', /Wants to cancel/);
    // The voice may still be announcing the order.
    await eventually(async () => {
      const spoken = JSON.stringify(await waiter.device.calls('speech.speak'));
      assert.match(spoken, /रद्द|wants to cancel/);
      assert.doesNotMatch(spoken, /रद्द[^"]*Dosa/);
    });

    // The sheet in which the order was accepted is still open.
    await till.see('Customer requested to cancel this order');
    await till.rest();
    await till.tap('Reject');
    await tileSays(waiter, 'T2', /Occupied/);
  },
);

journey('a guest who takes his food along is found in Online Orders', async ({ sandbox, openApp }) => {
  await sandbox.control('PUT', 'data/orders', []);
  const app = await openApp({ as: 'cashier', size: 'phone' });
  await guestOrders(sandbox, { via: 'store', tableNumber: undefined, customerName: 'Ravi' });
  await app.tap('Customer QR: 1 new. Tap to open online orders.');
  await app.see('Ravi');
  await inSheet(app, 'Select table').waitFor({ state: 'detached' });
});

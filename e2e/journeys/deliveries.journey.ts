import assert from 'node:assert/strict';
import { readFileSync } from 'node:fs';
import type { Purchase, PurchaseEntry } from '@sandbox/procurement/types';
import type { Material, Movement } from '@sandbox/stock/types';
import { type App, eventually, journey, type Stage } from '../harness';
import { signInElsewhere } from '../harness/people';

/** 10 kg of tomatoes and 60 lemons. */
const ORDER = '5a1300000000000000000005';
const TOMATO = '5a1100000000000000000003';
const LEMON = '5a1100000000000000000014';

/** Opens the goods of one order, starting from the menu. */
async function openGoods(app: App, number: string, mode: string): Promise<void> {
  await app.tap('Menu');
  await app.tap('Purchase entry');
  await app.type('Search supplier or PO number…', number);
  await app.tap('Receive stock');
  await app.tap(mode);
  await app.see('Order items');
}

/** Types what has come of an ingredient. On a tablet only the fields of one line are shown. */
async function receive(app: App, name: string, quantity: string, price = '', place = 0): Promise<void> {
  await app.type(`Received quantity, ${name}`, quantity);
  if (price) await app.page.getByRole('textbox', { name: 'Price/unit' }).nth(place).fill(price);
}

async function confirm(app: App): Promise<void> {
  await app.tap('Save & complete');
  await app.tap('Save & update');
}

/** The server's books. */
async function books({ sandbox }: Stage) {
  const [purchases, bills, materials, movements] = await Promise.all([
    sandbox.control<Purchase[]>('GET', 'data/purchases'),
    sandbox.control<PurchaseEntry[]>('GET', 'data/purchaseEntries'),
    sandbox.control<Material[]>('GET', 'data/materials'),
    sandbox.control<Movement[]>('GET', 'data/movements'),
  ]);
  const order = purchases.find(({ _id }) => _id === ORDER)!;
  const stockOf = (id: string) => materials.find(({ _id }) => _id === id)!.currentStock ?? 0;
  return {
    status: order.status,
    received: order.items.map(({ receivedQuantity }) => receivedQuantity),
    bills,
    tomatoes: stockOf(TOMATO),
    lemons: stockOf(LEMON),
    receipts: movements.filter(({ reason }) => reason === `Received PO ${ORDER.slice(-8).toUpperCase()}`)
      .length,
  };
}

journey('an order comes in three parts on two devices, and each is billed to the paisa', async (stage) => {
  const { sandbox, openApp } = stage;
  const before = await books(stage);
  const [phone, tablet] = await Promise.all([
    openApp({ as: 'owner', size: 'smallPhone' }),
    openApp({ as: 'admin', size: 'tablet' }),
  ]);
  await Promise.all([openGoods(phone, '0005', 'Bill + stock'), openGoods(tablet, '0005', 'Bill + stock')]);

  // The vendor is in the same state, so there are two taxes. A number that can't be read must not be booked as 0.
  await receive(phone, 'Tomato', '2.5', '33..33');
  await confirm(phone);
  await phone.see('Tomato, Price/unit: enter a number, such as 0.25.');
  await phone.tap('OK');
  await receive(phone, 'Tomato', '2,5', '33.33');
  // The goods get through and their bill doesn't: only that is sent again.
  await sandbox.fault({ method: 'POST', path: '/purchase-entries', status: 422 });
  await confirm(phone);
  await phone.see(/The goods are in stock, but their bill is not saved\.$/);
  await phone.tap('OK');
  await phone.seeNo('Received quantity, Tomato');
  await phone.tap('Save entry');
  await phone.see('Purchase entry saved');
  await phone.tap('Continue');
  await phone.see('Tax summary');
  for (const amount of ['₹83.32', '₹2.09', '₹87.50']) await phone.see(amount);

  // The tablet still shows the order without these tomatoes, and would take them in a second time.
  await receive(tablet, 'Tomato', '2.5', '45.5');
  await confirm(tablet);
  await tablet.see(/^Somebody else has received goods of this order meanwhile/);
  await tablet.tap('OK');
  await tablet.see(/^5 KG$/);
  // The vendor is in another state, so there is one tax.
  await receive(tablet, 'Tomato', '3', '45.5');
  await tablet.type('GST %', '18');
  await tablet.tap('Inter-state (IGST)');
  await tablet.tap('Paid');
  await confirm(tablet);
  await tablet.tap('Continue');
  for (const amount of ['₹136.50', '₹24.57', '₹161.07']) await tablet.see(amount);
  const [document] = await Promise.all([
    tablet.page.waitForEvent('download'),
    tablet.page.getByRole('button', { name: 'Download bill PDF' }).first().click(),
  ]);
  const paper = readFileSync(await document.path(), 'utf8');
  for (const amount of ['₹136.50', '₹24.57', '₹161.07']) assert.ok(paper.includes(amount), amount);
  await tablet.see(/^Document shared as HTML/);
  await tablet.tap('OK');

  // The rest arrives while the phone has no network.
  await phone.tap('Back');
  await phone.tap('Receive stock');
  await phone.tap('Bill + stock');
  await phone.see('4.5 KG');
  await phone.offline(true);
  await phone.tap('Receive all pending');
  await receive(phone, 'Lemon', '60', '0.045', 1);
  await phone.page.getByRole('button', { name: 'Save & complete' }).last().click();
  await phone.tap('Save & update');
  await phone.see('A delivery of this order is still waiting for the network.');
  await phone.offline(false);
  await phone.see('Received');
  await eventually(async () => assert.equal((await books(stage)).status, 'received'), 20_000);
  await eventually(
    async () => assert.equal((await books(stage)).bills.length, before.bills.length + 3),
    20_000,
  );

  const { received, bills, tomatoes, lemons, receipts } = await books(stage);
  assert.deepEqual(received, [10, 60]);
  assert.deepEqual([tomatoes - before.tomatoes, lemons - before.lemons], [10, 60]);
  assert.equal(receipts, 4);
  const sums = bills.slice(before.bills.length).map(({ summary }) => summary);
  assert.deepEqual(
    sums.map(({ grandTotal, igst, cgst, paidAmount }) => [grandTotal, igst, cgst, paidAmount]),
    [
      [87.5, 0, 2.09, 0],
      [161.07, 24.57, 0, 161.07],
      [217.83, 0, 5.19, 0],
    ],
  );
});

journey('goods that a colleague saves while they are counted do not come in twice', async (stage) => {
  const { sandbox, openApp } = stage;
  const colleague = await signInElsewhere(sandbox, 'admin');
  const phone = await openApp({ as: 'owner', size: 'smallPhone' });
  const update = async () => {
    await phone.tap('Update stock');
    await phone.page.getByRole('dialog').getByText('Update stock').click();
  };
  await openGoods(phone, '0005', 'Stock only');
  await receive(phone, 'Tomato', '4');
  const items = [{ ingredientId: TOMATO, receivedQuantity: 4, purchasePricePerUnit: 42 }];
  await colleague('POST', `/purchases/${ORDER}/receive`, { items });
  // After a time without a network, the screen shows what others have received since, and keeps what was typed.
  await phone.offline(true);
  await phone.offline(false);
  await phone.see('2 KG');
  await update();
  await phone.see(/^Somebody else has received goods of this order meanwhile/);
  assert.deepEqual((await books(stage)).received, [4, 0]);
  await phone.tap('OK');
  await receive(phone, 'Tomato', '1');
  await update();
  await phone.tap('Continue');
  assert.deepEqual((await books(stage)).received, [5, 0]);
});

journey('thirty lines, two of them short, come in within a minute on a small phone', async (stage) => {
  const { sandbox, openApp } = stage;
  const phone = await openApp({ as: 'owner', size: 'smallPhone' });
  await openGoods(phone, '0028', 'Stock only');
  const begin = Date.now();
  await receive(phone, 'Basmati Rice', '1');
  // A quick thumb saves before the app has filled all lines: the typed one must not come in alone.
  await phone.page.evaluate(async () => {
    for (const label of ['Receive all pending', 'Update stock']) {
      const buttons = [...document.querySelectorAll('button')];
      buttons.find(({ textContent }) => textContent.endsWith(label))!.click();
      await null;
    }
  });
  await receive(phone, 'Butter', '1');
  await phone.tap('50%, Basmati Rice');
  await phone.tap('Update stock');
  await phone.page.getByRole('dialog').getByText('Update stock').click();
  await phone.tap('Continue');
  assert.ok(Date.now() - begin < 60_000);
  await phone.see('Partial');

  const purchases = await sandbox.control<Purchase[]>('GET', 'data/purchases');
  const { items } = purchases.find(({ _id }) => _id.endsWith('0028'))!;
  const short = items.filter(({ orderedQuantity, receivedQuantity }) => receivedQuantity < orderedQuantity);
  assert.deepEqual(
    short.map(({ ingredient, receivedQuantity }) => [ingredient.name, receivedQuantity]),
    [
      ['Butter', 1],
      ['Basmati Rice', 10],
    ],
  );
});

journey('a bill written by hand and waste count once, also without a network', async (stage) => {
  const { sandbox, openApp } = stage;
  const before = await books(stage);
  const phone = await openApp({ as: 'owner', size: 'smallPhone' });
  await phone.tap('Menu');
  await phone.tap('Purchase entry');
  await phone.page.getByRole('tab', { name: /^Bills/ }).click();
  await phone.tap('New purchase entry');
  const save = phone.page.getByRole('button', { name: 'Save entry' });
  await save.click();
  await phone.see('Supplier name is required.');
  await phone.tap('OK');
  await phone.tap('Konkan Coast Seafood and Cold Storage Private Limited');
  await phone.type('Search ingredients to add…', 'Tomato');
  await phone.page.getByRole('button', { name: /^Tomato kg.*Add$/s }).click();
  await phone.type('Qty', '1,000');
  await phone.type('Price/unit', '1,5');
  await phone.tap('Partial');
  await phone.type('Paid amount', 'half');
  await save.click();
  await phone.see('Paid amount: enter a number, such as 0.25.');
  await phone.tap('OK');
  await phone.type('Paid amount', '75.5');
  await phone.offline(true);
  await save.dblclick();
  await phone.see('Waiting for the network');
  await phone.see('₹1,575.00');
  await phone.offline(false);
  await eventually(
    async () => assert.equal((await books(stage)).bills.length, before.bills.length + 1),
    20_000,
  );
  const bill = (await books(stage)).bills.at(-1)!;
  assert.deepEqual(
    [bill.supplierName, bill.items[0]!.qty, bill.summary.grandTotal, bill.summary.balanceAmount],
    ['Konkan Coast Seafood and Cold Storage Private Limited', 1000, 1575, 1499.5],
  );
  await phone.see('Konkan Coast Seafood and Cold Storage Private Limited');

  await phone.tap('Back');
  await phone.tap('Menu');
  await phone.tap('Wastage');
  await phone.page.getByRole('button', { name: 'Record wastage' }).last().click();
  await phone.type('Search ingredients…', 'tomato');
  await phone.tap('Tomato');
  await phone.type('Quantity wasted', '0,25');
  await phone.tap('Spoilage');
  await phone.type('Reason (optional)', ' crushed ');
  await sandbox.fault({ path: '/raw-materials/*/adjust-stock', drop: 'after' });
  await phone.page.getByRole('button', { name: 'Save changes' }).dblclick();
  await phone.see('Spoilage: crushed');
  await eventually(async () => {
    const movements = await sandbox.control<Movement[]>('GET', 'data/movements');
    const written = movements.filter(({ reason }) => reason === 'Spoilage: crushed');
    assert.deepEqual(
      written.map(({ type, quantity }) => [type, quantity]),
      [['WASTAGE', 0.25]],
    );
  });
  await phone.see('-0.25');
  assert.equal((await books(stage)).tomatoes, before.tomatoes - 0.25);
});

journey('a delivery that the server never takes can be taken back', async (stage) => {
  const phone = await stage.openApp({ as: 'owner', size: 'smallPhone' });
  await stage.sandbox.fault({ method: 'POST', path: '/purchases/*/receive', status: 500, times: 0 });
  const tries = async () =>
    (await stage.sandbox.requests({ method: 'POST', path: '/purchases/*/receive' })).length;
  await openGoods(phone, '0005', 'Stock only');
  await receive(phone, 'Tomato', '4');
  await phone.tap('Update stock');
  await phone.page.getByRole('dialog').getByText('Update stock').click();
  await eventually(async () => assert.ok((await tries()) > 0));
  while ((await tries()) < 4) {
    await phone.restart();
    await phone.rest();
  }
  await phone.tap('Menu');
  await phone.tap('Purchase entry');
  await phone.type('Search supplier or PO number…', '0005');
  await phone.tap('Receive stock');
  await phone.tap('Take it back');
  await phone.see('Order items');
});

import assert from 'node:assert/strict';
import type { Purchase, Vendor } from '@sandbox/procurement/types';
import type { Material } from '@sandbox/stock/types';
import { type App, eventually, journey, type Stage } from '../harness';
import { signInElsewhere } from '../harness/people';

const SEARCH = 'Search PO number or supplier…';

const purchasesOf = ({ sandbox }: Stage) => sandbox.control<Purchase[]>('GET', 'data/purchases');

async function openOrders(app: App): Promise<void> {
  await app.tap('Menu');
  await app.tap('Purchase orders');
  await app.see('Purchase insights');
}

/** The page has the same title as its button, so this looks for the button only. */
const save = (app: App) => app.page.getByRole('button', { name: 'Create PO', exact: true });

async function order(app: App, ingredient: string, quantity: string): Promise<void> {
  await app.tap('Create purchase order');
  await app.type('Search ingredients to add…', ingredient);
  await app.page.getByRole('button', { name: new RegExp(`^${ingredient}.*Add$`, 's') }).click();
  await app.page.getByRole('textbox', { name: 'Qty' }).fill(quantity);
}

journey('an order from the suggestions goes to its vendor, once, and to the other tablet', async (stage) => {
  const { openApp } = stage;
  const [phone, tablet] = await Promise.all([
    openApp({ as: 'owner', size: 'smallPhone' }),
    openApp({ as: 'admin', size: 'tablet' }),
  ]);
  const before = (await purchasesOf(stage)).length;
  await Promise.all([openOrders(phone), openOrders(tablet)]);

  await phone.tap('Create purchase order');
  await phone.tap('Greenbasket Growers');
  await phone.page.getByRole('button', { name: /^Add all/ }).click();
  await phone.seeNo('Suggested to reorder');
  const first = phone.page.getByRole('textbox', { name: 'Qty' }).first();
  await first.fill('about five');
  await save(phone).click();
  await phone.see(/: Enter a valid quantity\.$/);
  await phone.tap('OK');
  await first.fill('0,125');

  const materials = await stage.sandbox.control<Material[]>('GET', 'data/materials');
  const elsewhere = await signInElsewhere(stage.sandbox, 'owner');
  await elsewhere('DELETE', `/raw-materials/${materials.find(({ name }) => name === 'Soy Sauce')!._id}`);
  await save(phone).click();
  await phone.tap('OK');
  await phone.see('Ingredient deleted');
  await phone.tap('Delete: Soy Sauce');
  await phone.seeNo('Ingredient deleted');
  await phone.settle();
  await save(phone).dblclick();
  await phone.tap('Send on WhatsApp');
  await phone.see('Sent');

  // The phone shows it as sent before the server has answered.
  const newest = await eventually(async () => {
    const [newest, ...others] = (await purchasesOf(stage)).toReversed();
    assert.equal(others.length, before);
    assert.deepEqual([newest!.status, newest!.items[0]!.orderedQuantity], ['sent', 0.125]);
    return newest!;
  });
  const [link] = await phone.device.calls('links.open');
  const message = decodeURIComponent(String(link!.args[0]));
  assert.match(message, /^whatsapp:\/\/send\?phone=919000000401&text=Hello Greenbasket Growers,/);
  assert.match(message, /\n1\. .+ — \*0\.125 L\*\n/);
  assert.match(message, new RegExp(`#${newest._id.slice(-8).toUpperCase()}\n`));

  await phone.tap('Download PO PDF');
  await phone.see(/^Document shared as HTML/);
  await phone.tap('OK');

  // The tablet's list is open already, and is only read again when somebody comes back to it.
  await tablet.tap('Create purchase order');
  await tablet.tap('Back');
  await tablet.type(SEARCH, newest._id.slice(-4));
  await tablet.see('Expected soon');
});

journey('what is ordered and noted without a network is there, once, when it is back', async (stage) => {
  const { sandbox, openApp } = stage;
  const phone = await openApp({ as: 'owner', size: 'smallPhone' });
  await openOrders(phone);
  await phone.tap('Create purchase order');
  await phone.tap('Back');
  const before = (await purchasesOf(stage)).length;
  await phone.offline(true);
  await order(phone, 'Butter', '3');
  await save(phone).click();
  await phone.see('Waiting for the network');
  await phone.seeNo('Send on WhatsApp');
  await phone.offline(false);
  await phone.seeNo('Waiting for the network');
  await eventually(async () => assert.equal((await purchasesOf(stage)).length, before + 1));
  await phone.type(SEARCH, (await purchasesOf(stage)).at(-1)!._id.slice(-4));
  await phone.see('Not scheduled');

  await phone.tap('Back');
  await phone.tap('Menu');
  await phone.tap('Vendors');
  await phone.tap('Greenbasket Growers');
  await phone.see('Save changes');
  await phone.offline(true);
  await phone.type('Address', '');
  await phone.tap('Save changes');
  await phone.see('90000 00401');
  await phone.offline(false);
  await eventually(async () => {
    const vendors = await sandbox.control<Vendor[]>('GET', 'data/vendors');
    const { address, phone: number } = vendors.find(({ name }) => name === 'Greenbasket Growers')!;
    assert.deepEqual([address, number], ['', '90000 00401']);
  });
});

journey('goods that wait outlive the app, are told of, and come in once', async (stage) => {
  const phone = await stage.openApp({ as: 'owner', size: 'smallPhone' });
  await openOrders(phone);
  await phone.type(SEARCH, '0001');
  await phone.tap('Mark received');
  await phone.tap('Stock only');
  await phone.tap('Receive all pending');
  await phone.offline(true);
  await phone.tap('Update stock');
  await phone.page.getByRole('dialog').getByText('Update stock').click();
  await phone.see('A delivery of this order is still waiting for the network.');

  await phone.restart();
  await phone.tap('Settings');
  await phone.tap('Pending sync');
  await phone.see('Goods received on PO #00000001');
  await phone.offline(false);
  await phone.see('All caught up');
  const [order] = (await purchasesOf(stage)).filter(({ _id }) => _id.endsWith('0001'));
  assert.deepEqual([order!.status, order!.items[0]!.receivedQuantity], ['received', 10]);
});

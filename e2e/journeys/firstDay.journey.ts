import assert from 'node:assert/strict';
import { hourMs } from '@sandbox/core/time';
import type { Order } from '@sandbox/orders/types';
import type { Restaurant } from '@sandbox/restaurant/types';
import { type App, addDish, eventually, journey, reviewOrder, type Sandbox } from '../harness';

const anita = { email: 'anita@spice.test', password: 'Spicy2024' };

async function signUp(app: App): Promise<void> {
  await app.tap('Create Account');
  await app.tap('Continue signup');
  await app.type('Restaurant name', 'Spice Route');
  await app.tap('Continue signup');
  await app.type('Mobile number', '98765 43210');
  await app.tap('Continue to account setup');
  await app.type('Owner name', 'Anita Rao');
  await app.type('Business email', anita.email);
  await app.tap('Continue to password');
  await app.type('Password', anita.password);
  await app.tap('Create account');
}

async function signIn(app: App, name = anita.email, password = anita.password): Promise<void> {
  await app.type('Email', name);
  await app.type('Password', password);
  await app.page.getByRole('button', { name: 'Sign In', exact: true }).click();
}

/** Sends requests as the portal does, in which owners manage their restaurant. */
async function portalOf({ url }: Sandbox) {
  let token = '';
  const send = async (method: string, path: string, body?: object) => {
    const headers = { 'Content-Type': 'application/json', Authorization: `Bearer ${token}` };
    const reply = await fetch(`${url}/api${path}`, { method, headers, body: body && JSON.stringify(body) });
    return (await reply.json()).data;
  };
  token = (await send('POST', '/auth/login', anita)).accessToken;
  return send;
}

/** A restaurant that has just signed up, with its first dish. */
async function openRestaurant(app: App, sandbox: Sandbox) {
  await signUp(app);
  await app.tap('Got it');
  await sandbox.control('POST', 'approve', { email: anita.email });
  const portal = await portalOf(sandbox);
  await portal('POST', '/menu', { name: 'Masala Chai', price: 20, category: 'Drinks' });
  await signIn(app);
  return portal;
}

journey(
  'an owner whose answers are lost signs up once, and sells on the first day',
  async ({ sandbox, openApp }) => {
    const app = await openApp({ size: 'smallPhone' });
    await sandbox.fault({ method: 'POST', path: '/auth/register', status: 502, afterWork: true });
    await signUp(app);
    await app.see('Your account may be waiting for approval already.');
    await app.tap('Create account');
    await app.see('Registration received');
    const restaurants = await sandbox.control<Restaurant[]>('GET', 'data/restaurants');
    assert.equal(restaurants.filter(({ name }) => name === 'Spice Route').length, 1);
    await app.tap('Got it');

    await sandbox.control('POST', 'approve', { email: anita.email });
    const portal = await portalOf(sandbox);
    await portal('PUT', '/restaurant', { settings: { rawMaterialManagement: { enabled: true } } });
    await portal('POST', '/menu', { name: 'Masala Chai', price: 20, category: 'Drinks' });
    await signIn(app);

    // This restaurant has no tables, so no dish may ask for one.
    await app.tap('Outlet, Counter');
    await app.tap('Dine-In');
    await app.see('No tables yet');
    await app.tap('Bill at the counter');
    await addDish(app, 'Masala Chai');
    await app.see('Outlet, Counter');

    await app.tap('Menu');
    await app.tap('Wastage');
    await app.page.getByRole('button', { name: 'Record wastage' }).first().click();
    await app.tap('Create ingredient →');
    await app.type('Name (English)', 'Milk');
    await app.tap('Save changes');
    await app.page.getByLabel(/back$/i).filter({ visible: true }).first().click();
    await app.page.getByLabel(/back$/i).filter({ visible: true }).first().click();

    await app.tap('Menu');
    await app.tap('Menu recipes');
    await app.tap('Fix missing recipes (1)');
    await app.tap('Milk');
    await app.see('—');
    await app.tap('Save changes');
    await app.see("Milk: 0 in stock. Masala Chai can't be sold until you add some.");
    await app.tap('Add stock');
    await eventually(async () => assert.match(await app.page.innerText('body'), /Milk/));
    await app.page.getByLabel(/back$/i).filter({ visible: true }).first().click();
    await app.page.getByLabel(/back$/i).filter({ visible: true }).first().click();
    await app.tap('Menu');
    await app.tap('Menu manage');
    await app.see('Pin to top');
    await app.page.getByLabel(/back$/i).filter({ visible: true }).first().click();

    await app.tap('Billing');
    await app.tap('Mark available');
    await app.see("Milk: not enough in stock. Masala Chai can't be sold until you add some.");
  },
  { limitMs: 180_000 },
);

journey('the first printer brings only what guests still wait for', async ({ sandbox, openApp }) => {
  const portal = await openRestaurant(await openApp(), sandbox);
  const { _id: restaurantId } = await portal('GET', '/restaurant');
  const accepted = async (customerName: string, paid: boolean) => {
    const items = [{ name: 'Masala Chai', quantity: 1 }];
    const body = { via: 'store', restaurantId, customerName, items, paid };
    const order = await sandbox.control<Order>('POST', 'guest/order', body);
    await portal('PUT', `/orders/${order._id}/status`, { status: 'confirmed' });
    return order;
  };
  const waiting = await accepted('Meera', false);
  const eaten = await accepted('Ravi', true);
  await portal('PUT', `/orders/${eaten._id}/status`, { status: 'completed' });
  await sandbox.passTime(3 * hourMs);

  const tablet = await openApp({ size: 'tablet', isNew: true, nowMs: Date.now() + 3 * hourMs });
  await signIn(tablet);
  await tablet.tap('Set up printer');
  await tablet.tap('Scan & connect printer');
  await tablet.tap('Billing BT');
  await tablet.see('Ready: Billing BT');
  // Only the order that still waits gets a ticket. The newer one was eaten: its ticket would be printed first.
  const [ticket] = await eventually(async () => {
    const papers = (await sandbox.receipts()).filter(({ text }) => text.includes('Masala Chai'));
    assert.equal(papers.length, 1);
    return papers;
  }, 30_000);
  const orderedAt = new Date(waiting.createdAt).toLocaleTimeString('en-IN', {
    ...{ timeZone: 'Asia/Kolkata', hour: 'numeric', minute: '2-digit' },
  });
  assert.match(ticket!.text, /Meera/);
  assert.ok(ticket!.text.includes(orderedAt), `"${orderedAt}" isn't on the ticket:\n${ticket!.text}`);
});

journey('the first cook finds what is ordered from now on', async ({ sandbox, openApp }) => {
  const owner = await openApp({ size: 'smallPhone' });
  await openRestaurant(owner, sandbox);
  const sell = async () => {
    await addDish(owner, 'Masala Chai');
    await reviewOrder(owner);
    await owner.tap('Collect ₹21');
    await owner.seeNo('Collect ₹21');
  };
  await sell();
  await sell();
  await owner.tap('Settings');
  await owner.tap('Crew Management');
  await owner.tap('Add Crew');
  await owner.type('Full Name', 'Tara Kulkarni');
  await owner.type('Mobile Number', '90000 00777');
  await owner.tap('Create Credentials');
  await owner.tap('Share');
  const [shared] = await owner.device.calls('share.text');
  const { message } = shared!.args[0] as { message: string };
  const [, login = '', password = ''] = /Login: (.*)\nPassword: (.*)\n/.exec(message) ?? [];

  const cook = await openApp({ size: 'tablet' });
  await signIn(cook, login, password);
  await cook.see('No pending kitchen orders');
  await owner.restart();
  await sell();
  await cook.see(/1 Masala Chai/);
  assert.equal(await cook.page.getByRole('article').count(), 1);
});

import assert from 'node:assert/strict';
import type { Restaurant } from '@sandbox/restaurant/types';
import { type App, addDish, eventually, journey, type Sandbox } from '../harness';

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

/** What an owner sends from the portal. */
async function portalOf({ url }: Sandbox) {
  let token = '';
  const send = async (method: string, path: string, body: object) => {
    const headers = { 'Content-Type': 'application/json', Authorization: `Bearer ${token}` };
    const reply = await fetch(`${url}/api${path}`, { method, headers, body: JSON.stringify(body) });
    return (await reply.json()).data;
  };
  token = (await send('POST', '/auth/login', anita)).accessToken;
  return send;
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
    await app.type('Email', anita.email);
    await app.type('Password', anita.password);
    await app.page.getByRole('button', { name: 'Sign In', exact: true }).click();

    // There are no tables, and no dish shall ask for one.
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
    await app.see('1 items');
    await app.page.getByLabel(/back$/i).filter({ visible: true }).first().click();

    await app.tap('Billing');
    await app.tap('Mark available');
    await app.see("Milk: not enough in stock. Masala Chai can't be sold until you add some.");
  },
  { limitMs: 180_000 },
);

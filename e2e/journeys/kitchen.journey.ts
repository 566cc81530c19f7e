import assert from 'node:assert/strict';
import { samplePeople } from '@sandbox/accounts/seed';
import { seedId } from '@sandbox/core/seeding';
import { type App, eventually, journey, type Sandbox } from '../harness';
import { accountOf } from '../harness/people';

const DOSA = 1;
const DRINK = 21;

interface Order {
  _id: string;
  orderNumber: string;
  status: string;
  items: { snapshotName: string; status: string }[];
}

const storage = (port: number) => {
  const address = `tcp://127.0.0.1:${port}`;
  const kitchenPrinter = { id: address, address, name: 'Printer', connectionType: 'lan' };
  return {
    'tavolex-printer-onboarding-v1': '{"state":{"completed":true,"skipped":true},"version":0}',
    'tavolex-printer-prefs-v1': JSON.stringify({ state: { kitchenPrinter }, version: 0 }),
  };
};

/** A cashier at another device. */
async function cashier({ url }: Sandbox) {
  let token = '';
  const post = async <Data>(path: string, body: object): Promise<Data> => {
    const headers = { 'Content-Type': 'application/json', Authorization: `Bearer ${token}` };
    const response = await fetch(`${url}/api${path}`, {
      method: 'POST',
      headers,
      body: JSON.stringify(body),
    });
    const reply = (await response.json()) as { data: Data; message?: string };
    assert.ok(response.ok, reply.message);
    return reply.data;
  };
  const { signIn, password } = accountOf('cashier');
  token = (await post<{ accessToken: string }>('/auth/login', { email: signIn, password })).accessToken;
  const items = (...dishes: number[]) =>
    dishes.map((dish) => ({ menuItem: seedId('dishes', dish), quantity: 1, notes: 'Peanut allergy' }));
  return {
    order: (...dishes: number[]) => post<Order>('/orders', { orderType: 'counter', items: items(...dishes) }),
    add: ({ _id }: Order, ...dishes: number[]) =>
      post<Order>(`/orders/${_id}/add-items`, { items: items(...dishes) }),
  };
}

async function signInAtBar(app: App): Promise<void> {
  const { signIn, password } = samplePeople.find(
    ({ station, isActive }) => station === 'bar' && isActive !== false,
  )!;
  await app.type('Email', signIn);
  await app.type('Password', password);
  await app.page.getByRole('button', { name: 'Sign In', exact: true }).click();
}

const cardOf = (app: App, { orderNumber }: Order) =>
  app.page.getByRole('article', { name: `Order #${orderNumber}`, exact: true });

const press = (app: App, order: Order, name: string) =>
  cardOf(app, order).getByRole('button', { name, exact: true }).click();

journey('two cooks at one order, each with his own dishes', async ({ sandbox, openApp }) => {
  const [kitchen, bar] = await Promise.all([
    openApp({ as: 'cook', size: 'tablet', storage: storage(9101) }),
    openApp({ size: 'tablet', storage: storage(9102) }),
  ]);
  await signInAtBar(bar);
  await Promise.all([kitchen.tap('KDS'), bar.tap('KDS')]);
  await Promise.all([kitchen.see(/Timer/), bar.see('KDS')]);
  const inBooks = async ({ _id }: Order) =>
    (await sandbox.control<Order[]>('GET', 'data/orders')).find((order) => order._id === _id)!;

  const till = await cashier(sandbox);
  const order = await till.order(DOSA, DRINK);
  const [dosa, drink] = order.items.map(({ snapshotName }) => snapshotName);
  await cardOf(kitchen, order).getByText(`1 ${dosa} • Peanut allergy`).waitFor();
  await cardOf(bar, order).getByText(`1 ${drink} • Peanut allergy`).waitFor();
  await eventually(async () => assert.equal((await sandbox.receipts(9101)).length, 1));

  // The second tap of two must not say that it is cooked.
  await cardOf(kitchen, order).getByRole('button', { name: 'Accept' }).dblclick();
  await cardOf(kitchen, order).getByText('PREPARING').waitFor();
  await press(kitchen, order, 'Print');
  await eventually(async () => {
    const papers = await sandbox.receipts(9101);
    assert.equal(papers.length, 2);
    assert.match(papers[1]!.text, new RegExp(dosa!));
    assert.doesNotMatch(papers[1]!.text, new RegExp(drink!));
  });
  await kitchen.page.waitForTimeout(500);
  await press(kitchen, order, 'Ready');
  await cardOf(kitchen, order).waitFor({ state: 'detached' });
  await eventually(async () => {
    const { items } = await inBooks(order);
    assert.deepEqual(
      items.map(({ status }) => status),
      ['ready', 'pending'],
    );
  });
  await cardOf(bar, order).getByText('CONFIRMED').waitFor();

  await bar.offline(true);
  await press(bar, order, 'Accept');
  await bar.see('You are offline. Changes will sync when connected.');
  await cardOf(bar, order).getByText('PREPARING').waitFor();
  await till.add(order, DOSA);
  await cardOf(kitchen, order).getByText(`1 ${dosa} • Peanut allergy`).nth(1).waitFor();
  await bar.offline(false);
  await eventually(async () => {
    const { items } = await inBooks(order);
    assert.deepEqual(
      items.map(({ status }) => status),
      ['ready', 'preparing', 'pending'],
    );
  });
  await press(bar, order, 'Ready');
  await cardOf(bar, order).waitFor({ state: 'detached' });
  await cardOf(kitchen, order).waitFor();
  assert.deepEqual(await sandbox.receipts(9100), []);
});

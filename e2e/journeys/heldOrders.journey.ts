/*
 * Plays a cashier's visits against a sandbox server. The first journey puts three held orders into
 * the app's storage, swaps the cart for one of them, deletes another, and then asks the sandbox
 * which requests arrived. The second walks through the header and the search, and judges by the
 * screen alone.
 */
import assert from 'node:assert/strict';
import { eventually, journey } from '../harness';

/**
 * Two of one dish: a price of 70 gives a total of 140 and the cart line "₹70 × 2" that the journey
 * looks for.
 */
const hold = (id: string, name: string, dish: string, price: number) => ({
  id,
  name,
  items: [{ menuItem: { _id: `dish-${id}`, name: dish, price }, quantity: 2, price, notes: '' }],
  totalAmount: 2 * price,
  createdAt: Date.now(),
  updatedAt: Date.now(),
  status: 'active',
  orderType: 'counter',
});

journey('a held order takes the place of the cart, and a double tap deletes one', async (stage) => {
  const holdOrders = [
    hold('a', 'Uncle by the door', 'Lemon Rice', 60),
    hold('b', 'Office lunch', 'Curd Rice', 70),
    hold('c', 'School bus', 'Idli', 30),
  ];
  const app = await stage.openApp({
    as: 'cashier',
    size: 'tablet',
    storage: {
      'tavolex-hold-orders-v1': JSON.stringify({ state: { holdOrders, activeHoldId: null }, version: 0 }),
    },
  });
  // Resume and Delete stand on several rows, so a row is found by its exact name, two elements
  // above the text.
  const row = (name: string) => app.page.getByText(name, { exact: true }).locator('xpath=../..');

  await app.tap('Quick add Malai Kulfi');
  await app.see('1 item');
  await app.tap('Hold orders, 3');
  await row('Office lunch').getByText('Resume').click();
  await app.tap('Cancel');
  await app.see('1 item');
  await row('Office lunch').getByText('Resume').click();
  await app.tap('Replace');
  await app.see('₹70 × 2');

  await app.restart();
  await app.see('₹70 × 2');
  // Still 3: resuming a hold puts it into the cart but does not take it off the list.
  await app.tap('Hold orders, 3');
  await row('Uncle by the door').getByText('Delete').dblclick();
  await app.page.keyboard.press('Escape');
  await app.see('Hold orders, 2');
  // The second tap may land on the row that moves up, so the paths are compared: a DELETE for b,
  // or a second one for a, fails.
  await eventually(async () => {
    const gone = await stage.sandbox.requests({ method: 'DELETE' });
    assert.deepEqual(
      gone.map(({ path }) => path),
      ['/hold-orders/a'],
    );
  });
});

journey(
  'the header leads to other screens and back, and the search ends with the visit',
  async ({ openApp }) => {
    const app = await openApp({ as: 'cashier' });
    await app.type('Search items or SKU…', 'lassi');
    await app.page.keyboard.press('Enter');
    await app.seeNo('QUICK PICKS');
    await app.tap('Orders');
    await app.tap('Billing');
    await app.see('QUICK PICKS');
    await app.page.getByPlaceholder('Search items or SKU…').click();
    await app.tap('Search lassi');
    await app.seeNo('QUICK PICKS');
    await app.tap('Clear search');

    await app.tap('Outlet, Counter');
    await app.tap('Parcel');
    await app.tap('Menu');
    await app.tap('Device & queue');
    await app.tap('Go back');
    await app.see('Outlet, Parcel');
  },
);

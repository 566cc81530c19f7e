import assert from 'node:assert/strict';
import type { Material, Movement } from '@sandbox/stock/types';
import { type App, eventually, journey, type Stage } from '../harness';
import { addDish, inSheet, reviewOrder } from '../harness/cashier';
import { signInElsewhere } from '../harness/people';

const LEMON = '5a1100000000000000000014';
const SEARCH = 'Search ingredient, SKU or supplier';
const ADJUST = { method: 'POST', path: '/raw-materials/*/adjust-stock' };

async function openIngredients(app: App): Promise<void> {
  await app.tap('Menu');
  await app.tap('Ingredients');
  await app.see(/\d+ Items/);
}

async function adjust(app: App, button: string, quantity: string, reason: string): Promise<void> {
  await app.tap(button);
  await app.page.getByRole('textbox', { name: /^Quantity/ }).fill(quantity);
  await app.type('Reason (optional)', reason);
  await app.tap('Save adjustment');
  await app.seeNo('Save adjustment');
}

/** The server's books: the stock, and how often something was written down. */
async function books({ sandbox }: Stage, id: string, reason: string) {
  const materials = await sandbox.control<Material[]>('GET', 'data/materials');
  const movements = await sandbox.control<Movement[]>('GET', 'data/movements');
  return {
    stock: materials.find(({ _id }) => _id === id)?.currentStock,
    times: movements.filter((movement) => movement.reason === reason).length,
  };
}

journey('what comes and goes counts once, on both devices, and its dishes sell again', async (stage) => {
  const { sandbox, openApp } = stage;
  await sandbox.control('PATCH', `data/materials/${LEMON}`, { currentStock: 0 });
  const [phone, tablet] = await Promise.all([
    openApp({ as: 'owner', size: 'smallPhone' }),
    openApp({ as: 'admin', size: 'tablet' }),
  ]);
  await phone.type('Search items or SKU…', 'lime');
  await phone.see('Blocked');

  await openIngredients(phone);
  await phone.type(SEARCH, 'नींबू');
  await phone.see('1 shown');
  await phone.tap('Adjust');

  // The stock is 0, so the server refuses. This waste must not come out of the next delivery either.
  await phone.offline(true);
  await adjust(phone, '− Reduce', '5', 'Damaged crate');
  await phone.offline(false);
  await phone.see('There is no stock to reduce.');

  // The server changes the stock, but its reply gets lost.
  await sandbox.fault({ path: '/raw-materials/*/adjust-stock', drop: 'after' });
  await adjust(phone, '+ Add stock', '1,000', 'Market delivery');
  await phone.see('1000 pieces');
  await eventually(async () => assert.equal((await sandbox.requests(ADJUST)).length, 3), 20_000);
  await phone.see('+1000 pcs');
  await phone.see('1000 pieces');
  assert.deepEqual(await books(stage, LEMON, 'Market delivery'), { stock: 1000, times: 1 });

  // Hours without a network: the waste shows at once, and reaches the books later.
  await phone.offline(true);
  await adjust(phone, '− Reduce', '12', 'Spoilage: mould');
  await phone.see('988 pieces');
  await phone.offline(false);
  await eventually(
    async () => assert.deepEqual(await books(stage, LEMON, 'Spoilage: mould'), { stock: 988, times: 1 }),
    30_000,
  );
  await phone.see('−12 pcs');

  // A list that is less than 5 seconds old isn't read again. So the tablet looks first, and the phone goes back to its list
  // afterwards.
  await openIngredients(tablet);
  await tablet.type(SEARCH, 'lemon');
  await tablet.see('988 pieces');
  await phone.tap('Go back');
  await phone.see('1 shown');
  await phone.tap('Back');
  await phone.see('In stock');
  await phone.seeNo('Blocked');
});

journey('a till learns what was sold out and brought in elsewhere', async ({ sandbox, openApp }) => {
  const elsewhere = await signInElsewhere(sandbox, 'owner');
  await elsewhere('PUT', `/raw-materials/${LEMON}`, { currentStock: 100 });
  const app = await openApp({ as: 'cashier' });
  const findLime = async () => {
    await app.type('Search items or SKU…', 'lime');
    await app.see('the end · 1 item');
  };
  await findLime();
  await elsewhere('PUT', `/raw-materials/${LEMON}`, { currentStock: 0 });
  await addDish(app, 'Fresh Lime Soda');
  await reviewOrder(app);
  await inSheet(app, 'Collect ₹63').click();
  await app.tap('OK');
  await app.tap('Close');
  await findLime();
  await app.see('Blocked');

  await elsewhere('PUT', `/raw-materials/${LEMON}`, { currentStock: 100 });
  const tab = (name: string) => app.page.getByRole('button', { name, exact: true });
  await tab('Orders').click();
  await app.page.clock.setSystemTime(Date.now() + 11 * 60_000);
  await tab('Billing').click();
  await findLime();
  await app.see('In stock');
});

journey('beside a list of low stock stays what somebody works on', async (stage) => {
  const app = await stage.openApp({ as: 'owner', size: 'tablet' });
  await stage.sandbox.fault({ path: '/raw-materials', times: 2, status: 500 });
  await app.tap('Menu');
  await app.tap('Ingredients');
  await app.tap('Retry');
  await app.page.getByRole('button', { name: /^Low Stock/ }).click();
  await app.type(SEARCH, 'tomato');
  await app.see('Minimum threshold: 10 kg');
  await adjust(app, '+ Add stock', '20,5', 'Market delivery');
  await app.see('0 shown');
  await app.see('22.5 kg');
  await adjust(app, '+ Add stock', '1', 'One more crate');
  await app.see('23.5 kg');
});

journey('an ingredient is made, measured in another unit and given up', async (stage) => {
  const app = await stage.openApp({ as: 'owner' });
  await openIngredients(app);
  await app.tap('Add ingredient');
  await app.type('Name (English)', 'Saffron Threads');
  await app.type('Opening stock', '0,250');
  await app.type('Minimum threshold', 'some');
  await app.tap('Save changes');
  await app.see('Enter a valid minimum threshold');
  await app.tap('OK');
  await app.type('Minimum threshold', '1,000');
  await app.tap('Save changes');
  await app.type(SEARCH, 'threads');
  await app.tap('Adjust');
  await app.see('0.25 kg');
  await app.see('Minimum threshold: 1000 kg');

  await app.tap('Edit');
  await app.type('Unit', 'grams');
  await app.tap('Save changes');
  await app.see('0.25 kg → 0.25 grams');
  await app.tap('Change unit');
  await app.see('0.25 grams');
  const [edit] = await stage.sandbox.requests({ method: 'PUT', path: '/raw-materials/*' });
  assert.deepEqual(edit?.body, { unit: 'grams' });

  await app.tap('Delete');
  await app.page.getByRole('dialog').getByText('Delete', { exact: true }).click();
  await app.see('0 shown');
});

/*
 * Drives the app on a small phone while a sandboxed server answers it, and compares what the
 * screen says with what the server has stored. The first journey breaks off the saving of a recipe
 * at several points and reads the mappings after each attempt. The second changes stock settings
 * from two sessions in turn and checks that neither overwrites the other.
 */
import assert from 'node:assert/strict';
import type { RestaurantSettings } from '@sandbox/restaurant/types';
import type { Mapping, Material } from '@sandbox/stock/types';
import { journey, type Stage } from '../harness';
import { signInElsewhere } from '../harness/people';

const DISH = '5a0500000000000000000007';

/** By the server's books: the quantity of each ingredient. */
async function recipeOf({ sandbox }: Stage, dish: string) {
  // Mappings hold only the ids of materials, so both lists are needed. Two mappings of one
  // ingredient would end up under a single key, with the later quantity.
  const mappings = await sandbox.control<Mapping[]>('GET', 'data/mappings');
  const materials = await sandbox.control<Material[]>('GET', 'data/materials');
  const nameOf = (id: string) => materials.find(({ _id }) => _id === id)?.name;
  return Object.fromEntries(
    mappings
      .filter(({ menuItemId }) => menuItemId === dish)
      .map(({ rawMaterialId, quantity }) => [nameOf(rawMaterialId), quantity]),
  );
}

journey('an ingredient is replaced, though each request fails once', async (stage) => {
  const { sandbox, openApp } = stage;
  const app = await openApp({ as: 'owner', size: 'smallPhone' });
  await app.tap('Menu');
  // While the mappings can't be loaded, the page doesn't know the recipes. It has to offer a retry
  // and mustn't claim that ingredients are missing.
  await sandbox.fault({ path: '/ingredient-mappings', status: 500, times: 0 });
  await app.tap('Menu recipes');
  await app.see('Retry');
  await app.seeNo('Missing ingredients');
  await sandbox.control('DELETE', 'faults');
  await app.tap('Retry');
  await app.see('Recipe coverage 47%');
  const state = await app.page.getByText('Missing ingredients').first().boundingBox();
  assert.ok(state!.height < 20, 'the state of a recipe takes one line');
  await app.type('Search dishes, categories…', 'paneer butter');
  await app.see('Recipe cost ₹58 · Selling ₹260');
  await app.tap('Recipe complete');

  await app.type('Search ingredients to add…', 'milk');
  await app.tap('Milk');
  await app.type('Milk', 'a cup');
  await app.tap('Save changes');
  await app.see('Milk: enter the quantity as a number, such as 0.25.');
  await app.tap('OK');
  // A decimal comma counts as a point: the books show 0.05 at the end.
  await app.type('Milk', '0,05');
  await app.tap('Remove Cream');
  await app.see('₹55.20');

  // Milk is added before Cream is removed. If the first request fails, the recipe is unchanged; if
  // the removal fails, the dish has both for a while, but never lacks an ingredient it had.
  await sandbox.fault({ path: '/ingredient-mappings', status: 500 });
  await app.tap('Save changes');
  await app.tap('OK');
  assert.deepEqual(await recipeOf(stage, DISH), { Paneer: 0.15, Tomato: 0.1, Cream: 0.03 });
  // This one save has to use up both failures, since the next must succeed.
  await sandbox.fault({ method: 'DELETE', path: '/ingredient-mappings/*', status: 502, times: 2 });
  await app.tap('Save changes');
  await app.tap('OK');
  assert.deepEqual(await recipeOf(stage, DISH), { Paneer: 0.15, Tomato: 0.1, Cream: 0.03, Milk: 0.05 });
  await app.tap('Save changes');
  await app.see('Recipe saved');
  await app.see('Recipe cost ₹55 · Selling ₹260');
  assert.deepEqual(await recipeOf(stage, DISH), { Paneer: 0.15, Tomato: 0.1, Milk: 0.05 });
});

journey(
  'the owner sets how stock is kept, and is asked before he gives it up',
  async ({ sandbox, openApp }) => {
    const elsewhere = await signInElsewhere(sandbox, 'owner');
    const stockSettings = async () => {
      const { data } = await elsewhere<{ data: { settings: RestaurantSettings } }>('GET', '/restaurant');
      const { rawMaterialManagement, dhabaMode, autopilot } = data.settings;
      return { ...rawMaterialManagement, dhabaMode, ...autopilot };
    };
    const before = await stockSettings();
    const app = await openApp({ as: 'owner', size: 'smallPhone' });
    await app.tap('Menu');
    await app.tap('Inventory settings');
    await app.see('Dhaba mode');
    // The page was opened before this change and still holds the old value. Its own save mustn't
    // write that back.
    await elsewhere('PUT', '/restaurant', { settings: { autopilot: { autoHideOutOfStock: true } } });
    await app.tap('Dhaba mode');
    await app.tap('Save changes');
    await app.see('Inventory settings saved');
    // Dhaba mode also switches the blocking of items off.
    const changed = { ...before, dhabaMode: true, autoBlockItems: false, autoHideOutOfStock: true };
    assert.deepEqual(await stockSettings(), changed);

    await app.tap('Stock deduction enabled');
    await app.tap('Save changes');
    await app.see('Switch stock deduction off?');
    await app.tap('Cancel');
    assert.deepEqual(await stockSettings(), changed);
    await app.tap('Save changes');
    await app.tap('Switch off');
    await app.see('Inventory settings require admin access.');
    assert.deepEqual(await stockSettings(), { ...changed, enabled: false });
  },
);

import assert from 'node:assert/strict';
import type { Dish } from '@sandbox/menu/types';
import { type App, eventually, journey, type Sandbox } from '../harness';
import { addPhoto } from '../harness/cashier';

async function openMenu(app: App): Promise<void> {
  await app.tap('Menu');
  await app.tap('Menu manage');
  await app.see('73 items');
}

/** A button of a dish's card. */
const buttonOf = (app: App, dish: string, label: string) =>
  app.page.locator(`[aria-label^="${dish}, "] ~ * [aria-label="${label}"]`);

async function edit(app: App, dish: string, field: string, text: string): Promise<void> {
  await buttonOf(app, dish, 'Edit item').click();
  await app.type(field, text);
  await app.tap('Save changes');
  await app.see('Item updated');
  await app.see('Search dishes, categories…');
}

/** The dishes of a category in the server's books, in their order. */
async function booksOf(sandbox: Sandbox, category: string): Promise<Dish[]> {
  const dishes = await sandbox.control<Dish[]>('GET', 'data/dishes');
  return dishes
    .filter((dish) => dish.category === category)
    .sort(
      (one, other) =>
        (one.sortOrder ?? 999_999) - (other.sortOrder ?? 999_999) || one.name.localeCompare(other.name),
    );
}

const names = (dishes: Dish[]) => dishes.map(({ name }) => name);

journey('two tablets with old menus change a dish in turn, and nothing is lost', async (stage) => {
  const { sandbox } = stage;
  const [owner, admin] = await Promise.all([
    stage.openApp({ as: 'owner', size: 'tablet' }),
    stage.openApp({ as: 'admin', size: 'tablet' }),
  ]);
  await Promise.all([openMenu(owner), openMenu(admin)]);
  for (const app of [owner, admin]) await app.type('Search dishes, categories…', 'soup');
  assert.deepEqual(names(await booksOf(sandbox, 'Soups')), [
    'Pepper Rasam',
    'Sweet Corn Soup',
    'Tomato Shorba',
  ]);
  for (const app of [owner, admin]) {
    await app.tap('Clear search');
    await app.tap('Soups');
  }

  // All three dishes have the same place, 100, so moving one has to give each a place of its own.
  await buttonOf(owner, 'Tomato Shorba', 'Pin to top').click();
  await owner.see('Display order updated');
  await edit(owner, 'Sweet Corn Soup', 'Price (₹)', '135');

  // The admin's screen still shows the earlier prices and places: saving must not bring them back.
  await buttonOf(admin, 'Sweet Corn Soup', 'In stock').click();
  await buttonOf(admin, 'Sweet Corn Soup', 'Move up').click();
  await admin.see('Display order updated');
  await edit(admin, 'Tomato Shorba', 'Item name', 'Tomato Shorba Special');
  await buttonOf(owner, 'Pepper Rasam', 'In stock').click();

  await eventually(async () => {
    const soups = await booksOf(sandbox, 'Soups');
    assert.deepEqual(
      soups.map(({ name, price, isAvailable }) => [name, price, isAvailable]),
      [
        ['Tomato Shorba Special', 110, true],
        ['Sweet Corn Soup', 135, false],
        ['Pepper Rasam', 90, false],
      ],
    );
  });
  await eventually(async () => {
    const cards = await admin.page.locator('[aria-label$=", SOUPS"]').all();
    assert.deepEqual(await Promise.all(cards.map((card) => card.getAttribute('aria-label'))), [
      'Tomato Shorba Special, SOUPS',
      'Sweet Corn Soup, SOUPS',
      'Pepper Rasam, SOUPS',
    ]);
  });
});

journey('a new dish with a photo is one dish, though its replies are lost', async (stage) => {
  const { sandbox } = stage;
  const app = await stage.openApp({ as: 'owner', size: 'smallPhone' });
  await openMenu(app);
  await app.tap('Add new item');
  await addPhoto(app);
  await app.type('Item name', 'Dal Bukhara');
  await app.type('Price (₹)', '280');
  await app.type('Category', 'Chef’s Corner');

  // The app sends the photo as a file and then as text. Both replies get lost, but the server has the dish.
  await sandbox.fault({ method: 'POST', path: '/menu', drop: 'after', times: 0 });
  await app.tap('Create item');
  await app.see('Menu creation failed');
  await sandbox.control('DELETE', 'faults');
  await app.tap('OK');
  await app.type('Price (₹)', '290');
  await app.page.getByRole('button', { name: 'Create item' }).dblclick();
  await app.see('Item created');
  await app.see('74 items');

  const made = await booksOf(sandbox, 'Chef’s Corner');
  assert.deepEqual(
    made.map(({ name, price, isVeg }) => [name, price, isVeg]),
    [['Dal Bukhara', 290, true]],
  );
  assert.match(made[0]?.image ?? '', /^\/uploads\/menu\//);

  await app.type('Search dishes, categories…', 'bukhara');
  await buttonOf(app, 'Dal Bukhara', 'Edit item').click();
  await app.tap('Remove photo');
  await app.tap('Save changes');
  await app.see('Item updated');
  await eventually(async () => {
    assert.equal((await booksOf(sandbox, 'Chef’s Corner'))[0]?.image, undefined);
  });
  await buttonOf(app, 'Dal Bukhara', 'Delete item').click();
  await app.tap('Delete');
  await app.see('73 items');
});

journey(
  'what is changed without a network is there after a restart, and reaches the server once',
  async (stage) => {
    const { sandbox } = stage;
    const app = await stage.openApp({ as: 'owner' });
    await openMenu(app);
    // A double tap on "Cancel" must not also open the dish that lies below the question.
    await app.page.getByLabel('Delete item', { exact: true }).first().click();
    await app.find('Cancel').dblclick();
    await app.tap('Manage');
    await app.see('Thali');
    await app.offline(true);
    await app.type('Enter category name', ' Kebabs ');
    await app.page.getByRole('button', { name: 'Add', exact: true }).dblclick();
    await app.see('Changes will sync');
    await app.see('Kebabs');
    await app.tap('Delete category Thali');
    await app.tap('Delete');
    await app.seeNo(/^Thali$/);

    await app.page.getByLabel(/back$/i).filter({ visible: true }).click();
    await app.type('Search dishes, categories…', 'masala chai');
    await buttonOf(app, 'Masala Chai', 'In stock').click();
    await app.tap('Clear search');
    await buttonOf(app, 'Cola Can', 'Move down').click();
    await app.tap('Add new item');
    await app.type('Item name', 'Galouti Kebab');
    await app.type('Price (₹)', '320');
    await app.type('Category', 'Kebabs');
    await app.tap('Create item');
    await app.see('Waiting for the network');
    await app.see('Galouti Kebab');

    await app.restart();
    await openMenu(app);
    await app.see('Galouti Kebab');
    await app.type('Search dishes, categories…', 'masala chai');
    assert.equal(await buttonOf(app, 'Masala Chai', 'In stock').getAttribute('aria-checked'), 'false');
    await app.tap('Manage');
    await app.see('Kebabs');
    await app.seeNo(/^Thali$/);

    await app.offline(false);
    await eventually(async () => {
      assert.deepEqual(names(await booksOf(sandbox, 'Kebabs')), ['Galouti Kebab']);
      const categories = await sandbox.control<{ name: string }[]>('GET', 'data/categories');
      assert.equal(categories.filter(({ name }) => name === 'Kebabs').length, 1);
      assert.equal(categories.filter(({ name }) => name === 'Thali').length, 0);
      assert.deepEqual(names(await booksOf(sandbox, 'Beverage')), ['Water Bottle', 'Cola Can']);
      const chai = (await booksOf(sandbox, 'Beverages')).find(({ name }) => name === 'Masala Chai');
      assert.deepEqual([chai?.isAvailable, chai?.price], [false, 30]);
    }, 30_000);
    await app.restart();
    await app.tap('Menu');
    await app.tap('Menu manage');
    await app.see('74 items');
  },
);

/*
 * Drives the menu routes through a bench that is opened anew before each test. Requests go out as
 * numbered accounts: 4 may manage the menu, while 6 is refused a change of price. `bench.nobody`
 * calls the sandbox's own routes to reset or patch data, and `bench.world` puts records straight
 * into the store, past the checks of the routes. Expected numbers lean on the rows of
 * `sampleDishes`, so adding or moving a row there changes results here.
 */
import { createBitmap } from '@/paper/bitmap';
import { encodePng } from '@/paper/png';
import { mainRestaurantId, seedId } from '../core/seeding';
import { type Bench, openBench } from '../testing/bench';
import { blankDish } from './blankDish';

let bench: Bench;
beforeEach(async () => {
  bench = await openBench();
});

const menu = async (query = '') => (await bench.as(6).get(`/menu?${query}`)).body;
const names = async (query = '') => (await menu(query)).data.map(({ name }: { name: string }) => name);
/**
 * Gives undefined when the dish isn't on the page that came back, which the tests of hidden dishes
 * rely on.
 */
const dishNamed = async (name: string, query = '') =>
  (await menu(query)).data.find((dish: { name: string }) => dish.name === name);

test('dishes come in the order of the menu, page by page', async () => {
  const all = await names();
  // Malai Kulfi leads through its sort order of -1, and Festival Thali, which has no place of its
  // own, comes last.
  expect([all[0], all[1], all.at(-1)]).toEqual(['Malai Kulfi', 'Paneer Tikka', 'Festival Thali']);
  await bench.nobody.post('/__sandbox/reset', { extraDishes: 230 });
  const { data, pagination } = await menu('page=5&limit=50');
  // The sample has 73 dishes, so 230 more make 303, and 303 / 50 rounds up to 7 pages.
  expect(pagination).toEqual({ page: 5, pages: 7, total: 303 });
  expect(data).toHaveLength(50);
  // Two pages of 200 hold 200 and 103 dishes. The Set only reaches 303 when no dish is repeated or
  // lost between pages.
  expect(new Set([...(await names('page=1&limit=200')), ...(await names('page=2&limit=200'))]).size).toBe(
    303,
  );
});

test.each(['Beverage', 'beverages', ' BEVERAGES '])(
  'the category "%s" holds both spellings',
  async (category) => {
    const found = await names(`category=${encodeURIComponent(category)}`);
    expect(found).toEqual(expect.arrayContaining(['Masala Chai', 'Cola Can']));
    // Five dishes belong to sample category 6 and two to category 7; `categoryKey` drops the final
    // "s", so one question finds both groups.
    expect(found).toHaveLength(7);
  },
);

test('a save changes only what it sends', async () => {
  const path = `/menu/${seedId('dishes', 27)}`;
  // The price goes in as text and comes back as a number, while null for `isVeg` has to survive as
  // null and not turn into false.
  const { data } = (await bench.as(4).put(path, { price: '65.5', isVeg: null })).body;
  expect(data).toMatchObject({
    name: 'Gulab Jamun',
    description: 'Two pieces, warm',
    price: 65.5,
    isVeg: null,
  });
  // Sending values that the dish already has must leave `updatedAt` alone.
  const again = (await bench.as(4).put(path, { price: 65.5, isAvailable: true })).body.data;
  expect(again.updatedAt).toBe(data.updatedAt);
  // This number means "no place of its own", so the member vanishes instead of being stored as
  // 999999.
  expect((await bench.as(4).put(path, { sortOrder: 999_999 })).body.data).not.toHaveProperty('sortOrder');
  for (const broken of [{ price: -1 }, { name: ' ' }, { price: 'cheap' }]) {
    expect((await bench.as(4).put(path, broken)).status).toBe(400);
  }
});

test('a new category arises with its first dish, and renaming it renames its dishes', async () => {
  const dish = { name: 'Poha', price: 60, category: 'Breakfast' };
  await bench.as(4).post('/menu', dish);
  await bench.as(4).post('/menu', { ...dish, name: 'Upma', category: ' breakfast' });
  const { data: categories } = (await bench.as(4).get('/menu/categories')).body;
  // The sample brings 16 categories. " breakfast" differs from "Breakfast" only in case and a
  // space, so both dishes share the one new category.
  expect(categories).toHaveLength(17);
  const { _id } = categories.at(-1);
  // Another category has this name already, and the difference in case doesn't make it a new one.
  expect((await bench.as(4).put(`/menu/categories/${_id}`, { name: 'desserts' })).status).toBe(409);
  await bench.as(4).put(`/menu/categories/${_id}`, { name: 'Morning' });
  expect((await names('category=Morning')).sort()).toEqual(['Poha', 'Upma']);
  await bench.as(4).delete(`/menu/categories/${_id}`);
  // Dishes hold the name of their category and not its id, so they can still be found by it after
  // the category is gone.
  expect(await names('category=Morning')).toHaveLength(2);

  // A save sends the old name back, which must not bring the category to life again.
  const { _id: poha } = await dishNamed('Poha');
  await bench.as(4).put(`/menu/${poha}`, { price: 70, category: 'Morning' });
  expect((await bench.as(4).get('/menu/categories')).body.data).toHaveLength(16);
  // The price of 70 comes from the save before, which shows that moving a dish touches nothing
  // else.
  const { data } = (await bench.as(4).put(`/menu/${poha}`, { category: 'Uncategorized' })).body;
  expect(data).toMatchObject({ price: 70, category: '' });
});

// The last three names begin with "Bar" and still belong to the kitchen, so a match on the first
// letters alone would fail here.
test.each([
  ['Bar', 'bar'],
  ['COLD  DRINKS', 'bar'],
  ['Sweets & Mithai', 'dessert'],
  ['Barbecue', 'kitchen'],
  ['Bar-B-Q', 'kitchen'],
  ['Barfi', 'kitchen'],
])('what is in the category "%s" is made at this station: %s', async (category, station) => {
  // Somebody has made the category, with a dish, before the server went by names.
  const { restaurantId } = bench.world.categories.insert({ restaurantId: mainRestaurantId, name: category });
  // Inserted past the routes, this dish never went through `placeInMenu`, so its station has to be
  // worked out when it is read.
  bench.world.dishes.insert({ ...blankDish, restaurantId, name: 'Old One', price: 50, category });
  await bench.as(4).post('/menu', { name: 'New One', price: 50, category });
  const made = [await dishNamed('Old One'), await dishNamed('New One')];
  const sale = { orderType: 'counter', items: made.map(({ _id }) => ({ menuItem: _id, quantity: 1 })) };
  const { items } = (await bench.as(5).post('/orders', sale)).body.data;
  const { data: categories } = (await bench.as(4).get('/menu/categories')).body;
  // Five stations are compared: those of two dishes, two order items and the category itself.
  expect([...made, ...items, categories.at(-1)].map(({ kitchenStation }) => kitchenStation)).toEqual(
    Array(5).fill(station),
  );

  // Its own station wins, and its dishes keep it when it is deleted.
  const { _id } = categories.at(-1);
  // For as long as the category exists its station is looked up there; the delete below has to
  // copy "dessert" to the dishes, or it would be lost.
  await bench.nobody.patch(`/__sandbox/data/categories/${_id}`, { kitchenStation: 'dessert' });
  await bench.as(4).delete(`/menu/categories/${_id}`);
  expect((await dishNamed('Old One')).kitchenStation).toBe('dessert');
});

test('a new name has no Hindi one yet, and an empty description keeps the old one', async () => {
  const path = `/menu/${seedId('dishes', 27)}`;
  const { data } = (await bench.as(4).put(path, { name: 'Gulab Jamun', description: '' })).body;
  expect(data).toMatchObject({ nameHi: 'गुलाब जामुन', description: 'Two pieces, warm' });
  expect((await bench.as(4).put(path, { name: 'Jamun' })).body.data.nameHi).toBe('');
});

test('everybody may tell that a dish ran out, and change nothing else', async () => {
  const path = `/menu/${seedId('dishes', 5)}`;
  // The name and the price are dropped without an error because `isAvailable` comes along; the
  // request below lacks it and gets 403.
  const { body } = await bench.as(6).put(path, { name: 'Dal', price: 1, isAvailable: false });
  expect(body.data).toMatchObject({ name: 'Dal Tadka', price: 180, isAvailable: false });
  expect((await bench.as(6).put(path, { price: 1 })).status).toBe(403);
});

test('a photo weighs like one and comes from an address of its own, and one is broken', async () => {
  await bench.nobody.post('/__sandbox/reset', { extraDishes: 1 });
  // The extra dish is made from the first row: its name and SKU get the number 1 at the end, and
  // price and sizes are the same.
  const [first, copy] = [await dishNamed('Paneer Tikka'), await dishNamed('Paneer Tikka 1')];
  expect(copy).toMatchObject({
    sku: 'PT1',
    price: first.price,
    variants: [{ name: 'Full' }, { name: 'Half' }],
  });
  expect(copy.image).not.toBe(first.image);
  const photo = await bench.app.inject(copy.image);
  expect(photo.headers['content-type']).toBe('image/png');
  expect(photo.rawPayload.length).toBeGreaterThan(100_000);
  expect((await bench.app.inject((await dishNamed('Pani Puri')).image)).statusCode).toBe(404);
});

test('a photo comes inside JSON, replaces the old one and can be removed', async () => {
  const path = `/menu/${seedId('dishes', 1)}`;
  const imageData = Buffer.from(encodePng(createBitmap(1, 1))).toString('base64');
  const { data } = (await bench.as(4).put(path, { imageData, imageMime: 'image/jpeg' })).body;
  // The request claims JPEG, but the type is read from the bytes, so the file is stored and served
  // as PNG.
  expect(data.image).toMatch(/^\/uploads\/menu\/.+\.png$/);
  expect((await bench.app.inject(data.image)).headers['content-type']).toBe('image/png');
  // The new photo has another address, and the old file must be gone from the store.
  expect((await bench.app.inject('/uploads/menu/1.png')).statusCode).toBe(404);
  const broken = await bench.as(4).put(path, { imageData: 'bm8gcGljdHVyZQ==' });
  expect(broken).toMatchObject({ status: 500, body: { message: 'Image processing failed' } });
  expect((await bench.as(4).put(path, { clearImage: true })).body.data).not.toHaveProperty('image');
});

test('missing ingredients block a dish, or hide it until they are back', async () => {
  const settings = (change: object) =>
    bench.nobody.patch(`/__sandbox/data/restaurants/${mainRestaurantId}`, { settings: change });
  const pulp = (currentStock: number) =>
    bench.nobody.patch(`/__sandbox/data/materials/${seedId('materials', 13)}`, { currentStock });
  // Only `pos=0` makes the route work out the state of the ingredients; account 6 doesn't manage
  // the menu, so hidden dishes are missing from its reply.
  const shake = () => dishNamed('Mango Shake', 'pos=0');

  expect(await shake()).toMatchObject({ ingredientBlocked: true, blockedReason: 'Insufficient Mango Pulp' });
  expect(await dishNamed('Mango Shake', 'pos=1')).not.toHaveProperty('ingredientBlocked');
  // 1000 is enough to lift the block but still counts as low, so a reason stays although the dish
  // can be sold.
  await pulp(1000);
  expect(await shake()).toMatchObject({ ingredientBlocked: false, blockedReason: 'Low Mango Pulp' });

  await settings({ autopilot: { autoHideOutOfStock: true } });
  await pulp(0);
  expect(await shake()).toBeUndefined();
  const managed = (await bench.as(4).get('/menu?pos=0')).body.data;
  expect(managed.map(({ name }: { name: string }) => name)).toContain('Mango Shake');
  await pulp(5000);
  expect(await shake()).toBeDefined();

  await settings({ autopilot: { autoShowWhenStockAdded: false } });
  await pulp(0);
  // This read does more than check: the route stores `hiddenForStock` while it lists. Without it
  // the dish wouldn't be marked as hidden before the stock comes back, and the next expectation
  // would fail.
  expect(await shake()).toBeUndefined();
  await pulp(5000);
  expect(await shake()).toBeUndefined();
  // Saving `isAvailable: true` clears `hiddenForStock`, the way back when dishes don't return by
  // themselves.
  await bench.as(4).put(`/menu/${seedId('dishes', 25)}`, { isAvailable: true });
  expect(await shake()).toBeDefined();

  await pulp(0);
  await settings({ dhabaMode: true });
  expect(await shake()).not.toHaveProperty('ingredientBlocked');
});

/*
 * Covers stock corrections, raw materials, master records and the ingredient library. Most tests
 * go through the HTTP routes of a bench opened anew before each test, so the numbers they expect
 * start from the seeded data and not from an earlier test. Within a test the order matters, since
 * each request builds on the stock, records or installation that the ones before it left. The last
 * group calls the matching functions directly, with small items of its own.
 */
import { seedId } from '../core/seeding';
import { type Bench, openBench } from '../testing/bench';
import { bestMatch, reorderLevelIn } from './matching';
import type { LibraryItem } from './types';

let bench: Bench;
beforeEach(async () => {
  bench = await openBench();
});

const material = (number: number) => seedId('materials', number);
const movementsOf = async (id: string) =>
  (await bench.as(4).get(`/raw-materials/${id}/transactions?limit=5`)).body.data;
/**
 * Goes through the sandbox's controls instead of the app's own routes, to give a case a known
 * stock to start from.
 */
const setStock = (number: number, currentStock: number) =>
  bench.nobody.patch(`/__sandbox/data/materials/${material(number)}`, { currentStock });

// The reason decides the type of a movement, but only for reductions: "Damaged" stays an
// adjustment when stock is added. A waste reason may be followed by a colon and details, whereas a
// longer word that merely starts like one, "Expiredish", doesn't count. Taking 25 from 10 stops at
// 0.
test.each([
  ['add', 2.5, undefined, 'ADJUSTMENT', 'Stock added manually', 12.5],
  ['reduce', 0.1, 'Counted again', 'ADJUSTMENT', 'Counted again', 9.9],
  ['reduce', 4, 'Expired', 'WASTAGE', 'Expired', 6],
  ['reduce', 4, 'Kitchen waste: burnt', 'WASTAGE', 'Kitchen waste: burnt', 6],
  ['reduce', 4, 'Expiredish', 'ADJUSTMENT', 'Expiredish', 6],
  ['add', 4, 'Damaged', 'ADJUSTMENT', 'Damaged', 14],
  ['reduce', 25, undefined, 'ADJUSTMENT', 'Stock reduced manually', 0],
])('to %s %d of 10 kg with the reason %s', async (type, quantity, reason, movementType, text, newStock) => {
  await setStock(1, 10);
  const path = `/raw-materials/${material(1)}/adjust-stock`;
  const { data } = (await bench.as(4).post(path, { type, quantity, reason })).body;
  expect(data.currentStock).toBe(newStock);
  // The movement holds what really changed, so the reduction by 25 is written down as 10. Rounding
  // is needed because 9.9 - 10 isn't exactly -0.1 in floating point. The newest movement comes
  // first in the list.
  expect((await movementsOf(material(1)))[0]).toMatchObject({
    type: movementType,
    quantity: Number(Math.abs(newStock - 10).toFixed(6)),
    previousStock: 10,
    newStock,
    reason: text,
    changedBy: { name: 'Kavita Rane' },
  });
});

test('where nothing is left, nothing is taken or written down', async () => {
  // This material has no stock in the seeded data, which is what the refusal depends on.
  const before = await movementsOf(material(13));
  const reduction = { type: 'reduce', quantity: 1 };
  const { status, body } = await bench.as(4).post(`/raw-materials/${material(13)}/adjust-stock`, reduction);
  expect([status, body.message]).toEqual([409, 'There is no stock to reduce.']);
  expect(await movementsOf(material(13))).toEqual(before);
});

test('a material writes down its first stock and each correction, and leaves its traces behind', async () => {
  const manager = bench.as(4);
  const fresh = { name: ' Jaggery ', unit: 'kg', category: 'GROCERY', currentStock: 5 };
  const { data } = (await manager.post('/raw-materials', fresh)).body;
  // The same name in other letters and without the spaces around it is still a duplicate.
  expect((await manager.post('/raw-materials', { ...fresh, name: 'JAGGERY' })).status).toBe(409);
  await manager.put(`/raw-materials/${data._id}`, { currentStock: 3 });
  // Changes no stock, so it adds no third movement below. It does lift the threshold to 4, above
  // the stock of 3, which puts Jaggery on the list of low stock.
  await manager.put(`/raw-materials/${data._id}`, { minThreshold: 4 });
  expect((await movementsOf(data._id)).map(({ reason }: { reason: string }) => reason)).toEqual([
    'Stock updated via edit',
    'Initial stock',
  ]);
  const low = (await manager.get('/raw-materials/low-stock')).body.data;
  const names = low.map(({ name }: { name: string }) => name);
  expect(names).toEqual(expect.arrayContaining(['Jaggery', 'Lemon', 'Mango Pulp', 'Water Bottle']));
  expect(names).toEqual(names.toSorted((one: string, other: string) => one.localeCompare(other)));
  for (const enough of ['Chicken', 'Milk', 'Spinach']) expect(names).not.toContain(enough);

  // The dish must have no other ingredients, as its list is expected to be empty once the material
  // is gone.
  const recipe = { menuItemId: seedId('dishes', 27), rawMaterialId: data._id };
  const first = await manager.post('/ingredient-mappings', { ...recipe, quantity: 0.1 });
  const second = await manager.post('/ingredient-mappings', { ...recipe, quantity: 0.2 });
  // The same dish and material again: the first mapping keeps its id and takes the new quantity.
  expect(second.body.data).toMatchObject({ _id: first.body.data._id, quantity: 0.2 });
  await manager.delete(`/raw-materials/${data._id}`);
  expect((await manager.get(`/ingredient-mappings/menu-item/${recipe.menuItemId}`)).body.data).toEqual([]);
  // The movements outlive the material and still know its name, here without the spaces it was
  // sent with.
  const [last] = (await manager.get('/raw-materials/transactions/all')).body.data;
  expect(last.rawMaterial.name).toBe('Jaggery');
});

test('default records come back once, and a name stands for one active record', async () => {
  const manager = bench.as(4);
  const names = async () =>
    (await manager.get('/inventory-masters/units?activeOnly=true')).body.data.map(
      ({ name }: { name: string }) => name,
    );
  const all = ['Gram', 'Kilogram', 'Litre', 'Millilitre', 'Piece'];
  // Units come sorted by name, so the first one is Gram.
  const [gram] = (await manager.get('/inventory-masters/units')).body.data;
  // The id exists, but under units: a record is found only under its own type.
  expect((await manager.delete(`/inventory-masters/brands/${gram._id}`)).status).toBe(404);
  await manager.delete(`/inventory-masters/units/${gram._id}`);
  expect(await names()).toEqual(all.slice(1));
  await manager.post('/inventory-masters/seed');
  // The second run has to find the Gram that the first one brought back, or the list below would
  // hold it twice.
  await manager.post('/inventory-masters/seed');
  expect(await names()).toEqual(all);
  // The first is refused for its name, which Piece already has in other letters, the second for
  // its missing code.
  expect((await manager.post('/inventory-masters/units', { name: 'piece', code: 'P' })).status).toBe(409);
  expect((await manager.post('/inventory-masters/units', { name: 'Dozen' })).status).toBe(400);
});

test('an optional field of a record can be cleared, one that it needs can not', async () => {
  const manager = bench.as(4);
  const [dairy] = (await manager.get('/inventory-masters/categories')).body.data.filter(
    ({ name }: { name: string }) => name === 'Dairy',
  );
  const path = `/inventory-masters/categories/${dairy._id}`;
  // An empty text and a null both clear a field, and the answer then leaves it out.
  const { data } = (await manager.put(path, { code: '', defaultGstPct: null })).body;
  expect(data).toEqual({ _id: dairy._id, name: 'Dairy', isActive: true });
  const [unit] = (await manager.get('/inventory-masters/units')).body.data;
  expect((await manager.put(`/inventory-masters/units/${unit._id}`, { code: '' })).status).toBe(400);
});

test('the library adds what is missing, once', async () => {
  const owner = bench.as(1);
  const library = '/inventory-masters/library';
  const install = async (body: object) =>
    (await owner.post(`${library}/install`, { businessType: 'restaurant', ...body })).body.data;
  const countMaterials = () => bench.world.materials.everything().length;

  // Paneer is among the seeded materials already, so only ghee is created.
  expect(
    (await owner.post(`${library}/import-selected`, { libraryKeys: ['ghee', 'paneer'] })).body.data,
  ).toEqual({
    createdIngredients: 1,
  });
  // Creates no materials, but still marks the library as installed, which is why the plain install
  // after it does nothing.
  expect(await install({ skipIngredients: true })).toMatchObject({ mastersOnly: true });
  // The 37 seeded materials and the ghee.
  expect(countMaterials()).toBe(38);
  expect(await install({})).toEqual({ alreadyInstalled: true });
  // The library has 40 items and this kind of business leaves none out. The restaurant keeps 15 of
  // them already, ghee included, so 25 are new, and 38 + 25 makes the 63 below.
  expect(await install({ force: true })).toMatchObject({ mastersOnly: false, ingredientsCreated: 25 });
  expect(await install({ force: true })).toMatchObject({ ingredientsCreated: 0 });
  expect(countMaterials()).toBe(63);

  // The first is matched with paneer, the second resembles nothing in the library and is skipped.
  const rawMaterialIds = [material(1), material(15)];
  expect((await owner.post(`${library}/apply-batch`, { rawMaterialIds })).body.data).toEqual({
    applied: 1,
    skipped: 1,
  });
  const { data } = (await owner.get(`/raw-materials/${material(1)}`)).body;
  expect(data).toMatchObject({ libraryKey: 'paneer', hsnCode: '0406', unit: 'kg', minThreshold: 10 });
  expect((await owner.get(`${library}/suggest?name=Cola`)).text).toBe('null');
});

describe('the library', () => {
  const item = (name: string, unitCode: LibraryItem['unitCode'] = 'KG', reorderLevel = 10) =>
    ({ name, unitCode, reorderLevel }) as LibraryItem;

  // Letter case doesn't matter. "Refined sunflower oil 5L" contains both Oil and Sunflower Oil,
  // and the longer name is expected. "Chilli" is only a part of two names, and again the longer
  // one is expected. Blank text matches nothing.
  test.each([
    ['Refined sunflower oil 5L', 'Sunflower Oil'],
    ['mustard OIL', 'Oil'],
    ['Chilli', 'Red Chilli Powder'],
    ['Cola', undefined],
    ['  ', undefined],
  ])('finds for "%s": %s', (text, expected) => {
    const items = ['Oil', 'Sunflower Oil', 'Green Chilli', 'Red Chilli Powder'].map((name) => item(name));
    expect(bestMatch(items, text)?.name).toBe(expected);
  });

  // 10 kg are 10,000 grams, and 2000 ml are 2 litres. Packets and pieces can't be worked out from
  // a weight, so the level is 0.
  test.each([
    ['kg', item('Paneer'), 10],
    ['grams', item('Paneer'), 10_000],
    ['liters', item('Mango Pulp', 'ML', 2000), 2],
    ['packet', item('Paneer'), 0],
    ['pieces', item('Paneer'), 0],
  ])('knows the reorder level in %s', (unit, of, expected) => {
    expect(reorderLevelIn(unit, of)).toBe(expected);
  });
});

/*
 * Checks how recipes turn into material needs, and how those needs are held against the stock.
 * Small builders make records with just the fields that matter, and the tests share one list of
 * recipes, so a changed quantity there shifts the expected figures below.
 */
import { ingredientCheck, materialNeeds, stockShortages } from './recipes';
import type { Mapping, Material } from './types';

const material = (_id: string, currentStock: number, more: Partial<Material> = {}) =>
  ({
    _id,
    name: _id,
    unit: 'kg',
    accuracyType: 'strict',
    allowAutoBlock: true,
    currentStock,
    minThreshold: 0,
    ...more,
  }) as Material;
const mapping = (menuItemId: string, rawMaterialId: string, quantity: number) =>
  ({ menuItemId, rawMaterialId, quantity }) as Mapping;

const recipes = [
  mapping('tikka', 'Paneer', 0.15),
  mapping('tikka', 'Butter', 0.01),
  mapping('curry', 'Paneer', 0.1),
  mapping('soup', 'Salt', 5),
];

test('portions of several dishes add up, without the traces of decimals', () => {
  // Paneer grows from 0.45 to 0.65 to 0.8 as the portions are added. Tea has no recipe and adds
  // nothing.
  const needs = materialNeeds(
    [
      { menuItemId: 'tikka', quantity: 3 },
      { menuItemId: 'curry', quantity: 2 },
      { menuItemId: 'tikka', quantity: 1 },
      { menuItemId: 'tea', quantity: 9 },
    ],
    recipes,
  );
  expect([...needs]).toEqual([
    ['Paneer', 0.8],
    ['Butter', 0.04],
  ]);
});

test('a shortage is told in words that clients can read', () => {
  const needs = new Map([
    ['Paneer', 3],
    ['Butter', 2],
    ['Salt', 9],
    ['Onion', 9],
  ]);
  // Butter has exactly what is needed, which is enough. Salt and onion are short, but each fails
  // one of the two conditions for blocking.
  const materials = [
    material('Paneer', 2),
    material('Butter', 2),
    material('Salt', 0, { accuracyType: 'approximate' }),
    material('Onion', 0, { allowAutoBlock: false }),
  ];
  expect(stockShortages(needs, materials)).toEqual(['Insufficient Paneer (need 3 kg, have 2 kg)']);
});

test.each([
  ['enough', 0.15, 0, { ingredientBlocked: false, blockedReason: null }],
  ['below the minimum', 5, 10, { ingredientBlocked: false, blockedReason: 'Low Paneer' }],
  ['too little for a portion', 0.14, 0, { ingredientBlocked: true, blockedReason: 'Insufficient Paneer' }],
])('a dish with %s of an ingredient', (_title, currentStock, minThreshold, expected) => {
  const check = ingredientCheck(
    [material('Paneer', currentStock, { minThreshold }), material('Butter', 1)],
    recipes,
  );
  expect(check('tikka')).toEqual(expected);
  // Salt isn't among the materials passed in, so it is skipped and can't block the soup.
  expect(check('soup')).toEqual({ ingredientBlocked: false, blockedReason: null });
});

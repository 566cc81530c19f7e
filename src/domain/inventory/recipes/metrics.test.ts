/*
 * Checks what dishes cost and earn by their recipes, and how a quantity typed in the recipe form
 * is read. Ingredients go through `readMaterial` first, so prices may be strings or
 * `$numberDecimal` objects as well as numbers. The largest test builds one small menu and passes
 * its metrics on to coverage, median and filters, so a wrong cost there shows in later checks too.
 */
import { readMaterial } from '../readMaterial';
import { lineQuantity } from './lines';
import {
  buildRecipeMetricsByMenuItem,
  computeMarginPct,
  computeRecipeCost,
  computeRecipeCoverage,
  matchesRecipeFilter,
  medianSellingPrice,
} from './metrics';

const material = (prices: object) => readMaterial({ _id: 'm1', ...prices });

test.each([
  ['by the unit', { costPerUnit: '12.5', lastPurchasePrice: 40 }, 12.5],
  ['as last bought', { costPerUnit: 0, lastPurchasePrice: { $numberDecimal: '40' } }, 40],
  ['unknown', {}, 0],
  ['below nothing', { costPerUnit: -3 }, 0],
])('an ingredient costs what it does %s', (_, prices, cost) => {
  expect(computeRecipeCost([{ rawMaterial: material(prices), quantity: 1 }])).toBe(cost);
});

test.each([
  [120, 45.5, 62],
  [200, 175, 13],
  [100, 135, -35],
  [0, 20, null],
  [100, 0, null],
])('a dish for %d that costs %d has a margin of %p', (price, cost, margin) => {
  expect(computeMarginPct(price, cost)).toBe(margin);
});

test('the menu by its recipes', () => {
  const mapping = (menuItemId: string, quantity: number, costPerUnit: number) => ({
    _id: '',
    menuItemId,
    quantity,
    rawMaterial: { ...material({ costPerUnit }), _id: `${menuItemId} ${costPerUnit}` },
  });
  const prices = new Map([
    ['tea', 20],
    ['thali', 300],
    ['kulfi', 75],
    ['water', 0],
  ]);
  // Has the id that `mapping('thali', 1, 180)` gives its ingredient, so its 200 replaces the 180:
  // (300 - 200) / 300 is 33%.
  const dearer = { ...material({ costPerUnit: 200 }), _id: 'thali 180' };
  const metrics = buildRecipeMetricsByMenuItem(
    prices,
    [mapping('tea', 0.25, 52), mapping('tea', 0.1, 30.33), mapping('thali', 1, 180), mapping('kulfi', 0, 9)],
    [dearer],
  );
  // 0.25 × 52 + 0.1 × 30.33 is 16.033, rounded to 16.03; of a price of 20 that leaves 19.85%,
  // shown as 20.
  expect(metrics.get('tea')).toEqual({
    ingredientCount: 2,
    recipeCost: 16.03,
    marginPct: 20,
    isComplete: true,
  });
  expect(metrics.get('thali')).toMatchObject({ recipeCost: 200, marginPct: 33 });
  // The kulfi's only ingredient has quantity 0 and the water has none, so both count as missing.
  expect(computeRecipeCoverage([...metrics.values()])).toEqual({
    total: 4,
    completed: 2,
    missing: 2,
    coveragePct: 50,
  });

  const median = medianSellingPrice([...prices.values()]);
  // The water's 0 is left out, so the middle is that of 20, 75 and 300.
  expect(median).toBe(75);
  const dishesOf = (filter: Parameters<typeof matchesRecipeFilter>[0]) =>
    [...prices].flatMap(([id, price]) =>
      matchesRecipeFilter(filter, price, metrics.get(id)!, median) ? id : [],
    );
  expect(dishesOf('MISSING')).toEqual(['kulfi', 'water']);
  expect(dishesOf('HIGH_REVENUE')).toEqual(['thali', 'kulfi']);
  expect(dishesOf('LOW_MARGIN')).toEqual(['tea', 'thali']);
  expect(medianSellingPrice([0])).toBe(0);
});

test.each([
  ['', 0],
  ['0,5', 0.5],
  ['1,000', 1000],
  ['half', null],
  ['-1', null],
])('"%s" in a recipe is %p', (quantity, meant) => {
  expect(lineQuantity({ rawMaterial: material({}), quantity })).toBe(meant);
});

/*
 * Checks when stock is low, how much to order and what comes first, together with the values,
 * usage and totals shown for it. Both modules are tested on the same ingredients because their
 * limits build on each other: `stockHealthStatus` and the order suggestions rely on
 * `isMaterialLowStock`.
 */
import { readMaterial } from './readMaterial';
import {
  computeHubStats,
  dailyUsageDisplay,
  daysOfStockRemaining,
  formatCompactInr,
  materialInventoryValue,
  stockFillPercent,
  stockHealthStatus,
} from './stockHealth';
import { buildPurchaseOrderSuggestions, isMaterialLowStock, suggestedReorderQuantity } from './stockRules';

const material = (members: object) => readMaterial({ _id: 'm', name: 'Paneer', unit: 'kg', ...members });

// After the ingredient come: is it low, its health, the bar's percent and the quantity to order.
// With 4 of 10, kg gets 6 missing plus a buffer of 5, so 11; pieces get a buffer of 10, so 16.
// "pcs" counts as pieces only if the ingredient is countable.
test.each([
  [{ currentStock: 10, minThreshold: 10 }, true, 'low', 69, 10],
  [{ currentStock: 11, minThreshold: 10 }, false, 'reorder_soon', 76, 10],
  [{ currentStock: 11.6, minThreshold: 10 }, false, 'healthy', 80, 10],
  [{ currentStock: 0.1, minThreshold: 10 }, true, 'low', 8, 15],
  [{ currentStock: 4, minThreshold: 10 }, true, 'low', 28, 11],
  [{ currentStock: 4, minThreshold: 10, unit: 'pieces' }, true, 'low', 28, 16],
  [{ currentStock: 4, minThreshold: 10, unit: 'pcs' }, true, 'low', 28, 11],
  [{ currentStock: 4, minThreshold: 10, unit: 'pcs', ingredientType: 'countable' }, true, 'low', 28, 16],
  [{ currentStock: 0 }, true, 'critical', 0, 1],
  [{ currentStock: { $numberDecimal: '3' } }, false, 'healthy', 100, 1],
  // Nobody has counted it yet.
  [{ minThreshold: 10 }, false, 'critical', 0, 1],
])('%j', (members, isLow, health, fill, order) => {
  const one = material(members);
  expect(isMaterialLowStock(one)).toBe(isLow);
  expect(stockHealthStatus(one)).toBe(health);
  // 10 / (10 × 1.45) is 69%. At 0.1 it would be 1%, which is raised to 8 so that the bar can be
  // seen.
  expect(stockFillPercent(one)).toBe(fill);
  expect(suggestedReorderQuantity(one)).toBe(order);
});

test('the most depleted is suggested first, and what is near its minimum too', () => {
  const stocks = [11, 12, 2, 0];
  const all = stocks.map((currentStock) =>
    material({ _id: `with ${currentStock}`, currentStock, minThreshold: 10 }),
  );
  // 'with 0' is left out although it is the most depleted. 12 is above the limit of 10 × 1.1,
  // while 11 just meets it.
  const suggested = buildPurchaseOrderSuggestions(all, new Set(['with 0']));
  expect(suggested.map((one) => [one.material._id, one.reason])).toEqual([
    ['with 2', 'low_stock'],
    ['with 11', 'near_min'],
  ]);
});

// For grams the average price is that of a kilogram: 120 / 1000 × 2500 is 300. It goes before the
// last price, which would give 325.
test.each([
  ['grams', { averagePurchasePrice: 120, lastPurchasePrice: 0.13 }, 300],
  ['grams', { lastPurchasePrice: 0.12 }, 300],
  ['ml', { costPerUnit: 0.12 }, 300],
  ['g', { averagePurchasePrice: 120 }, 300],
  ['kg', { averagePurchasePrice: 120 }, 300_000],
  ['kg', {}, 0],
])('2,500 in "%s" at %j are worth ₹%d', (unit, prices, value) => {
  expect(materialInventoryValue(material({ unit, currentStock: 2500, ...prices }))).toBeCloseTo(value);
});

// The suffix is chosen before rounding: 999.6 gets none and 99,999 stays in K.
test.each([
  [820.4, '₹820'],
  [999.6, '₹1,000'],
  [1_500, '₹1.5K'],
  [99_999, '₹100.0K'],
  [250_000, '₹2.50L'],
  [12_345_000, '₹1.23Cr'],
])('%d rupees in short are %s', (amount, text) => expect(formatCompactInr(amount)).toBe(text));

test('usage is what the record says, else that of the last week', () => {
  const used = material({ currentStock: 9 });
  expect(dailyUsageDisplay(used, 14)).toEqual({ daily: 2, display: '2 KG/day' });
  expect(dailyUsageDisplay(used)).toBeNull();
  // 9 / 2 is 4.5, rounded to 5; 9 / 100 would be 0 and is raised to 1; without any usage there is
  // no answer.
  expect([
    daysOfStockRemaining(used, 2),
    daysOfStockRemaining(used, 100),
    daysOfStockRemaining(used),
  ]).toEqual([5, 1, null]);
});

test('the totals of the hub', () => {
  expect(computeHubStats([])).toMatchObject({ totalItems: 0, healthScore: 100 });
  const stocks = [0, 5, 11, 50];
  const stats = computeHubStats(stocks.map((currentStock) => material({ currentStock, minThreshold: 10 })));
  // `LOW` is 2 because it also counts the ingredient at 0, which `lowStockCount` leaves to
  // `criticalCount`.
  expect(stats).toMatchObject({
    ...{ criticalCount: 1, lowStockCount: 1, reorderSoonCount: 1, healthyCount: 1, healthScore: 25 },
    categoryCounts: { ALL: 4, KITCHEN: 4, GROCERY: 0, READY_TO_SELL: 0, LOW: 2 },
  });
});

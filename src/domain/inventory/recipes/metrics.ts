/*
 * Adds up each dish's ingredients to a cost, sets it against the selling price, and sorts dishes
 * by the result. `buildRecipeMetricsByMenuItem` groups the mappings by dish and yields the metrics
 * that coverage and the filters then read. The median price is worked out apart and handed to
 * `matchesRecipeFilter` by the caller. Everything here is computed from the arguments, without
 * shared state.
 */
import { round2 } from '@/utils/money';
import type { RawMaterial } from '../types';
import type { IngredientMapping } from './api';

/* What a dish costs and earns by its recipe. */

export const RECIPE_LOW_MARGIN_PCT = 35;

/** Rupees for one of the ingredient's units; 0 when no price is known. */
export const resolveCostPerUnit = ({ costPerUnit, lastPurchasePrice }: RawMaterial): number =>
  Math.max(0, costPerUnit > 0 ? costPerUnit : lastPurchasePrice);

type Ingredient = Pick<IngredientMapping, 'rawMaterial' | 'quantity'>;

/**
 * Rounds once, after the sum, so that small amounts don't lose paise one by one. A negative
 * quantity adds nothing.
 */
export const computeRecipeCost = (ingredients: readonly Ingredient[]): number =>
  round2(
    ingredients.reduce(
      (sum, { rawMaterial, quantity }) => sum + Math.max(0, quantity) * resolveCostPerUnit(rawMaterial),
      0,
    ),
  );

/** In whole percent of the price; null where the dish or its ingredients have none. */
export const computeMarginPct = (price: number, cost: number): number | null =>
  price > 0 && cost > 0 ? Math.round(((price - cost) / price) * 100) + 0 : null;

export interface RecipeMetrics {
  ingredientCount: number;
  recipeCost: number;
  /**
   * Null also for a complete recipe whose ingredients have no known price. Below 0 when the dish
   * costs more than it brings: 135 at a price of 100 gives -35.
   */
  marginPct: number | null;
  isComplete: boolean;
}

/** By dish. Costs come from `materials`, which are newer than the ingredients in the mappings. */
export function buildRecipeMetricsByMenuItem(
  prices: ReadonlyMap<string, number>,
  mappings: readonly IngredientMapping[],
  materials: readonly RawMaterial[] = [],
): Map<string, RecipeMetrics> {
  const newest = new Map(materials.map((material) => [material._id, material]));
  const recipes = new Map<string, Ingredient[]>();
  for (const { menuItemId, rawMaterial, quantity } of mappings) {
    // A dish whose ingredients all have quantity 0 thus has no recipe and counts as missing.
    if (!menuItemId || quantity <= 0) continue;
    const recipe = recipes.get(menuItemId) ?? [];
    recipe.push({ quantity, rawMaterial: newest.get(rawMaterial._id) ?? rawMaterial });
    recipes.set(menuItemId, recipe);
  }
  // Goes by `prices`, not by the recipes: a dish without ingredients still gets its metrics, and
  // mappings of dishes that aren't in `prices` are dropped.
  return new Map(
    [...prices].map(([id, price]) => {
      const recipe = recipes.get(id) ?? [];
      const recipeCost = computeRecipeCost(recipe);
      const marginPct = computeMarginPct(price, recipeCost);
      return [id, { ingredientCount: recipe.length, recipeCost, marginPct, isComplete: recipe.length > 0 }];
    }),
  );
}

export function computeRecipeCoverage(dishes: readonly Pick<RecipeMetrics, 'isComplete'>[]) {
  const total = dishes.length;
  const completed = dishes.filter(({ isComplete }) => isComplete).length;
  const coveragePct = total > 0 ? Math.round((completed / total) * 100) : 0;
  return { total, completed, missing: total - completed, coveragePct };
}

/** Of the prices above 0; 0 without any. */
export function medianSellingPrice(prices: readonly number[]): number {
  // `filter` makes a new array, so sorting leaves the caller's prices in their order.
  const sorted = prices.filter((price) => price > 0).sort((one, other) => one - other);
  const middle = sorted.length / 2;
  // With 3 prices both indexes are 1, the middle one; with 4 they are 1 and 2, whose mean is
  // taken. With none, both reads are undefined and count as 0.
  return ((sorted[Math.ceil(middle) - 1] ?? 0) + (sorted[Math.floor(middle)] ?? 0)) / 2;
}

/**
 * A margin of exactly 35 isn't low, nor is an unknown one.
 */
export const hasLowMargin = ({ isComplete, marginPct }: RecipeMetrics): boolean =>
  isComplete && marginPct !== null && marginPct < RECIPE_LOW_MARGIN_PCT;

export type RecipeFilter = 'ALL' | 'COMPLETED' | 'MISSING' | 'HIGH_REVENUE' | 'LOW_MARGIN';

export function matchesRecipeFilter(
  filter: RecipeFilter,
  price: number,
  metrics: RecipeMetrics,
  medianPrice: number,
): boolean {
  switch (filter) {
    case 'COMPLETED':
      return metrics.isComplete;
    case 'MISSING':
      return !metrics.isComplete;
    case 'HIGH_REVENUE':
      // A median of 0 means that no dish has a price; without this check all of them would match.
      return medianPrice > 0 && price >= medianPrice;
    case 'LOW_MARGIN':
      return hasLowMargin(metrics);
    default:
      return true;
  }
}

import type { KitchenStation } from '../accounts/types';
import { plainText } from '../core/texts';
import type { World } from '../core/world';
import type { Category, Dish } from './types';

/** No screen of the app sets a category's station, so its name tells who makes its dishes. */
const stationOfWord = new Map<string, KitchenStation>([
  ['bar', 'bar'],
  ['drink', 'bar'],
  ['drinks', 'bar'],
  ['beverage', 'bar'],
  ['beverages', 'bar'],
  ['dessert', 'dessert'],
  ['desserts', 'dessert'],
  ['sweets', 'dessert'],
]);

/** Whole words only: neither "Barbecue" nor "Bar-B-Q" is the bar's. */
const stationNamed = (name: string): KitchenStation | undefined =>
  plainText(name)
    .split(/[^\p{L}\p{M}\p{N}-]+/u)
    .map((word) => stationOfWord.get(word))
    .find(Boolean);

export const stationOfCategory = ({ kitchenStation, name }: Category): KitchenStation =>
  kitchenStation ?? stationNamed(name) ?? 'kitchen';

/** A dish is made where its category is. When that was deleted, the dish keeps its station. */
export function stationOfDish(
  world: World,
  { restaurantId, category, kitchenStation }: Dish,
): KitchenStation {
  const known = world.categories.all(restaurantId).find(({ name }) => name === category);
  return known ? stationOfCategory(known) : kitchenStation;
}

import type { KitchenStation } from '../accounts/types';
import { plainText } from '../core/texts';
import type { World } from '../core/world';
import type { Category, Dish } from './types';

/** No screen of the app sets a category's station, so its name tells who makes its dishes. */
const stationOfWord = (word: string): KitchenStation | undefined => {
  if (/^(bar|drinks?|beverages?)$/.test(word)) return 'bar';
  return /^(desserts?|sweets)$/.test(word) ? 'dessert' : undefined;
};

/** Whole words only: neither "Barbecue" nor "Bar-B-Q" is the bar's. */
const stationNamed = (name: string): KitchenStation | undefined =>
  plainText(name)
    .split(/[^\p{L}\p{M}\p{N}-]+/u)
    .map(stationOfWord)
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

import type { World } from '../core/world';
import type { Restaurant } from '../restaurant/types';
import { blocksForStock, type IngredientState, ingredientCheck } from '../stock/recipes';
import { stationOfDish } from './stations';
import type { Dish } from './types';

/** How often each dish was sold, by its id. */
export function countSales(world: World, restaurantId: string): Map<string, number> {
  const counts = new Map<string, number>();
  for (const { status, items } of world.orders.all(restaurantId)) {
    if (status === 'cancelled') continue;
    for (const { menuItem, quantity } of items) {
      counts.set(menuItem._id, (counts.get(menuItem._id) ?? 0) + quantity);
    }
  }
  return counts;
}

export function dishView(world: World, dish: Dish, orderCount: number, ingredients?: IngredientState) {
  const { restaurantId, createdAt, hiddenForStock, ...members } = dish;
  return {
    ...members,
    kitchenStation: stationOfDish(world, dish),
    orderCount,
    hasVariants: dish.variants.length > 0,
    hasAddons: dish.addons.length > 0,
    requiresCustomization: dish.variants.length > 0,
    ...ingredients,
  };
}

export function byMenuOrder(one: Dish, other: Dish): number {
  const [first, second] = [one.sortOrder ?? Infinity, other.sortOrder ?? Infinity];
  return first === second ? one.name.localeCompare(other.name) : first - second;
}

/** What is known of the ingredients of a dish; undefined while missing ingredients don't matter here. */
export function ingredientStates(
  world: World,
  { _id, settings }: Restaurant,
): ((dish: Dish) => IngredientState) | undefined {
  if (!blocksForStock(settings)) return undefined;
  const stateOf = ingredientCheck(world.materials.all(_id), world.mappings.all(_id));
  return (dish) => stateOf(dish._id);
}

/** Whether a dish is left out because its ingredients are missing, or were and nobody has put it back yet. */
export function isHiddenForStock(
  dish: Dish,
  isBlocked: boolean,
  { autoHideOutOfStock, autoShowWhenStockAdded }: Restaurant['settings']['autopilot'],
): boolean {
  if (!autoHideOutOfStock) return false;
  return isBlocked || (dish.hiddenForStock && !autoShowWhenStockAdded);
}

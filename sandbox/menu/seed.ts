/*
 * Fills the store with menus: categories and one dish per sample row for the main restaurant,
 * three bare dishes for the other one and, on request, numbered copies of the samples. Sample
 * dishes and copies both go through `insertDish`, which turns a row into a record and derives its
 * ids from the dish's number. `seedExtraDishes` reads the samples' recipes from `world.mappings`,
 * so these must be stored before it runs, or the copies get none.
 */
import type { KitchenStation } from '../accounts/types';
import { drawnFile } from '../core/painter';
import { mainRestaurantId, otherRestaurantId, partId, seedId } from '../core/seeding';
import { isoTime } from '../core/time';
import type { World } from '../core/world';
import { blankDish } from './blankDish';
import { drawPlate } from './plate';
import { sampleDishes } from './sampleDishes';
import type { DishOption } from './types';

/**
 * Sample rows point to a category by its position here, counted from 1, and `seedMenu` makes the
 * ids from the same positions. An entry put in the middle would move later dishes to another
 * category.
 */
const categories: [name: string, station: KitchenStation][] = [
  ['Starters', 'kitchen'],
  ['Main Course', 'kitchen'],
  ['Breads', 'kitchen'],
  ['Rice & Biryani', 'kitchen'],
  ['South Indian', 'kitchen'],
  ['Beverages', 'bar'],
  // Differs only by its last letter: clients show the two as one.
  ['Beverage', 'bar'],
  ['Desserts', 'dessert'],
  ['Soups', 'kitchen'],
  ['Tandoori Specials of the House', 'kitchen'],
  ['Chinese', 'kitchen'],
  ['Chaat & Snacks', 'kitchen'],
  ['Combos', 'kitchen'],
  ['Thali', 'kitchen'],
  ['Juices & Mocktails', 'bar'],
  ['Ice Cream', 'dessert'],
];

/**
 * Sizes start at 1 and add-ons at 11, so that their ids stay apart within a dish: the third add-on
 * is part 13. This holds for up to ten sizes.
 */
const options = (dish: number, start: number, prices: Record<string, number> = {}): DishOption[] =>
  Object.entries(prices).map(([name, price], index) => ({
    _id: partId('dishes', dish, start + index),
    name,
    price,
  }));

/** `number` counts the dishes; `sample` is the row that this one is made of. */
function insertDish(world: World, number: number, sample: number, suffix = ''): void {
  const [name, nameHi, sku, categoryNumber, price, isVeg, extras = {}] = sampleDishes[sample - 1]!;
  // A number without a category, such as 0, gives a dish with an empty category that the kitchen
  // makes.
  const [category, kitchenStation] = categories[categoryNumber - 1] ?? ['', 'kitchen' as const];
  const { photo, sizes, addons, ...members } = extras;
  const image = photo && `/uploads/menu/${number}.png`;
  // With 'broken' the record still gets its path, but no file is stored here.
  if (image && photo !== 'broken') {
    world.files.set(
      image,
      drawnFile(`dish ${sample}`, () => drawPlate(photo, sample)),
    );
  }
  // Later spreads win: a sample's own members replace the defaults and the values worked out here.
  // With the suffix " 1" the name keeps the space and the sku doesn't.
  world.dishes.insert({
    ...blankDish,
    _id: seedId('dishes', number),
    restaurantId: mainRestaurantId,
    name: name + suffix,
    nameHi: nameHi && nameHi + suffix,
    sku: sku + suffix.trim(),
    price,
    isVeg,
    category,
    kitchenStation,
    prepTime: kitchenStation === 'bar' ? 5 : 15,
    sortOrder: number * 10,
    // The size of the card's price comes first, for the first one is chosen already.
    variants: options(number, 1, sizes).sort((a, b) => Number(b.price === price) - Number(a.price === price)),
    addons: options(number, 11, addons),
    ...members,
    ...(image && { image, imageUpdatedAt: isoTime(world.now()) }),
  });
}

export function seedMenu(world: World): void {
  categories.forEach(([name, kitchenStation], index) => {
    const _id = seedId('categories', index + 1);
    world.categories.insert({ _id, restaurantId: mainRestaurantId, name, kitchenStation });
  });
  // Row and dish have the same number here; `seedExtraDishes` relies on it to find a sample's
  // recipe.
  sampleDishes.forEach((_, index) => {
    insertDish(world, index + 1, index + 1);
  });

  const others: [string, number][] = [
    ['Lime Mint', 60],
    ['Veg Puff', 35],
    ['Fish Cutlet', 90],
  ];
  others.forEach(([name, price], index) => {
    // 101 and up must stay clear of the samples' numbers below and the copies' from 1001.
    const _id = seedId('dishes', 101 + index);
    world.dishes.insert({ ...blankDish, _id, restaurantId: otherRestaurantId, name, price });
  });
}

/** Copies of the dishes, in turn, with their recipes. */
export function seedExtraDishes(world: World, count: number): void {
  const recipes = world.mappings.all(mainRestaurantId);
  for (let copy = 0; copy < count; copy += 1) {
    // After the last sample the first comes again: with 40 samples, copy 40 would be dish 1041,
    // made of sample 1.
    const [number, sample] = [1001 + copy, (copy % sampleDishes.length) + 1];
    insertDish(world, number, sample, ` ${copy + 1}`);
    recipes
      .filter(({ menuItemId }) => menuItemId === seedId('dishes', sample))
      .forEach(({ rawMaterialId, quantity }, index) => {
        const _id = partId('mappings', number, index + 1);
        const menuItemId = seedId('dishes', number);
        world.mappings.insert({ _id, restaurantId: mainRestaurantId, menuItemId, rawMaterialId, quantity });
      });
  }
}

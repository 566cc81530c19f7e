/*
 * Fills the main sample restaurant with materials and with the recipes that tie them to dishes.
 * Both tables refer to materials by position, counted from 1, and the same number goes into the
 * stored id, so a row inserted in the middle would shift the recipes and whatever else uses these
 * numbers. New rows belong at the end. Extra copies of the materials can be added for larger data
 * sets; they get no recipes.
 */
import { mainRestaurantId, seedId } from '../core/seeding';
import { dayMs, isoTime } from '../core/time';
import type { World } from '../core/world';
import { blankMaterial } from './blankMaterial';
import type { Material } from './types';

/**
 * `price` is for one `unit`. `more` replaces fields that the other columns or the blank material
 * have set.
 */
type Sample = [
  name: string,
  nameHi: string,
  category: Material['category'],
  unit: string,
  currentStock: number,
  minThreshold: number,
  price: number,
  more?: Partial<Material>,
];

/** In the order of their numbers. */
// biome-ignore format: a table
const materials: Sample[] = [
  ['Paneer', 'पनीर', 'KITCHEN', 'kg', 4, 10, 320, { dailyUsage: 2 }],
  ['Chicken', 'चिकन', 'KITCHEN', 'kg', 18, 8, 240],
  ['Tomato', 'टमाटर', 'KITCHEN', 'kg', 2, 10, 42, { dailyUsage: 3 }],
  ['Onion', 'प्याज', 'KITCHEN', 'kg', 26, 15, 30, { accuracyType: 'approximate' }],
  ['Milk', 'दूध', 'KITCHEN', 'liters', 11.5, 10, 60],
  ['Cream', 'क्रीम', 'KITCHEN', 'liters', 6, 2, 180],
  ['Butter', 'मक्खन', 'KITCHEN', 'kg', 5, 2, 500],
  ['Basmati Rice', 'बासमती चावल', 'GROCERY', 'kg', 42, 20, 110],
  ['Urad Dal', 'उड़द दाल', 'GROCERY', 'kg', 14, 6, 130],
  ['Sunflower Oil', 'सूरजमुखी तेल', 'GROCERY', 'liters', 10.5, 10, 150],
  ['Tea Leaves', 'चाय पत्ती', 'GROCERY', 'grams', 2500, 1000, 0.4, { averagePurchasePrice: 400 }],
  ['Sugar', 'चीनी', 'GROCERY', 'grams', 9000, 4000, 0.045, { averagePurchasePrice: 45, accuracyType: 'ignore' }],
  ['Mango Pulp', 'आम का गूदा', 'KITCHEN', 'ml', 0, 2000, 0.18, { averagePurchasePrice: 180 }],
  ['Lemon', 'नींबू', 'KITCHEN', 'pieces', 30, 40, 5, { ingredientType: 'countable' }],
  ['Cola Can', '', 'READY_TO_SELL', 'pieces', 48, 24, 20, { ingredientType: 'countable' }],
  ['Water Bottle', '', 'READY_TO_SELL', 'pieces', 0, 0, 8, { ingredientType: 'countable', allowAutoBlock: false }],
  ['Sweet Corn Kernels', 'स्वीट कॉर्न के दाने', 'KITCHEN', 'kg', 9, 4, 140],
  ['Spinach', 'पालक', 'KITCHEN', 'kg', 3.2, 3, 40],
  ['White Chickpeas', 'काबुली चना', 'GROCERY', 'kg', 22, 10, 120],
  ['Refined Flour for Naan, Kulcha and Paratha (25 kg Sack)', 'नान, कुलचे और पराठे का मैदा (25 किलो की बोरी)', 'GROCERY', 'kg', 28, 30, 38, { dailyUsage: 6 }],
  ['Bell Peppers', 'शिमला मिर्च', 'KITCHEN', 'kg', 0, 2, 90, { accuracyType: 'approximate' }],
  ['Kingfish Steaks', 'सुरमई', 'KITCHEN', 'kg', 2.4, 2, 900],
  ['Curry-Cut Mutton', 'मटन', 'KITCHEN', 'kg', 7.5, 6, 680, { dailyUsage: 2.5 }],
  ['Hung Curd', 'चक्का दही', 'KITCHEN', 'kg', 3, 4, 160],
  ['Hakka Noodles', 'नूडल्स', 'GROCERY', 'grams', 12500, 5000, 0.18, { averagePurchasePrice: 180 }],
  ['Saffron', 'केसर', 'GROCERY', 'g', 38, 20, 310, { averagePurchasePrice: 310000 }],
  ['Ice Cream Base', 'आइसक्रीम बेस', 'KITCHEN', 'ml', 18500, 6000, 0.14, { averagePurchasePrice: 140 }],
  ['Idli and Dosa Batter', 'इडली-डोसा का घोल', 'KITCHEN', 'liters', 21, 12, 55, { dailyUsage: 14 }],
  ['Soy Sauce', 'सोया सॉस', 'GROCERY', 'ml', 640, 1000, 0.21, { averagePurchasePrice: 210 }],
  ['Groundnut Oil, 15-Litre Tin', 'मूँगफली का तेल', 'GROCERY', 'liters', 210, 45, 210],
  ['Banana Leaves', 'केले के पत्ते', 'KITCHEN', 'pieces', 65, 60, 4, { ingredientType: 'countable' }],
  ['Nagpur Oranges', 'संतरे', 'KITCHEN', 'kg', 16, 8, 70],
  ['Watermelon', 'तरबूज़', 'KITCHEN', 'kg', 0, 5, 25, { accuracyType: 'approximate' }],
  ['Charcoal', 'कोयला', 'GROCERY', 'kg', 60, 25, 45, { accuracyType: 'ignore' }],
  ['Tonic Water', '', 'READY_TO_SELL', 'pieces', 19, 24, 35, { ingredientType: 'countable' }],
  ['Parcel Bags', '', 'READY_TO_SELL', 'pcs', 420, 200, 3.5, { ingredientType: 'countable' }],
  ['Truffle Honey', '', 'GROCERY', 'bottles', 0, 0, 0],
];

/** By dish: material x quantity for one portion. */
const recipes: Record<number, string> = {
  1: '1x0.15 7x0.01',
  6: '9x0.08 6x0.03 7x0.02',
  7: '1x0.15 3x0.1 6x0.03',
  8: '2x0.2 3x0.1 7x0.02',
  16: '8x0.15 4x0.05',
  17: '8x0.15 2x0.2',
  21: '5x0.1 11x4 12x8',
  24: '14x1',
  25: '13x150 5x0.15',
  26: '15x1',
  32: '17x0.15',
  34: '1x0.12 18x0.2',
  35: '1x0.1 6x0.05',
  36: '19x0.12 20x0.15',
  37: '1x0.15 21x0.1',
  38: '22x0.28',
  39: '20x0.09',
  40: '20x0.1 19x0.08',
  41: '23x0.25 8x0.15',
  42: '8x0.1 24x0.1',
  44: '28x0.25',
  45: '28x0.25',
  46: '28x0.25',
  53: '2x0.5 24x0.05',
  54: '2x0.3',
  56: '2x1.2 1x0.5',
  57: '25x120 29x15',
  58: '1x0.15 21x0.05',
  59: '8x0.15',
  68: '31x1 8x0.2',
  69: '32x0.6',
  70: '33x0.4',
  72: '27x120',
  73: '27x120 26x0.4',
};

/** `number` counts the materials; `sample` is the row that this one is made of. */
function insertMaterial(world: World, number: number, sample: number, suffix = ''): void {
  // Rows count from 1 and the array from 0. The assertion holds because callers stay within the
  // table's length; another number would fail on destructuring. The price fills all three price
  // fields, and `more` comes last so that it can correct the average: tea leaves cost 0.4 per gram
  // but 400 per kilogram. An empty Hindi name stays empty even when there is a suffix.
  const [name, nameHi, category, unit, currentStock, minThreshold, price, more] = materials[sample - 1]!;
  // Well before the movements of the last days, so that no material is younger than its own
  // history.
  const createdAt = isoTime(world.now() - 100 * dayMs);
  world.materials.insert({
    ...blankMaterial,
    _id: seedId('materials', number),
    restaurantId: mainRestaurantId,
    createdAt,
    updatedAt: createdAt,
    name: name + suffix,
    name_en: name + suffix,
    name_hi: nameHi && nameHi + suffix,
    category,
    unit,
    currentStock,
    minThreshold,
    averagePurchasePrice: price,
    lastPurchasePrice: price,
    costPerUnit: price,
    ...more,
  });
}

/**
 * Materials come first and take their row number as id; the mappings then build their ids from the
 * same numbers.
 */
export function seedStock(world: World): void {
  materials.forEach((_, index) => {
    insertMaterial(world, index + 1, index + 1);
  });
  // Runs on across dishes, because mapping ids are shared by all recipes: dish 1 takes 1 and 2,
  // and dish 6 goes on with 3. A new ingredient therefore moves the ids of those after it.
  let number = 0;
  // Whole-number keys are visited in rising order, wherever they stand in the table, so the
  // mapping ids don't depend on how its lines are arranged.
  for (const [dish, recipe] of Object.entries(recipes)) {
    for (const ingredient of recipe.split(' ')) {
      // "7x0.01" becomes material 7 and quantity 0.01, in the unit of that material. The defaults
      // only fill in a part that is absent; text that isn't a number would come through as NaN.
      const [material = 0, quantity = 0] = ingredient.split('x').map(Number);
      number += 1;
      world.mappings.insert({
        _id: seedId('mappings', number),
        restaurantId: mainRestaurantId,
        menuItemId: seedId('dishes', Number(dish)),
        rawMaterialId: seedId('materials', material),
        quantity,
      });
    }
  }
}

/** Copies of the materials, in turn. */
export function seedExtraMaterials(world: World, count: number): void {
  // Ids start at 1001 to stay clear of the table's own rows. The remainder starts the table again
  // after its last row: with 37 rows, copy 37 uses row 1 and becomes "Paneer 38" with number 1038.
  // A count of 0 inserts nothing.
  for (let copy = 0; copy < count; copy += 1) {
    insertMaterial(world, 1001 + copy, (copy % materials.length) + 1, ` ${copy + 1}`);
  }
}

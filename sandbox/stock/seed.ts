import { personRef } from '../accounts/people';
import { mainRestaurantId, seedId } from '../core/seeding';
import { addDays, compareTimes, hourMs, isoTime, localDate, localMoment } from '../core/time';
import type { World } from '../core/world';
import { portionsOf } from '../orders/lines';
import { blankMaterial } from './blankMaterial';
import { materialNeeds, tidy } from './recipes';
import type { Material, Movement } from './types';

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

/** In the order of their ids. */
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
  [
    'Sugar',
    'चीनी',
    'GROCERY',
    'grams',
    9000,
    4000,
    0.045,
    { averagePurchasePrice: 45, accuracyType: 'ignore' },
  ],
  ['Mango Pulp', 'आम का गूदा', 'KITCHEN', 'ml', 0, 2000, 0.18, { averagePurchasePrice: 180 }],
  ['Lemon', 'नींबू', 'KITCHEN', 'pieces', 30, 40, 5, { ingredientType: 'countable' }],
  ['Cola Can', '', 'READY_TO_SELL', 'pieces', 48, 24, 20, { ingredientType: 'countable' }],
  [
    'Water Bottle',
    '',
    'READY_TO_SELL',
    'pieces',
    0,
    0,
    8,
    { ingredientType: 'countable', allowAutoBlock: false },
  ],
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
};

interface Change extends Pick<Movement, 'type' | 'reason' | 'order' | 'createdAt'> {
  materialId: string;
  /** Negative: taken. */
  quantity: number;
  by: number;
}

/** What changed the stock in the last 10 days, oldest first. */
function recentChanges(world: World): Change[] {
  const today = localDate(world.now());
  const at = (daysAgo: number, time: string) => isoTime(localMoment(addDays(today, -daysAgo), time));
  const change = (
    type: Movement['type'],
    material: number,
    quantity: number,
    reason: string,
    createdAt: string,
  ): Change => ({
    type,
    materialId: seedId('materials', material),
    quantity,
    reason,
    createdAt,
    order: null,
    by: 2,
  });
  const received = (order: number) => `Received PO ${seedId('purchases', order).slice(-8).toUpperCase()}`;

  const changes = [
    change('PURCHASE', 2, 8, received(8), at(9, '10:00')),
    change('WASTAGE', 14, -5, 'Expired', at(8, '22:45')),
    change('PURCHASE', 8, 20, received(7), at(6, '10:00')),
    change('WASTAGE', 5, -1.5, 'Damaged: can fell over', at(4, '22:45')),
    change('PURCHASE', 4, 10, received(6), at(3, '10:00')),
    change('WASTAGE', 3, -1, 'Spoilage: bruised', at(1, '22:45')),
    change('ADJUSTMENT', 9, 2, 'Stock added manually', addedToday(world)),
  ];
  for (let daysAgo = 10; daysAgo > 0; daysAgo -= 1) {
    changes.push(...deductionsOf(world, addDays(today, -daysAgo)));
  }
  return changes.sort((one, other) => compareTimes(one.createdAt, other.createdAt));
}

const addedToday = (world: World): string => {
  const now = world.now();
  return isoTime(Math.max(now - hourMs, Math.min(now, localMoment(localDate(now), '00:01'))));
};

/** What two orders of the day took. */
function deductionsOf(world: World, businessDate: string): Change[] {
  const mappings = world.mappings.all(mainRestaurantId);
  const isCounted = (materialId: string) =>
    world.materials.get(mainRestaurantId, materialId).accuracyType !== 'ignore';
  return world.orders
    .all(mainRestaurantId)
    .filter((order) => order.businessDate === businessDate)
    .flatMap(({ orderNumber, createdAt, items }): Change[] => {
      const needs = [...materialNeeds(portionsOf(items), mappings)];
      const [materialId, needed] = needs.find(([id]) => isCounted(id)) ?? [];
      if (!materialId || !needed) return [];
      const reason = `Order ${orderNumber}`;
      const order = { orderNumber };
      return [{ type: 'DEDUCTION', materialId, quantity: -needed, reason, order, createdAt, by: 5 }];
    })
    .slice(0, 2);
}

/** Works back from the stock of today, so that every figure fits the next one. */
function layMovements(world: World): void {
  const stock = new Map<string, number>();
  const movements = recentChanges(world)
    .reverse()
    .map(({ materialId, quantity, by, ...change }) => {
      const { _id, name, name_en, unit, currentStock } = world.materials.get(mainRestaurantId, materialId);
      const newStock = stock.get(_id) ?? currentStock;
      const previousStock = tidy(newStock - quantity);
      stock.set(_id, previousStock);
      const user = world.users.get(mainRestaurantId, seedId('users', by));
      return {
        ...change,
        restaurantId: mainRestaurantId,
        updatedAt: change.createdAt,
        quantity: Math.abs(quantity),
        previousStock,
        newStock,
        rawMaterial: { _id, name, name_en, unit },
        changedBy: personRef(user),
      };
    });
  movements.reverse().forEach((movement, index) => {
    world.movements.insert({ ...movement, _id: seedId('movements', index + 1) });
  });
}

export function seedStock(world: World): void {
  const restaurantId = mainRestaurantId;
  materials.forEach(([name, name_hi, category, unit, currentStock, minThreshold, price, more], index) => {
    world.materials.insert({
      ...blankMaterial,
      _id: seedId('materials', index + 1),
      restaurantId,
      name,
      name_en: name,
      name_hi,
      category,
      unit,
      currentStock,
      minThreshold,
      averagePurchasePrice: price,
      lastPurchasePrice: price,
      costPerUnit: price,
      ...more,
    });
  });
  let number = 0;
  for (const [dish, recipe] of Object.entries(recipes)) {
    for (const ingredient of recipe.split(' ')) {
      const [material = 0, quantity = 0] = ingredient.split('x').map(Number);
      number += 1;
      world.mappings.insert({
        _id: seedId('mappings', number),
        restaurantId,
        menuItemId: seedId('dishes', Number(dish)),
        rawMaterialId: seedId('materials', material),
        quantity,
      });
    }
  }
  layMovements(world);
}

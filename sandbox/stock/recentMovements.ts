/*
 * Builds a recent stock history for the main sample restaurant. Paid orders, received purchases
 * and fixed lists of waste and corrections first become signed changes, which are merged and
 * sorted by time. The stock before and after each change is then derived from the newest back to
 * the oldest, starting from what each material holds now. Orders, purchases, recipes, materials
 * and users must be in the world beforehand, because they are read here. The current stock itself
 * is left as it is.
 */
import { mainRestaurantId, seedId } from '../core/seeding';
import { addDays, compareTimes, hourMs, isoTime, localDate, localMoment } from '../core/time';
import type { World } from '../core/world';
import { portionsOf } from '../orders/lines';
import { isSold } from '../orders/rules';
import { purchaseReason } from '../procurement/purchases';
import { materialNeeds, tidy } from './recipes';
import type { Movement } from './types';

/**
 * Counted back from today with both ends included, so the window spans eleven calendar dates. It
 * limits orders and purchases only: waste and corrections carry their own day offsets and would
 * stay if this number got smaller.
 */
const days = 10;

/**
 * A change before its stock figures are known. The sign gives the direction here, while the stored
 * movement keeps the absolute value.
 */
interface Change extends Pick<Movement, 'type' | 'reason' | 'order' | 'createdAt' | 'changedBy'> {
  materialId: string;
  /** Negative: taken. */
  quantity: number;
}

/** What the paid orders took. */
function deductions(world: World, sinceDate: string): Change[] {
  const mappings = world.mappings.all(mainRestaurantId);
  // Materials marked "ignore" get no deductions, although recipes may name them.
  const isCounted = (materialId: string) =>
    world.materials.get(mainRestaurantId, materialId).accuracyType !== 'ignore';
  // Needs are summed by order, so several dishes with the same material leave one deduction. Two
  // portions at 0.15 kg each give -0.3.
  return world.orders
    .all(mainRestaurantId)
    .filter((order) => isSold(order) && order.businessDate >= sinceDate)
    .flatMap(({ orderNumber, createdAt, createdBy: changedBy, items }) =>
      [...materialNeeds(portionsOf(items), mappings)]
        .filter(([materialId]) => isCounted(materialId))
        .map(([materialId, needed]) => {
          const reason = `Order ${orderNumber}`;
          const order = { orderNumber };
          return { type: 'DEDUCTION', materialId, quantity: -needed, reason, order, createdAt, changedBy };
        }),
    );
}

/**
 * One change for each purchase line of which something has arrived. It takes the time of the
 * purchase's last update, and `changedBy` comes from the caller.
 */
function receipts(world: World, sinceDate: string, changedBy: Change['changedBy']): Change[] {
  return world.purchases
    .all(mainRestaurantId)
    .filter(({ updatedAt }) => localDate(updatedAt) >= sinceDate)
    .flatMap((purchase) =>
      purchase.items
        .filter(({ receivedQuantity }) => receivedQuantity > 0)
        .map(({ ingredient, receivedQuantity }) => ({
          type: 'PURCHASE',
          materialId: ingredient._id,
          quantity: receivedQuantity,
          reason: purchaseReason(purchase),
          order: null,
          createdAt: purchase.updatedAt,
          changedBy,
        })),
    );
}

/** Thrown away on the days before today. */
// biome-ignore format: a table
const waste: [daysAgo: number, time: string, material: number, quantity: number, reason: string][] = [
  [9, '22:10', 22, 0.6, 'Spoilage: came in warm'],
  [9, '22:45', 31, 12, 'Damaged'],
  [8, '22:20', 5, 2, 'Spoilage: दूध फट गया'],
  [8, '22:45', 14, 5, 'Expired'],
  [7, '21:50', 28, 1.5, 'Spoilage: batter too sour'],
  [7, '22:45', 3, 2.4, 'Spoilage'],
  [6, '15:30', 24, 0.5, 'Kitchen waste'],
  [6, '22:15', 18, 0.8, 'Spoilage: leaves gone yellow'],
  [6, '22:45', 33, 3.2, 'Damaged: dropped on the way to the bar'],
  [5, '16:05', 2, 0.75, 'Kitchen waste: burnt'],
  [5, '22:45', 32, 1.1, 'Spoilage'],
  [4, '14:40', 11, 150, 'Damaged: tin left open in the rain'],
  [4, '22:20', 27, 900, 'Expired'],
  [4, '22:45', 5, 1.5, 'Damaged: can fell over'],
  [3, '21:35', 23, 0.4, 'Kitchen waste: trimmings'],
  [3, '22:30', 6, 0.5, 'Expired'],
  [3, '22:45', 3, 0.9, 'Spoilage'],
  [2, '15:10', 12, 500, 'Damaged: ants'],
  [2, '22:00', 28, 2, 'Spoilage: batter too sour'],
  [2, '22:25', 15, 2, 'Damaged'],
  [2, '22:45', 17, 0.3, 'Kitchen waste'],
  [1, '16:20', 24, 0.4, 'Expired'],
  [1, '22:20', 14, 6, 'Spoilage: dried out'],
  [1, '22:45', 3, 1, 'Spoilage: bruised'],
  [1, '22:45', 1, 5, 'Spoilage'],
];

/** What was thrown away or put right by hand. */
function corrections(world: World, changedBy: Change['changedBy']): Change[] {
  const now = world.now();
  const today = localDate(now);
  // Takes a signed quantity and a sample number, which becomes the material's id.
  const change = (
    type: Change['type'],
    material: number,
    quantity: number,
    reason: string,
    atMs: number,
  ) => ({
    ...{ type, quantity, reason, order: null, changedBy },
    materialId: seedId('materials', material),
    createdAt: isoTime(atMs),
  });
  const adjusted = (daysAgo: number, time: string, material: number, quantity: number, reason: string) =>
    change('ADJUSTMENT', material, quantity, reason, localMoment(addDays(today, -daysAgo), time));
  // An hour ago, but neither before today nor in the future. At 15:00 this gives 14:00; at 00:30
  // it gives 00:01, as an hour earlier would be yesterday; within the first minute of the day it
  // gives the present moment.
  const addedMs = Math.max(now - hourMs, Math.min(now, localMoment(today, '00:01')));
  // The first entry of the bags adds their whole present stock. Worked backwards, 420 after it
  // means 0 before it, as long as no later change touches them.
  const parcelBags = world.materials.get(mainRestaurantId, seedId('materials', 36));
  const counted =
    'Counted again after the monthly stocktaking: one bag at the back of the dry store had got damp and went back to the vendor, who brings a new one on Friday';
  // The waste table holds positive amounts and they are negated here; adjustments already carry
  // their sign.
  return [
    ...waste.map(([daysAgo, time, material, quantity, reason]) =>
      change('WASTAGE', material, -quantity, reason, localMoment(addDays(today, -daysAgo), time)),
    ),
    adjusted(7, '11:15', 36, parcelBags.currentStock, 'Initial stock'),
    adjusted(3, '10:40', 8, -1.5, counted),
    adjusted(2, '12:05', 30, -15, 'Stock updated via edit'),
    change('ADJUSTMENT', 9, 2, 'Stock added manually', addedMs),
  ];
}

/** What changed the stock in the last days. Worked out backwards from the stock of today, so that the figures fit. */
export function seedMovements(world: World): void {
  const sinceDate = addDays(localDate(world.now()), -days);
  const office = world.users.get(mainRestaurantId, seedId('users', 2));
  const by = { _id: office._id, name: office.name };
  // The order in time matters more than the source: the backward pass below is right only if
  // changes of one material follow each other as they happened.
  const changes = [
    ...deductions(world, sinceDate),
    ...receipts(world, sinceDate, by),
    ...corrections(world, by),
  ].sort((one, other) => compareTimes(one.createdAt, other.createdAt));

  // By material id, the stock just before the oldest change handled so far. It is also the stock
  // after the next older one.
  const stock = new Map<string, number>();
  const movements = changes.reverse().map(({ materialId, quantity, ...change }) => {
    const { _id, name, name_en, unit, currentStock } = world.materials.get(mainRestaurantId, materialId);
    // The newest change of a material has no entry yet and ends at the current stock. If 5 kg of
    // waste is the last change of a material that now has 4 kg, `newStock` is 4 and
    // `previousStock` is 4 - (-5) = 9.
    const newStock = stock.get(_id) ?? currentStock;
    const previousStock = tidy(newStock - quantity);
    stock.set(_id, previousStock);
    return {
      ...change,
      restaurantId: mainRestaurantId,
      updatedAt: change.createdAt,
      quantity: Math.abs(quantity),
      previousStock,
      newStock,
      rawMaterial: { _id, name, name_en, unit },
    };
  });
  // Back to oldest first, so that ids rise with time and the last date written to a material is
  // that of its newest movement.
  movements.reverse().forEach((movement, index) => {
    world.movements.insert({ ...movement, _id: seedId('movements', index + 1) });
    world.materials.get(mainRestaurantId, movement.rawMaterial._id).updatedAt = movement.createdAt;
  });
}

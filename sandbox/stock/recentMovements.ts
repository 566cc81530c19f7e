import { mainRestaurantId, seedId } from '../core/seeding';
import { addDays, compareTimes, hourMs, isoTime, localDate, localMoment } from '../core/time';
import type { World } from '../core/world';
import { portionsOf } from '../orders/lines';
import { isSold } from '../orders/rules';
import { purchaseReason } from '../procurement/purchases';
import { materialNeeds, tidy } from './recipes';
import type { Movement } from './types';

const days = 10;

interface Change extends Pick<Movement, 'type' | 'reason' | 'order' | 'createdAt' | 'changedBy'> {
  materialId: string;
  /** Negative: taken. */
  quantity: number;
}

/** What the paid orders took. */
function deductions(world: World, sinceDate: string): Change[] {
  const mappings = world.mappings.all(mainRestaurantId);
  const isCounted = (materialId: string) =>
    world.materials.get(mainRestaurantId, materialId).accuracyType !== 'ignore';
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

/** What was thrown away or put right by hand. */
function corrections(world: World, changedBy: Change['changedBy']): Change[] {
  const now = world.now();
  const today = localDate(now);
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
  const wasted = (daysAgo: number, material: number, quantity: number, reason: string) =>
    change('WASTAGE', material, -quantity, reason, localMoment(addDays(today, -daysAgo), '22:45'));
  const addedMs = Math.max(now - hourMs, Math.min(now, localMoment(today, '00:01')));
  return [
    wasted(8, 14, 5, 'Expired'),
    wasted(4, 5, 1.5, 'Damaged: can fell over'),
    wasted(1, 3, 1, 'Spoilage: bruised'),
    wasted(1, 1, 5, 'Spoilage'),
    change('ADJUSTMENT', 9, 2, 'Stock added manually', addedMs),
  ];
}

/** What changed the stock in the last days. Worked out backwards from the stock of today, so that the figures fit. */
export function seedMovements(world: World): void {
  const sinceDate = addDays(localDate(world.now()), -days);
  const office = world.users.get(mainRestaurantId, seedId('users', 2));
  const by = { _id: office._id, name: office.name };
  const changes = [
    ...deductions(world, sinceDate),
    ...receipts(world, sinceDate, by),
    ...corrections(world, by),
  ].sort((one, other) => compareTimes(one.createdAt, other.createdAt));

  const stock = new Map<string, number>();
  const movements = changes.reverse().map(({ materialId, quantity, ...change }) => {
    const { _id, name, name_en, unit, currentStock } = world.materials.get(mainRestaurantId, materialId);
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
  movements.reverse().forEach((movement, index) => {
    world.movements.insert({ ...movement, _id: seedId('movements', index + 1) });
  });
}

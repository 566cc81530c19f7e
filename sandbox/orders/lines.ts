import type { KitchenStation } from '../accounts/types';
import { ApiError } from '../core/errors';
import { newId } from '../core/store';
import type { World } from '../core/world';
import { stationOfDish } from '../menu/stations';
import type { Dish } from '../menu/types';
import type { SentLine } from './input';
import type { OrderLine } from './types';

const firstFilled = (...texts: (string | undefined)[]) =>
  texts.map((text) => text?.trim()).find((text) => text);

/** Where a line is cooked. Lines of the main kitchen name no kitchen. */
function kitchenOf(world: World, restaurantId: string, station: KitchenStation) {
  const kitchen = world.kitchens.all(restaurantId).find((one) => one.station === station);
  return station === 'kitchen' || !kitchen ? {} : { kitchenId: kitchen._id, kitchenName: kitchen.name };
}

export const dishOf = (world: World, restaurantId: string, { menuItem, menuItemId }: SentLine) =>
  world.dishes.find(restaurantId, menuItem) ?? world.dishes.find(restaurantId, menuItemId);

/** Name and price are those at the sale, not those in the menu when the order arrives. */
export function orderLine(world: World, restaurantId: string, sent: SentLine): OrderLine {
  const dish: Dish | undefined = dishOf(world, restaurantId, sent);
  const name = firstFilled(sent.snapshotName, sent.name, sent.customName, dish?.name);
  if (!name) throw new ApiError(422, 'ITEM_UNAVAILABLE', 'Menu item not found and no snapshot.');
  const price = sent.price ?? sent.snapshotPrice ?? dish?.price ?? 0;
  const kitchenStation = dish ? stationOfDish(world, dish) : 'kitchen';
  return {
    _id: newId(),
    // The name as sold also tells the size, which the kitchen has to see.
    menuItem: { _id: dish?._id ?? sent.menuItem, name, price },
    quantity: sent.quantity,
    price,
    notes: sent.notes ?? '',
    status: 'pending',
    snapshotName: name,
    ...(sent.menuItem.startsWith('custom-') && { customName: name }),
    kitchenStation,
    ...kitchenOf(world, restaurantId, kitchenStation),
  };
}

export const portionsOf = (lines: OrderLine[]) =>
  lines.map(({ menuItem, quantity }) => ({ menuItemId: menuItem._id, quantity }));
